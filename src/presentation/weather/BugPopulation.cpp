/*
 * Scatters bugs over the free solid grounds of a level and lets moving entities squash them. Watch
 * subscribes to the end of each level's setup, when Populate replaces the old bugs. From then on
 * LateUpdate moves the bugs on screen, kills those that are touched and removes those that are
 * finished, and Draw shows the rest.
 */
#include "presentation/weather/BugPopulation.h"

#include "core/SharedRandom.h"
#include "play/GameplayManager.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SeededRandomScope.h"
#include "presentation/sound/AudioSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/GroundComponent.h"

#include <algorithm>

namespace warren {

void BugPopulation::Watch(LevelView& levelView, AudioSystem* audioSystem) {
    _levelView = &levelView;
    _audioSystem = audioSystem;
    _setUps = levelView.Manager().onSetUpComplete.Add([this] { Populate(); });
}

void BugPopulation::Populate() {
    // Comes before the search for a rig, so a theme without bugs doesn't keep those of the
    // previous level.
    _bugs.clear();
    const LevelEnvironment& environment = _levelView->Environment();
    const RigData* rig =
        _levelView->GetMedia().GetRig("bug_" + std::string(ThemeExtensions::ToAssetName(environment.GetTheme())));
    if (!rig)
        return;
    // The seed comes from the level's definition, so the same level starts with the same bugs. The
    // scope also covers the draws in Bug's constructor, but not the later walking.
    const SeededRandomScope chances(environment.Definition().GetHashCode() + 2);
    for (LevelEntity* entity : environment.AllEntities()) {
        // The type is checked first, because groundComponent is used without a null check. The
        // random number is drawn last, only for free solid grounds; with 0.04, about one in 25
        // gets a bug.
        if (GroundComponentExtensions::GetGroundType(entity) == GroundType::Solid &&
            entity->groundComponent->GroundedEntities().empty() && SharedRandom::Between(0, 1) < bugsPerGround)
            _bugs.emplace_back(*rig, *entity);
    }
}

bool BugPopulation::IsTouched(Vector2 position) {
    constexpr float Size = 0.05f;
    _levelView->Environment().FindEntitiesWithinRadius(Size, position, _touching);
    return std::ranges::any_of(_touching, [](const LevelEntity* entity) { return entity->movementComponent; });
}

void BugPopulation::LateUpdate() {
    constexpr float Reach = 0.2f;
    const float seconds = _levelView->FrameSeconds();
    for (Bug& bug : _bugs) {
        const Vector2 position = bug.Position(*_levelView);
        // Bugs out of sight stand still and can't be squashed, and their death animation pauses
        // too.
        if (!_levelView->IsSeen(position, Reach))
            continue;
        bug.Advance(seconds);
        // A dead bug stays in the list until its animation ends, so without this check it would be
        // killed again and again while something stands on it.
        if (bug.IsDead() || !IsTouched(position))
            continue;
        bug.Kill();
        if (_audioSystem)
            _audioSystem->PlayOneOffClip(Bug::DeathClip, position, true);
    }
    // Waits until after the loop, because erasing would invalidate the loop's iterators.
    std::erase_if(_bugs, [](const Bug& bug) { return !bug.IsThere(); });
}

void BugPopulation::Draw(DrawList& list) {
    constexpr float Reach = 0.2f;
    for (Bug& bug : _bugs) {
        if (_levelView->IsSeen(bug.Position(*_levelView), Reach))
            bug.Draw(list, *_levelView);
    }
}

} // namespace warren
