#include "ui/keys/SelectableUI.h"

#include "core/TransformExtensions.h"
#include "engine/Record.h"
#include "engine/Scene.h"
#include "engine/Wrapped.h"
#include "ui/Canvas.h"
#include "ui/Picture.h"
#include "ui/Toggle.h"
#include "ui/keys/KeyListenerManager.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace warren {

namespace {

// How far the pointer overlaps the frame of a control that has one.
constexpr float Overlap = 8;
constexpr float Smallest = 0.55f;
constexpr float Nod = 3; // how far the pointer moves back and forth
constexpr double NodsPerSecond = 1.2;

// The space between this side of the control and the edge of the screen.
float RoomBeside(Rect control, Direction side, Vector2 screen) {
    switch (side) {
    case Direction::North:
        return screen.y - control.YMax();
    case Direction::East:
        return screen.x - control.XMax();
    case Direction::South:
        return control.y;
    default:
        return control.x;
    }
}

float GetRotationForDisplaySide(Direction side) {
    switch (side) {
    case Direction::North:
        return 270;
    case Direction::East:
        return 180;
    case Direction::South:
        return 90;
    default:
        return 0;
    }
}

// Whether the control has a frame. The frame of a toggle belongs to a child.
bool HasFrame(const SceneObject& control) {
    return control.GetComponent<Picture>() || control.GetComponent<Toggle>();
}

// Whether the pointer would cover something to the left of the control.
bool HasNeighbourOnLeft(const SceneObject& control, Rect rect, float room) {
    const SceneObject* parent = control.Parent();
    return parent && std::ranges::any_of(parent->Children(), [&](const std::unique_ptr<SceneObject>& other) {
               const Element* element = other->GetComponent<Element>();
               if (other.get() == &control || !element || !other->IsActiveInHierarchy())
                   return false;
               constexpr float Rounding = 1;
               const Rect beside = element->RectOnCanvas();
               const float gap = rect.x - beside.XMax();
               return beside.width > 0 && beside.y < rect.YMax() && beside.YMax() > rect.y && gap > -Rounding &&
                      gap < room;
           });
}

Direction SideOf(const SceneObject& control, Rect rect, float room) {
    if (const SelectableUI* marker = control.GetComponent<SelectableUI>())
        return marker->displaySide;
    return HasNeighbourOnLeft(control, rect, room) ? Direction::South : Direction::West;
}

// Keeps the pointer in front of the selected control, whose layer may have been moved to the front later.
void KeepInFrontOf(SceneObject& pointer, const SceneObject& selected) {
    const SceneObject* layer = &selected;
    while (layer->Parent() && layer->Parent() != pointer.Parent())
        layer = layer->Parent();
    const auto& layers = pointer.Parent()->Children();
    const auto lower =
        std::ranges::find_if(layers, [&](const auto& each) { return each.get() == &pointer || each.get() == layer; });
    if (lower->get() == &pointer)
        TransformExtensions::SetSiblingUnder(pointer, *layer);
}

} // namespace

const Record<SelectableUI>& SelectableUI::Settings() {
    static const Record<SelectableUI> Fields = {Component::Settings(), {"displaySide", &SelectableUI::displaySide}};
    return Fields;
}

void SelectableUIManager::LateUpdate() {
    Element& element = *GetComponent<Element>();
    if (!_keys)
        _keys = KeyListenerManager::Find(GetScene());
    const SceneObject* selected = element.GetCanvas()->Selected();
    const bool isSeen = selected && selected->IsActiveInHierarchy(); // false in a menu that has been closed
    const Vector2 size = element.Size();
    const Rect rect = isSeen ? selected->GetComponent<Element>()->RectOnCanvas() : Rect();
    const Direction side = isSeen ? SideOf(*selected, rect, size.x - Overlap) : Direction::None;
    const bool isShown = _keys && _keys->AreKeysInUse() && side != Direction::None;
    element.tint.a = isShown ? 1 : 0;
    if (!isShown)
        return;

    KeepInFrontOf(Owner(), *selected);
    _seconds += GetScene().clock.unscaledDelta;
    const Vector2 way = DirectionExtensions::ToVector2(side);
    const float overlap = HasFrame(*selected) ? Overlap : 0;
    // In a narrow margin the pointer is smaller, so that it isn't cut off and doesn't cover the text. Between two rows
    // it always has its smallest size.
    const float room = RoomBeside(rect, side, element.GetCanvas()->Root().Size()) + overlap;
    const float scale = way.y != 0 ? Smallest : std::clamp(room / (size.x + Nod), Smallest, 1.f);
    const float reach = size.x * scale / 2 - overlap;
    const float nod = Nod * std::abs(std::sin(Wrapped(_seconds * NodsPerSecond, 1) * std::numbers::pi_v<float>));
    Vector2 middle = {rect.x + rect.width / 2 + way.x * (rect.width / 2 + reach + nod),
                      rect.y + rect.height / 2 + way.y * (rect.height / 2 + reach + nod)};
    middle.x = std::max(middle.x, size.x * scale / 2);
    Owner().scale = {scale, scale, 1};
    Owner().SetLocalPosition({middle.x - size.x / 2, middle.y - size.y / 2, 0});
    Owner().rotation = GetRotationForDisplaySide(side);
}

} // namespace warren
