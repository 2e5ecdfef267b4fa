#include "ui/keys/SelectableUI.h"

#include "engine/Record.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/keys/KeyListenerManager.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace warren {

namespace {

// It nods towards the control.
constexpr float Overlap = 8;
constexpr float Nod = 3;
constexpr float NodsPerSecond = 1.2f;

float RotationFor(Direction side) {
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
    const SelectableUI* marker = selected ? selected->GetComponent<SelectableUI>() : nullptr;
    const Direction side = marker ? marker->displaySide : Direction::West;
    const bool isSeen = selected && selected->IsActiveInHierarchy(); // not in a menu that has been closed
    const bool isShown = isSeen && _keys && _keys->AreKeysInUse() && side != Direction::None;
    element.tint.a = isShown ? 1 : 0;
    if (!isShown)
        return;

    _seconds += GetScene().clock.unscaledDelta;
    const Rect rect = selected->GetComponent<Element>()->RectOnCanvas();
    const Vector2 way = DirectionExtensions::ToVector2(side);
    const Vector2 size = element.Size();
    const float nod = Nod * std::abs(std::sin(_seconds * NodsPerSecond * std::numbers::pi_v<float>));
    const Vector2 middle = {rect.x + rect.width / 2 + way.x * (rect.width / 2 + size.x / 2 - Overlap + nod),
                            rect.y + rect.height / 2 + way.y * (rect.height / 2 + size.x / 2 - Overlap + nod)};
    // Beside what stands at the edge of the screen it keeps its tip in sight.
    Owner().SetLocalPosition({std::max(middle.x - size.x / 2, -size.x / 4), middle.y - size.y / 2, 0});
    Owner().rotation = RotationFor(side);
}

} // namespace warren
