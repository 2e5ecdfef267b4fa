/*
 * Switches a graphic between a normal and a highlighted colour as its object is hovered or
 * selected. OnCreate turns the palette name into a colour and takes the graphic's own as the
 * normal one, so it must run before any update. The events then call the virtual UpdateColor,
 * which picks a pair of colours and hands it to Show. ToggleGraphicColor overrides UpdateColor to
 * use a second pair while its toggle is on.
 */
#include "ui/SelectableGraphicColor.h"

#include "core/Device.h"
#include "core/TransformExtensions.h"
#include "engine/Record.h"
#include "ui/Canvas.h"
#include "ui/ColorPalette.h"
#include "ui/Control.h"
#include "ui/SelectionExtensions.h"
#include "ui/Toggle.h"

namespace warren {

const Record<SelectableGraphicColor>& SelectableGraphicColor::Settings() {
    static const Record<SelectableGraphicColor> Fields = {
        Component::Settings(),
        {"graphic", &SelectableGraphicColor::_graphicName},
        {"highlightedColor", &SelectableGraphicColor::_highlightedName}};
    return Fields;
}

Graphic* SelectableGraphicColor::GetGraphic() const {
    // The child is looked up on each call, so no pointer to it is kept that could outlive it. Null
    // if there is no such child or it has no graphic.
    const SceneObject* object =
        _graphicName.empty() ? &Owner() : TransformExtensions::FindRecursive(Owner(), _graphicName);
    return object ? object->GetComponent<Graphic>() : nullptr;
}

void SelectableGraphicColor::OnCreate() {
    highlightedColor = MediaOf(*this).palette.Get(_highlightedName);
    // The normal colour is read before anything here recolours the graphic; later it might already
    // be the highlighted one.
    if (const Graphic* graphic = GetGraphic())
        normalColor = graphic->GetColor();
}

bool SelectableGraphicColor::IsHighlighted() const {
    return _isHovered || SceneObjectExtensions::IsSelected(Owner());
}

void SelectableGraphicColor::Show(Color normal, Color highlighted, bool isHighlighted) const {
    // An object without a control counts as interactable, while a disabled control keeps the
    // normal colour even when hovered or selected.
    const Control* control = GetComponent<Control>();
    if (Graphic* graphic = GetGraphic())
        graphic->SetColor(isHighlighted && (!control || control->IsInteractable()) ? highlighted : normal);
}

void SelectableGraphicColor::UpdateColor(bool isHighlighted) {
    Show(normalColor, highlightedColor, isHighlighted);
}

void SelectableGraphicColor::OnEnable() {
    _isHovered = false; // nobody says when a pointer leaves what has vanished
    UpdateColor(SceneObjectExtensions::IsSelected(Owner()));
}
void SelectableGraphicColor::OnStart() {
    UpdateColor(SceneObjectExtensions::IsSelected(Owner()));
}
void SelectableGraphicColor::OnSelect(bool) {
    if (Device::SelectionEnabled)
        UpdateColor(true);
}
void SelectableGraphicColor::OnDeselect(bool) {
    // A pointer still over the control keeps the highlight after the selection has moved on.
    if (Device::SelectionEnabled)
        UpdateColor(_isHovered);
}
void SelectableGraphicColor::OnPointerEnter(const PointerEvent&) {
    if (!Device::SelectionEnabled)
        return;
    _isHovered = true;
    UpdateColor(true);
}
void SelectableGraphicColor::OnPointerExit(const PointerEvent&) {
    if (!Device::SelectionEnabled)
        return;
    _isHovered = false;
    UpdateColor(SceneObjectExtensions::IsSelected(Owner()));
}

const Record<ToggleGraphicColor>& ToggleGraphicColor::Settings() {
    static const Record<ToggleGraphicColor> Fields = {SelectableGraphicColor::Settings(),
                                                      {"normalColorOn", &ToggleGraphicColor::_normalOnName},
                                                      {"highlightedColorOn", &ToggleGraphicColor::_highlightedOnName}};
    return Fields;
}

void ToggleGraphicColor::OnCreate() {
    SelectableGraphicColor::OnCreate();
    const ColorPalette& palette = MediaOf(*this).palette;
    normalColorOn = palette.Get(_normalOnName);
    highlightedColorOn = palette.Get(_highlightedOnName);
    _toggle = GetComponent<Toggle>();
}

void ToggleGraphicColor::OnStart() {
    SelectableGraphicColor::OnStart();
    // Switching changes the pair of colours but not the highlight, so that is worked out afresh
    // from hovering and selection.
    if (_toggle)
        _subscription = _toggle->onValueChanged.Add([this](bool) { UpdateColor(IsHighlighted()); });
}

void ToggleGraphicColor::UpdateColor(bool isHighlighted) {
    if (_toggle && _toggle->IsOn())
        Show(normalColorOn, highlightedColorOn, isHighlighted);
    else
        SelectableGraphicColor::UpdateColor(isHighlighted);
}

void SelectableGraphicColorExtensions::SetNormalColor(const SceneObject& object, Color color) {
    for (const auto& component : object.Components()) {
        auto* selectable = ComponentCast<SelectableGraphicColor>(*component);
        Graphic* graphic = selectable ? selectable->GetGraphic() : nullptr;
        if (!graphic)
            continue;
        // Stored as well as shown, since the next update paints from normalColor and would
        // otherwise bring back the old colour.
        selectable->normalColor = color;
        graphic->SetColor(color);
    }
}

} // namespace warren
