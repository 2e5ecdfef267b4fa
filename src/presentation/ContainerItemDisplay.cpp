/*
 * Shows what a container holds by blending a gap into its lid and drawing a second rig at the
 * container's "item" bone. Animate() checks each frame whether the contents may be seen, loads a
 * rig when their name changes, and moves _openness towards open or closed; Draw() uses the
 * results. The item stays loaded while the lid closes, so it remains visible until the gap is
 * shut.
 */
#include "presentation/ContainerItemDisplay.h"

#include "engine/Record.h"
#include "engine/SceneObject.h"
#include "engine/Wrapped.h"
#include "presentation/ContainerSystem.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/items/ContainerComponent.h"

#include <algorithm>

namespace warren {

const Record<ContainerItemDisplay>& ContainerItemDisplay::Settings() {
    static const Record<ContainerItemDisplay> Fields = {
        Component::Settings(),
        {"containerDisplayShift", &ContainerItemDisplay::containerDisplayShift},
    };
    return Fields;
}

void ContainerItemDisplay::OnCreate() {
    _figure = GetComponent<FigureComponent>();
}

void ContainerItemDisplay::OnShow() {
    _system = view->level->GetComponent<ContainerSystem>();
    _name.clear();
    _item.reset();
    _openness = 0;
}

bool ContainerItemDisplay::IsDisplayed() const {
    const SkeletonAnimationComponent* animations = Entity().skeletonAnimationComponent;
    const bool isFalling = animations && animations->isSpawning;
    // Without a ContainerSystem, nothing hides the contents. The container component is tested
    // before its contents are read, and Animate() relies on that when it compares names.
    return (!_system || _system->IsDisplayingItems()) && Entity().containerComponent && !isFalling &&
           !DestroyComponentExtensions::IsDestroyed(&Entity()) && !Entity().containerComponent->SeenContents().empty();
}

void ContainerItemDisplay::Animate(float seconds) {
    const bool isDisplayed = IsDisplayed();
    if (isDisplayed && Entity().containerComponent->SeenContents() != _name)
        UpdateItem();
    Rig* container = _figure->ActiveRig();
    const RigAnimation* open = container ? container->Data().FindAnimation("open_lid") : nullptr;
    const RigAnimation* idle = container ? container->Data().FindAnimation("idle_item") : nullptr;
    if (!open || !idle)
        return;
    _time += seconds;
    // The share of the opening that fits into this frame: with an animation of 0.5 seconds and a
    // frame of 0.1, the gap moves by 0.2 and is open after five frames.
    const float change = seconds / open->duration;
    _openness = std::clamp(_openness + (isDisplayed ? change : -change), 0.f, 1.f);
    if (_openness > 0) {
        container->Apply(*open, _openness * open->duration);
        container->Apply(*idle, Wrapped(_time, idle->duration));
    }
}

void ContainerItemDisplay::UpdateItem() {
    // Remembered even if no rig is found, so that the search isn't repeated every frame.
    _name = Entity().containerComponent->SeenContents();
    // Silver has no rig name of its own here: it borrows the gold rig and gets its look from the
    // skin set below.
    const std::string figure = _name == "silver" ? "gold" : _name;
    Media& media = view->level->GetMedia();
    const RigData* data = media.GetRig(figure);
    if (!data)
        data = media.GetRig(figure + "_front");
    // Drops the former rig first, so that a name without a rig shows nothing instead of the old
    // contents.
    _item.reset();
    if (data)
        _item.emplace(*data);
    if (_item && (_name == "silver" || (_name == "gem_portal" && view->level->isGemSilver)))
        _item->SetSkin("silver");
}

void ContainerItemDisplay::Draw(DrawList& list) {
    if (_item && Entity().containerComponent->preDisplayContainedObject) {
        // One step below the container's own order, so that its figure covers the object. This
        // doesn't depend on how far the lid is open.
        DrawOrder behind = view->Order();
        --behind.order;
        _item->color = view->color;
        _item->Draw(list, Transform2D::Of(view->Center()), behind);
    }
    DrawItem(list);
}

void ContainerItemDisplay::DrawItem(DrawList& list) {
    if (_openness <= 0 || !_item)
        return;
    _item->color = view->color;
    _item->Draw(list, Transform2D::Of({0, containerDisplayShift}) * _figure->GetBonePlace("item"), view->Order());
}

} // namespace warren
