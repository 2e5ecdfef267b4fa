/*
 * Grows tufts on free solid grounds and bends them when something walks through. Grow runs at the
 * end of each level's setup; LateUpdate then tells each visible tuft's animation whether its
 * ground is trodden on, and Draw poses and draws the rig. A tuft refers to its ground but doesn't
 * keep it alive, so both methods must allow for a ground that has been removed.
 */
#include "presentation/weather/Undergrowth.h"

#include "core/SharedRandom.h"
#include "play/GameplayManager.h"
#include "presentation/EntityView.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SeededRandomScope.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

// An entity that comes from the next tile therefore bends the tuft only in the last part of its
// way: at a distance of 0.6 not yet, at 0.4 it does.
constexpr float Reach = 0.5f;

// Whether something stands near the ground's centre. Uses visible positions, because an entity that is still on its way
// already counts as standing on its destination.
bool IsTrodden(const LevelEntity& ground, const LevelView& levelView) {
    return std::ranges::any_of(ground.groundComponent->GroundedEntities(), [&](const LevelEntity* entity) {
        const EntityView* view = levelView.FindView(*entity);
        // Things that can't move don't bend a tuft, and neither does an entity without a view,
        // which has no visible position.
        if (!view || !entity->movementComponent)
            return false;
        const Vector2 way = view->Center() - ground.WorldCenter();
        return std::hypot(way.x, way.y) < Reach;
    });
}

} // namespace

void Undergrowth::Watch(LevelView& levelView) {
    _levelView = &levelView;
    _setUps = levelView.Manager().onSetUpComplete.Add([this] { Grow(); });
}

void Undergrowth::Grow() {
    _tufts.clear();
    const LevelEnvironment& environment = _levelView->Environment();
    const RigData* rig =
        _levelView->GetMedia().GetRig("tuft_" + std::string(ThemeExtensions::ToAssetName(environment.GetTheme())));
    if (!rig)
        return;
    // Makes the draws below repeatable, so a level looks the same each time it is built.
    const SeededRandomScope chances(environment.Definition().GetHashCode() + 1); // another seed than for the decals
    for (LevelEntity* entity : environment.AllEntities()) {
        // The ground type comes first, because groundComponent is used unchecked further on. The
        // random draw comes last, so only suitable grounds use up a number.
        if (GroundComponentExtensions::GetGroundType(entity) != GroundType::Solid ||
            PositionalMovementComponentExtensions::HasPositionalMovement(entity) ||
            !entity->groundComponent->GroundedEntities().empty() || SharedRandom::Between(0, 1) >= tuftsPerGround)
            continue;
        // Tufts grow near the southern edge, where they cover no more than feet.
        const Vector2 offset = {SharedRandom::Between(-0.25f, 0.25f), SharedRandom::Between(-0.42f, -0.3f)};
        // Each tuft gets its own copy of the rig and its own animation, so that one can bend while
        // its neighbours sway.
        _tufts.push_back({entity, offset, Rig(*rig), {}});
        // Starts each tuft up to four seconds into its idle animation, or they would all sway in
        // step.
        _tufts.back().animation.Advance(SharedRandom::Between(0, 4), *rig);
    }
}

void Undergrowth::LateUpdate() {
    // Must come first, because the loop below dereferences the ground without a check.
    std::erase_if(_tufts, [](const Tuft& tuft) { return !tuft.ground; });
    const float seconds = _levelView->FrameSeconds();
    for (Tuft& tuft : _tufts) {
        const LevelEntity& ground = *tuft.ground.Get();
        // Tufts out of view stand still, which spares the search for entities on their ground. The
        // margin of 1 lets them move before they come into sight.
        if (!_levelView->IsSeen(ground.WorldCenter(), 1))
            continue;
        tuft.animation.SetTouched(IsTrodden(ground, *_levelView));
        tuft.animation.Advance(seconds, tuft.rig.Data());
    }
}

void Undergrowth::Draw(DrawList& list) {
    for (Tuft& tuft : _tufts) {
        const LevelEntity* ground = tuft.ground.Get();
        // Checked again, because a ground may have gone or lost its view since LateUpdate.
        const EntityView* view = ground ? _levelView->FindView(*ground) : nullptr;
        if (!view || !_levelView->IsSeen(view->Center(), 1))
            continue;
        const Vector2 place = view->Center() + tuft.offset;
        // The animations may move different parts of the rig, so without this a pose from the last
        // frame could linger.
        tuft.rig.SetToSetUpPose();
        tuft.animation.Apply(tuft.rig);
        tuft.rig.color = view->color;
        // Sorted by the tuft's own place and not the ground's centre: a tuft 0.4 further south is
        // ordered by that y, so it can cover the feet of an entity at the centre.
        tuft.rig.Draw(list, Transform2D::Of(place), OrderIn(SortingLayer::Middle, SortingOrderForY(place.y)));
    }
}

} // namespace warren
