#pragma once

#include "engine/Color.h"
#include "engine/Event.h"
#include "ui/InputListener.h"

#include "engine/Component.h"

#include <string>

namespace warren {

class Control;
class Label;
class Picture;
struct Sprite;
class Toggle;

// Small components that let a graphic follow the control on the same object. Templates name the child that carries the
// graphic; without a name it is the object itself.

// A toggle of two pictures, of which one is seen at a time. Without pictures for the highlight they keep theirs.
class ToggleSprite final : public Component, public InputListener {
public:
    Picture* offImage = nullptr;
    Picture* onImage = nullptr;
    const Sprite* onSprite = nullptr;
    const Sprite* offSprite = nullptr;
    const Sprite* onHighlightedSprite = nullptr;
    const Sprite* offHighlightedSprite = nullptr;

    static const Record<ToggleSprite>& Settings();

    void UpdateDisplayedSprite(bool isOn);
    void UpdateHighlighted(bool isHighlighted);

    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnSelect(bool) override { UpdateHighlighted(true); }
    void OnDeselect(bool) override { UpdateHighlighted(_isHovered); }
    void OnPointerEnter(const PointerEvent&) override;
    void OnPointerExit(const PointerEvent&) override;

private:
    std::string _offImageName = "off";
    std::string _onImageName = "on";
    std::string _onHighlightedName;
    std::string _offHighlightedName;
    Toggle* _toggle = nullptr;
    Subscription _subscription;
    bool _isHovered = false;
};

// Colours the label of a toggle by its state.
class ToggleTextColor final : public Component, public InputListener {
public:
    Color offColor;
    Color onColor;
    Color offHighlightColor;
    Color onHighlightColor;

    static const Record<ToggleTextColor>& Settings();

    void UpdateTextColor() { UpdateTextColor(IsOn()); }
    void UpdateTextColor(bool isOn);

    void OnCreate() override;
    void OnStart() override;
    void OnSelect(bool) override { Show(IsOn(), true); }
    void OnDeselect(bool) override { Show(IsOn(), false); }

private:
    bool IsOn() const;
    void Show(bool isOn, bool isSelected) const;

    std::string _textName = "text";
    std::string _offName = "darkText";
    std::string _onName = "darkText";
    std::string _offHighlightName = "gold";
    std::string _onHighlightName = "gold";
    Label* _text = nullptr;
    Toggle* _toggle = nullptr;
    Subscription _subscription;
};

// Tints a picture while its control is selected by keys; the pointer needs no such sign.
class OnSelectColor final : public Component, public InputListener {
public:
    Color selectedColor;

    static const Record<OnSelectColor>& Settings();

    void Color();
    void Uncolor();

    void OnCreate() override;
    void OnSelect(bool isByPointer) override {
        if (!isByPointer)
            Color();
    }
    void OnDeselect(bool) override { Uncolor(); }
    void OnPointerUp(const PointerEvent&) override { Uncolor(); }
    void OnPointerExit(const PointerEvent&) override { Uncolor(); }

private:
    std::string _imageName;
    std::string _selectedName = "gold";
    Picture* _image = nullptr;
    warren::Color _startColor;
};

// Shows a picture while its control is selected.
class OnSelectImage final : public Component, public InputListener {
public:
    static const Record<OnSelectImage>& Settings();

    void Show() { SetShown(true); }
    void Hide() { SetShown(false); }

    void OnCreate() override;
    void OnSelect(bool) override { Show(); }
    void OnDeselect(bool) override { Hide(); }

private:
    void SetShown(bool isShown) const;

    std::string _imageName = "selected";
    Picture* _image = nullptr;
};

// Colours a picture and a text by whether their control can be used.
class OnInteractableColor final : public Component {
public:
    Color interactableColor;
    Color disabledColor;

    static const Record<OnInteractableColor>& Settings();

    void OnCreate() override;
    void OnStart() override;

private:
    void Show() const;

    std::string _imageName;
    std::string _textName = "text";
    std::string _interactableName = "darkText";
    std::string _disabledName = "gray";
    Picture* _image = nullptr;
    Label* _text = nullptr;
    Control* _control = nullptr;
    Subscription _subscription;
};

} // namespace warren
