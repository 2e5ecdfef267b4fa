/*
 * Repaints the parts of a control to match its state: hovered, selected, interactable or switched
 * on. The OnCreate methods turn names from the settings into parts, colours and sprites, and must
 * run before the first Show(). StateGraphic::OnStart then listens to the control and the toggle on
 * the same object, and their events end in Show(), which reads the current state instead of the
 * event's argument. Showing twice therefore does no harm. OnSelectColor also has Color() and
 * Uncolor(), which paint without asking for the state.
 */
#include "ui/StateGraphics.h"

#include "core/Device.h"
#include "core/TransformExtensions.h"
#include "engine/Record.h"
#include "ui/Canvas.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/SelectionExtensions.h"
#include "ui/Toggle.h"

namespace warren {

namespace {

// An empty name means the component's own object. The result is null if no child has the name or
// the object found has no T, so callers must test it.
template<class T> T* PartNamed(const Component& component, const std::string& name) {
    const SceneObject* object =
        name.empty() ? &component.Owner() : TransformExtensions::FindRecursive(component.Owner(), name);
    return object ? object->GetComponent<T>() : nullptr;
}

Color ColorNamed(const Component& component, const std::string& name) {
    return MediaOf(component).palette.Get(name);
}

} // namespace

void StateGraphic::OnStart() {
    const auto show = [this] {
        // Events can arrive while the component is inactive; they are dropped, not kept for later.
        if (IsActiveAndEnabled())
            Show();
    };
    if (auto* control = GetComponent<Control>())
        _subscriptions.push_back(control->onStateChanged.Add([show](Control::State) { show(); }));
    if (auto* toggle = GetComponent<Toggle>())
        _subscriptions.push_back(toggle->onValueChanged.Add([show](bool) { show(); }));
    // The events tell only of later changes. Without this call, a toggle that starts switched on
    // would look switched off until its next change.
    Show();
}

// An object without a toggle counts as off, so it gets the colours for that state.
bool StateGraphic::IsOn() const {
    const auto* toggle = GetComponent<Toggle>();
    return toggle && toggle->IsOn();
}

bool StateGraphic::IsSelected() const {
    return SceneObjectExtensions::IsSelected(Owner());
}

bool StateGraphic::IsHighlighted() const {
    // SetHovered stores hovering on every device, so the check for devices without selection is
    // made here. IsSelected() is false on those as well, so nothing is highlighted there.
    return IsSelected() || (_isHovered && Device::SelectionEnabled);
}

void StateGraphic::SetHovered(bool isHovered) {
    _isHovered = isHovered;
    Show();
}

bool StateGraphic::IsInteractable() const {
    const auto* control = GetComponent<Control>();
    // Without a control there is nothing that could be disabled, so the object counts as
    // interactable and may be highlighted.
    return !control || control->IsInteractable();
}

const Record<SelectableGraphicColor>& SelectableGraphicColor::Settings() {
    static const Record<SelectableGraphicColor> Fields = {
        Component::Settings(),
        {"graphic", &SelectableGraphicColor::_graphicName},
        {"highlightedColor", &SelectableGraphicColor::_highlightedName}};
    return Fields;
}

// Searched for on each call, so a graphic that is replaced under the same name is found, too.
Graphic* SelectableGraphicColor::GetGraphic() const {
    return PartNamed<Graphic>(*this, _graphicName);
}

void SelectableGraphicColor::OnCreate() {
    highlightedColor = ColorNamed(*this, _highlightedName);
    // Must come before the first Show(), which may already paint the highlighted colour over the
    // one to remember.
    if (const Graphic* graphic = GetGraphic())
        normalColor = graphic->GetColor();
}

void SelectableGraphicColor::Show(Color normal, Color highlighted) const {
    // Highlighting needs both conditions: a disabled control that is hovered or selected keeps its
    // normal colour.
    if (Graphic* graphic = GetGraphic())
        graphic->SetColor(IsHighlighted() && IsInteractable() ? highlighted : normal);
}

void SelectableGraphicColorExtensions::SetNormalColor(const SceneObject& object, Color color) {
    for (const auto& component : object.Components()) {
        auto* selectable = ComponentCast<SelectableGraphicColor>(*component);
        Graphic* graphic = selectable ? selectable->GetGraphic() : nullptr;
        // A component without a graphic is passed over entirely and keeps its old normalColor.
        if (!graphic)
            continue;
        // Show() paints from this field, so a change to the graphic alone would be lost at the
        // next event.
        selectable->normalColor = color;
        graphic->SetColor(color);
    }
}

const Record<ToggleGraphicColor>& ToggleGraphicColor::Settings() {
    static const Record<ToggleGraphicColor> Fields = {SelectableGraphicColor::Settings(),
                                                      {"normalColorOn", &ToggleGraphicColor::_normalOnName},
                                                      {"highlightedColorOn", &ToggleGraphicColor::_highlightedOnName}};
    return Fields;
}

void ToggleGraphicColor::OnCreate() {
    // The base class sets the pair for the off state, and this adds the pair for the on state.
    SelectableGraphicColor::OnCreate();
    normalColorOn = ColorNamed(*this, _normalOnName);
    highlightedColorOn = ColorNamed(*this, _highlightedOnName);
}

void ToggleGraphicColor::Show() {
    // Only the pair of colours depends on the toggle; the base class decides which colour of the
    // pair to use.
    if (IsOn())
        SelectableGraphicColor::Show(normalColorOn, highlightedColorOn);
    else
        SelectableGraphicColor::Show();
}

const Record<ToggleSprite>& ToggleSprite::Settings() {
    static const Record<ToggleSprite> Fields = {Component::Settings(),
                                                {"offImage", &ToggleSprite::_offImageName},
                                                {"onImage", &ToggleSprite::_onImageName},
                                                {"onHighlighted", &ToggleSprite::_onHighlightedName},
                                                {"offHighlighted", &ToggleSprite::_offHighlightedName}};
    return Fields;
}

// Takes the normal sprite from the picture itself, so the template names only the highlighted one.
// If that name is empty, both are the same and highlighting changes nothing. If there is no
// picture, Show() skips the side.
ToggleSprite::Side ToggleSprite::SideOf(const std::string& image, const std::string& highlighted) const {
    auto* picture = PartNamed<Picture>(*this, image);
    const Sprite* normal = picture ? picture->GetSprite() : nullptr;
    return {picture, normal, highlighted.empty() ? normal : FindSprite(*this, highlighted)};
}

void ToggleSprite::OnCreate() {
    // Both sides are read before the first Show(), which replaces the sprites in the pictures and
    // so would spoil the normal ones.
    _off = SideOf(_offImageName, _offHighlightedName);
    _on = SideOf(_onImageName, _onHighlightedName);
}

void ToggleSprite::Show() {
    const bool isHighlighted = IsHighlighted() && IsInteractable();
    for (const Side* side : {&_off, &_on}) {
        if (!side->image)
            continue;
        // Enables the picture whose side matches the toggle. When it is on, the comparison gives
        // false == true for _off, which hides it, and true == true for _on, which shows it.
        side->image->SetEnabled((side == &_on) == IsOn());
        side->image->SetSprite(isHighlighted ? side->highlighted : side->normal);
    }
}

const Record<ToggleTextColor>& ToggleTextColor::Settings() {
    static const Record<ToggleTextColor> Fields = {Component::Settings(),
                                                   {"text", &ToggleTextColor::_textName},
                                                   {"offColor", &ToggleTextColor::_offName},
                                                   {"onColor", &ToggleTextColor::_onName},
                                                   {"offHighlightColor", &ToggleTextColor::_offHighlightName},
                                                   {"onHighlightColor", &ToggleTextColor::_onHighlightName}};
    return Fields;
}

void ToggleTextColor::OnCreate() {
    _text = PartNamed<Label>(*this, _textName);
    _offColor = ColorNamed(*this, _offName);
    _onColor = ColorNamed(*this, _onName);
    _offHighlightColor = ColorNamed(*this, _offHighlightName);
    _onHighlightColor = ColorNamed(*this, _onHighlightName);
}

void ToggleTextColor::Show() {
    if (!_text)
        return;
    // Selection alone counts here: hovering doesn't change the text's colour, and neither does a
    // disabled control.
    if (IsSelected())
        _text->SetColor(IsOn() ? _onHighlightColor : _offHighlightColor);
    else
        _text->SetColor(IsOn() ? _onColor : _offColor);
}

const Record<OnSelectImage>& OnSelectImage::Settings() {
    static const Record<OnSelectImage> Fields = {Component::Settings(), {"image", &OnSelectImage::_imageName}};
    return Fields;
}

void OnSelectImage::OnCreate() {
    _image = PartNamed<Picture>(*this, _imageName);
}

void OnSelectImage::Show() {
    // Switches only the picture, not its object, so this component keeps running even if both are
    // on the same object.
    if (_image)
        _image->SetEnabled(IsSelected());
}

const Record<OnInteractableColor>& OnInteractableColor::Settings() {
    static const Record<OnInteractableColor> Fields = {Component::Settings(),
                                                       {"image", &OnInteractableColor::_imageName},
                                                       {"text", &OnInteractableColor::_textName},
                                                       {"interactableColor", &OnInteractableColor::_interactableName},
                                                       {"disabledColor", &OnInteractableColor::_disabledName}};
    return Fields;
}

void OnInteractableColor::OnCreate() {
    // The colour while interactable: the named one or, without a name, the one the graphic has at
    // creation. Image and text can thus keep different colours of their own.
    const auto usual = [this](const Graphic& graphic) {
        return _interactableName.empty() ? graphic.GetColor() : ColorNamed(*this, _interactableName);
    };
    // For the image, an empty name means none, while for the text below it means the label on the
    // same object. A control with a background picture therefore isn't recoloured unless the
    // template asks for it.
    _image = _imageName.empty() ? nullptr : PartNamed<Picture>(*this, _imageName);
    if (_image)
        _imageColor = usual(*_image);
    _text = PartNamed<Label>(*this, _textName);
    if (_text)
        _textColor = usual(*_text);
    _disabledColor = ColorNamed(*this, _disabledName);
}

void OnInteractableColor::Show() {
    // Both parts share one disabled colour but go back to separate ones.
    if (_image)
        _image->SetColor(IsInteractable() ? _imageColor : _disabledColor);
    if (_text)
        _text->SetColor(IsInteractable() ? _textColor : _disabledColor);
}

const Record<OnSelectColor>& OnSelectColor::Settings() {
    static const Record<OnSelectColor> Fields = {
        Component::Settings(), {"image", &OnSelectColor::_imageName}, {"selectedColor", &OnSelectColor::_selectedName}};
    return Fields;
}

void OnSelectColor::OnCreate() {
    _image = PartNamed<Picture>(*this, _imageName);
    // Remembered for Uncolor(), so it has to be read before Color() first paints the picture.
    if (_image)
        _startColor = _image->GetColor();
}

void OnSelectColor::Color() {
    // The palette is asked on each call, so no selected colour is stored.
    if (_image)
        _image->SetColor(ColorNamed(*this, _selectedName));
}

void OnSelectColor::Uncolor() {
    // Brings back the colour from creation, so a colour that other code has given the picture
    // since then is lost.
    if (_image)
        _image->SetColor(_startColor);
}

} // namespace warren
