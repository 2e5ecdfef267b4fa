/*
 * Reduces four flags to one state and shows it by a sprite, a tint and an optional highlight
 * child. Pointer and selection events, and changes of interactability, all pass through Change(),
 * which repaints and raises the event only if the resulting state differs.
 */
#include "ui/Control.h"

#include "core/TransformExtensions.h"
#include "engine/Record.h"
#include "ui/ButtonExtensions.h"
#include "ui/Element.h"
#include "ui/Picture.h"

namespace warren {

namespace {

const Sprite* SpriteFor(const SpriteState& sprites, Control::State state) {
    switch (state) {
    case Control::State::Highlighted:
        return sprites.highlighted;
    case Control::State::Selected:
        return sprites.selected;
    case Control::State::Pressed:
        return sprites.pressed;
    case Control::State::Disabled:
        return sprites.disabled;
    default:
        return sprites.normal;
    }
}

Color TintFor(Control::State state) {
    constexpr float Pressed = 0.88f;
    constexpr float Disabled = 0.5f;
    if (state == Control::State::Pressed)
        return {Pressed, Pressed, Pressed, 1};
    return state == Control::State::Disabled ? Color{1, 1, 1, Disabled} : White;
}

} // namespace

const Record<Control>& Control::Settings() {
    static const Record<Control> Fields = {Component::Settings(),
                                           {"isInteractable", &Control::_isInteractable},
                                           {"skin", &Control::_skin},
                                           {"target", &Control::_target}};
    return Fields;
}

void Control::OnCreate() {
    // Sprites that were set before creation take precedence over the skin.
    if (!_skin.empty() && _sprites == SpriteState{})
        _sprites = ButtonExtensions::MakeSpriteState(*this, _skin);
    _highlight = TransformExtensions::FindRecursive(Owner(), "highlight");
    ShowState();
}

Picture* Control::TargetGraphic() const {
    const SceneObject* object = _target.empty() ? &Owner() : TransformExtensions::FindRecursive(Owner(), _target);
    return object ? object->GetComponent<Picture>() : nullptr;
}

// The order of the checks is the priority. A press counts only while the pointer is over the
// control: dragging away from a held button shows it as selected or normal, and coming back shows
// it as pressed again.
Control::State Control::GetState() const {
    if (!_isInteractable)
        return State::Disabled;
    if (_isPressed && _isHovered)
        return State::Pressed;
    if (_isHovered)
        return State::Highlighted;
    return _isSelected ? State::Selected : State::Normal;
}

void Control::SetSprites(const SpriteState& sprites) {
    _sprites = sprites;
    ShowState();
}

void Control::ShowState() const {
    const State state = GetState();
    const Sprite* sprite = SpriteFor(_sprites, state);
    Picture* picture = TargetGraphic();
    // A state without a sprite gets the normal one, or the picture would keep the sprite of the
    // previous state.
    if (picture && _sprites.normal)
        picture->SetSprite(sprite ? sprite : _sprites.normal);
    // A sprite already expresses the state, so tinting is left to states without one. A pressed
    // control that has no picture isn't darkened.
    if (Element* element = GetComponent<Element>())
        element->tint = sprite || (state == State::Pressed && !picture) ? White : TintFor(state);
    if (_highlight)
        _highlight->SetActive(state != State::Normal && state != State::Disabled);
}

// `flag` is one of the members that GetState() reads, so the old state must be taken before the
// assignment. Hovering a disabled control sets the flag but raises nothing, because the state
// stays Disabled.
void Control::Change(bool& flag, bool value) {
    const State before = GetState();
    flag = value;
    if (GetState() == before)
        return;
    ShowState();
    onStateChanged.Raise(GetState());
}

// Clears the pointer's state, because an inactive control isn't told when the pointer leaves or is released.
void Control::OnDisable() {
    Change(_isHovered, false);
    Change(_isPressed, false);
}

} // namespace warren
