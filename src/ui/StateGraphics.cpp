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

template<class T> T* PartNamed(const Component& component, const std::string& name) {
    const SceneObject* object =
        name.empty() ? &component.Owner() : TransformExtensions::FindRecursive(component.Owner(), name);
    return object ? object->GetComponent<T>() : nullptr;
}

const Sprite* SpriteNamed(const Component& component, const std::string& name) {
    return name.empty() ? nullptr : FindSprite(component, name);
}

} // namespace

const Record<ToggleSprite>& ToggleSprite::Settings() {
    static const Record<ToggleSprite> Fields = {Component::Settings(),
                                                {"offImage", &ToggleSprite::_offImageName},
                                                {"onImage", &ToggleSprite::_onImageName},
                                                {"onHighlighted", &ToggleSprite::_onHighlightedName},
                                                {"offHighlighted", &ToggleSprite::_offHighlightedName}};
    return Fields;
}

void ToggleSprite::OnCreate() {
    _toggle = GetComponent<Toggle>();
    offImage = PartNamed<Picture>(*this, _offImageName);
    onImage = PartNamed<Picture>(*this, _onImageName);
    offSprite = offImage ? offImage->GetSprite() : nullptr;
    onSprite = onImage ? onImage->GetSprite() : nullptr;
    onHighlightedSprite = SpriteNamed(*this, _onHighlightedName);
    offHighlightedSprite = SpriteNamed(*this, _offHighlightedName);
}

void ToggleSprite::OnStart() {
    if (_toggle)
        _subscription = _toggle->onValueChanged.Add([this](bool isOn) { UpdateDisplayedSprite(isOn); });
    OnEnable();
}

void ToggleSprite::OnEnable() {
    UpdateDisplayedSprite(_toggle && _toggle->IsOn());
    UpdateHighlighted(SceneObjectExtensions::IsSelected(Owner()));
}

void ToggleSprite::UpdateDisplayedSprite(bool isOn) {
    if (onImage)
        onImage->SetEnabled(isOn);
    if (offImage)
        offImage->SetEnabled(!isOn);
}

void ToggleSprite::UpdateHighlighted(bool isHighlighted) {
    if (!Device::SelectionEnabled)
        return;
    const bool shows = isHighlighted && _toggle && _toggle->IsInteractable();
    const auto show = [](Picture* image, const Sprite* sprite) {
        if (image && sprite)
            image->SetSprite(sprite);
    };
    show(onImage, shows ? onHighlightedSprite : onSprite);
    show(offImage, shows ? offHighlightedSprite : offSprite);
}

void ToggleSprite::OnPointerEnter(const PointerEvent&) {
    _isHovered = true;
    UpdateHighlighted(true);
}

void ToggleSprite::OnPointerExit(const PointerEvent&) {
    _isHovered = false;
    UpdateHighlighted(SceneObjectExtensions::IsSelected(Owner()));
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
    _toggle = GetComponent<Toggle>();
    const ColorPalette& palette = MediaOf(*this).palette;
    offColor = palette.Get(_offName);
    onColor = palette.Get(_onName);
    offHighlightColor = palette.Get(_offHighlightName);
    onHighlightColor = palette.Get(_onHighlightName);
}

void ToggleTextColor::OnStart() {
    if (_toggle)
        _subscription = _toggle->onValueChanged.Add([this](bool isOn) { UpdateTextColor(isOn); });
    UpdateTextColor();
}

bool ToggleTextColor::IsOn() const {
    return _toggle && _toggle->IsOn();
}

void ToggleTextColor::UpdateTextColor(bool isOn) {
    Show(isOn, SceneObjectExtensions::IsSelected(Owner()));
}

void ToggleTextColor::Show(bool isOn, bool isSelected) const {
    if (!_text)
        return;
    if (isSelected)
        _text->SetColor(isOn ? onHighlightColor : offHighlightColor);
    else
        _text->SetColor(isOn ? onColor : offColor);
}

const Record<OnSelectColor>& OnSelectColor::Settings() {
    static const Record<OnSelectColor> Fields = {
        Component::Settings(), {"image", &OnSelectColor::_imageName}, {"selectedColor", &OnSelectColor::_selectedName}};
    return Fields;
}

void OnSelectColor::OnCreate() {
    _image = PartNamed<Picture>(*this, _imageName);
    selectedColor = MediaOf(*this).palette.Get(_selectedName);
    if (_image)
        _startColor = _image->GetColor();
}

void OnSelectColor::Color() {
    if (_image)
        _image->SetColor(selectedColor);
}

void OnSelectColor::Uncolor() {
    if (_image)
        _image->SetColor(_startColor);
}

const Record<OnSelectImage>& OnSelectImage::Settings() {
    static const Record<OnSelectImage> Fields = {Component::Settings(), {"image", &OnSelectImage::_imageName}};
    return Fields;
}

void OnSelectImage::OnCreate() {
    _image = PartNamed<Picture>(*this, _imageName);
}

void OnSelectImage::SetShown(bool isShown) const {
    if (_image)
        _image->SetEnabled(isShown);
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
    _image = _imageName.empty() ? nullptr : PartNamed<Picture>(*this, _imageName);
    _text = PartNamed<Label>(*this, _textName);
    const ColorPalette& palette = MediaOf(*this).palette;
    interactableColor = palette.Get(_interactableName);
    disabledColor = palette.Get(_disabledName);
}

void OnInteractableColor::OnStart() {
    _control = GetComponent<Control>();
    if (_control)
        _subscription = _control->onStateChanged.Add([this](Control::State) { Show(); });
    Show();
}

void OnInteractableColor::Show() const {
    const warren::Color color = !_control || _control->IsInteractable() ? interactableColor : disabledColor;
    if (_image)
        _image->SetColor(color);
    if (_text)
        _text->SetColor(color);
}

} // namespace warren
