/*
 * Keeps up to three copies of a gem rig and draws them at bones of the entity's figure. SetCount()
 * creates them switched off, Play() changes the animation of one and restarts its clock, Animate()
 * advances the clocks and poses the rigs, and Draw() places them. Slots without a gem are skipped,
 * so nothing is shown if the rig is missing.
 */
#include "presentation/PortalGemsComponent.h"

#include "engine/SceneObject.h"
#include "engine/Wrapped.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"

#include <cassert>

namespace warren {

namespace {

constexpr std::array<std::string_view, PortalGemsComponent::MaxCount> Bones = {"gem_1", "gem_2", "gem_3"};

// The animation that is played after `animation`; empty if `animation` is repeated.
std::string_view Following(std::string_view animation) {
    if (animation == "get")
        return "start_on";
    return animation == "get_gold" ? "start_on_gold" : std::string_view();
}

} // namespace

void PortalGemsComponent::OnCreate() {
    _figure = GetComponent<FigureComponent>();
}

void PortalGemsComponent::SetCount(size_t count) {
    assert(count <= MaxCount);
    _count = count;
    const RigData* data = count ? view->level->GetMedia().GetRig("portal_gem") : nullptr;
    for (size_t i = 0; i < MaxCount; ++i) {
        // Empties the slot first: gems beyond the new count disappear, and the others start again
        // with "start_off".
        _gems[i].reset();
        if (data && i < count) {
            _gems[i].emplace(Rig(*data));
            Play(i, "start_off");
        }
    }
}

void PortalGemsComponent::Play(size_t gem, std::string_view animation) {
    if (gem >= MaxCount || !_gems[gem])
        return;
    _gems[gem]->animation = _gems[gem]->rig.Data().FindAnimation(animation);
    _gems[gem]->time = 0;
}

void PortalGemsComponent::Animate(float seconds) {
    for (size_t i = 0; i < _count; ++i) {
        if (!_gems[i] || !_gems[i]->animation)
            continue;
        Gem& gem = *_gems[i];
        gem.time += seconds;
        const std::string_view following = Following(gem.animation->name);
        // Play() sets the time to 0, so the pose below is already the first frame of the following
        // animation. Other animations repeat, because Wrapped() gets the growing time.
        if (gem.time >= gem.animation->duration && !following.empty())
            Play(i, following);
        gem.rig.SetToSetUpPose();
        gem.rig.Apply(*gem.animation, Wrapped(gem.time, gem.animation->duration));
    }
}

Transform2D PortalGemsComponent::BoneOf(size_t gem) const {
    // A single gem has index 0 but hangs on "gem_2", the middle bone. With three gems, index 0 is
    // on "gem_1".
    return _figure->GetBonePlace(_count == 1 ? Bones[1] : Bones[gem]);
}

Vector2 PortalGemsComponent::PlaceOf(size_t gem) const {
    return BoneOf(gem).position;
}

void PortalGemsComponent::Draw(DrawList& list) {
    for (size_t i = 0; i < _count; ++i) {
        if (_gems[i]) {
            _gems[i]->rig.color = view->color;
            _gems[i]->rig.Draw(list, BoneOf(i), view->Order());
        }
    }
}

} // namespace warren
