/*
 * Shows a short animation for each item that a character picks up. The pick-up event copies the
 * item's rig into `_held`, LateUpdate() advances the copy and lets it follow its owner, and Draw()
 * places it. An entry goes when its animation ends, when its owner is no longer shown or when a
 * level has been set up.
 */
#include "presentation/PickedUpItems.h"

#include "play/GameplayManager.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/SortingLayer.h"
#include "simulation/CollisionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/ground/CharacterComponent.h"
#include "simulation/entities/items/ItemComponent.h"

#include <algorithm>

namespace warren {

namespace {

constexpr float SecondsToTakeIt = 0.12f; // how long an item takes from the ground to its new owner

} // namespace

void PickedUpItems::Watch(LevelView& levelView) {
    _levelView = &levelView;
    _subscriptions.push_back(levelView.Environment().collisionSystem->onWillPickUpItem.Add(
        [this](const ItemComponent& item, const CharacterComponent& owner) { Show(item, owner); }));
    _subscriptions.push_back(levelView.Manager().onSetUpComplete.Add([this] { _held.clear(); }));
}

void PickedUpItems::Show(const ItemComponent& item, const CharacterComponent& owner) {
    const EntityView* ownerView = _levelView->FindView(*owner.entity);
    if (auto* figure = ownerView ? ownerView->Owner().GetComponent<FigureComponent>() : nullptr)
        figure->BeGlad();
    // A crown gets no view here, so it isn't held, but its owner has still been made glad above.
    const EntityView* view = item.entity->crownComponent ? nullptr : _levelView->FindView(*item.entity);
    auto* figure = view ? view->Owner().GetComponent<FigureComponent>() : nullptr;
    const Rig* rig = figure ? figure->ActiveRig() : nullptr;
    const RigAnimation* animation = rig ? rig->Data().FindAnimation("pickup") : nullptr;
    // The rig is copied, so the item's own display can be hidden and reused meanwhile. For an item
    // at (3, 2) and an owner at (2, 2), the way is (1, 0).
    if (animation)
        _held.push_back({*rig, animation, LivingEntity(owner.entity), view->Center(),
                         ownerView ? view->Center() - ownerView->Center() : Vector2()});
}

void PickedUpItems::LateUpdate() {
    const float seconds = _levelView->FrameSeconds();
    for (Held& held : _held) {
        held.time += seconds;
        const EntityView* owner = held.owner ? _levelView->FindView(*held.owner.Get()) : nullptr;
        // Without a shown owner, the time jumps to the end, so the entry is erased at the end of
        // this call.
        if (!owner)
            held.time = held.animation->duration;
        else
            held.place = owner->Center();
        // Each frame starts from the set-up pose, so that nothing remains of the pose before.
        held.item.SetToSetUpPose();
        held.item.Apply(*held.animation, held.time);
    }
    std::erase_if(_held, [](const Held& held) { return held.time >= held.animation->duration; });
}

void PickedUpItems::Draw(DrawList& list) {
    for (Held& held : _held) {
        // The part of the way that is still left: 0.75 after 0.03 s and 0 from 0.12 s on. Without
        // the lower limit, the item would move on past its owner.
        const float rest = std::max(0.f, 1 - held.time / SecondsToTakeIt);
        held.item.Draw(list, Transform2D::Of(held.place + held.way * rest),
                       OrderIn(SortingLayer::Top, SortingOrderForY(held.place.y)));
    }
}

} // namespace warren
