#pragma once

#include "engine/Color.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "ui/InputListener.h"

#include <string>
#include <vector>

namespace warren {

class Control;
class Graphic;
class Label;
class Picture;
struct Sprite;

// Base class of small components that change a graphic with the state of the control on the same object. Templates name
// the child that has the graphic; without a name it is the object itself. Colours are looked up at creation, because
// the state may still change while the canvas, which has the palette, is being destroyed.
class StateGraphic : public Component, public InputListener {
public:
    void OnStart() override;
    void OnEnable() override { SetHovered(false); } // an inactive object isn't told when the pointer leaves
    void OnSelect(bool) override { Show(); }
    void OnDeselect(bool) override { Show(); }
    void OnPointerEnter(const PointerEvent&) override { SetHovered(true); }
    void OnPointerExit(const PointerEvent&) override { SetHovered(false); }

protected:
    bool IsOn() const; // whether the toggle on the same object is on
    // IsSelected() and IsHighlighted() are always false on phones and tablets, where keys don't select controls.
    bool IsSelected() const;
    bool IsHighlighted() const; // hovered or selected
    bool IsInteractable() const;

    virtual void Show() = 0;

private:
    void SetHovered(bool isHovered);

    bool _isHovered = false;
    std::vector<Subscription> _subscriptions;
};

// Gives a text or a picture another colour while it is highlighted.
class SelectableGraphicColor : public StateGraphic {
public:
    Color normalColor; // initially the colour of the graphic
    Color highlightedColor;

    static const Record<SelectableGraphicColor>& Settings();
    Graphic* GetGraphic() const;
    void OnCreate() override;

protected:
    void Show() override { Show(normalColor, highlightedColor); }
    void Show(Color normal, Color highlighted) const;

private:
    std::string _graphicName;
    std::string _highlightedName = "gold";
};

namespace SelectableGraphicColorExtensions {

// Changes the normal colour of each SelectableGraphicColor on the object, and applies it to the graphic.
void SetNormalColor(const SceneObject& object, Color color);

} // namespace SelectableGraphicColorExtensions

// Gives a text or a picture of a toggle another colour while it is highlighted. Has separate colours for a toggle that
// is on.
class ToggleGraphicColor final : public SelectableGraphicColor {
public:
    Color normalColorOn;
    Color highlightedColorOn;

    static const Record<ToggleGraphicColor>& Settings();
    void OnCreate() override;

private:
    void Show() override;

    std::string _normalOnName = "darkText";
    std::string _highlightedOnName = "gold";
};

// A toggle with two pictures, of which only one is visible at a time. A picture without a sprite for the highlighted
// state doesn't change when it is highlighted.
class ToggleSprite final : public StateGraphic {
public:
    static const Record<ToggleSprite>& Settings();
    void OnCreate() override;

private:
    struct Side {
        Picture* image = nullptr;
        const Sprite* normal = nullptr;
        const Sprite* highlighted = nullptr;
    };

    Side SideOf(const std::string& image, const std::string& highlighted) const;
    void Show() override;

    std::string _offImageName = "off";
    std::string _onImageName = "on";
    std::string _offHighlightedName;
    std::string _onHighlightedName;
    Side _off;
    Side _on;
};

// Colours the label of a toggle by its state.
class ToggleTextColor final : public StateGraphic {
public:
    static const Record<ToggleTextColor>& Settings();
    void OnCreate() override;

private:
    void Show() override;

    std::string _textName = "text";
    std::string _offName = "darkText";
    std::string _onName = "darkText";
    std::string _offHighlightName = "gold";
    std::string _onHighlightName = "gold";
    Label* _text = nullptr;
    Color _offColor;
    Color _onColor;
    Color _offHighlightColor;
    Color _onHighlightColor;
};

// Shows a picture while its control is selected.
class OnSelectImage final : public StateGraphic {
public:
    static const Record<OnSelectImage>& Settings();
    void OnCreate() override;

private:
    void Show() override;

    std::string _imageName = "selected";
    Picture* _image = nullptr;
};

// Colours a picture and a text depending on whether their control is enabled. If no colour is given for the enabled
// state, they keep their own.
class OnInteractableColor final : public StateGraphic {
public:
    static const Record<OnInteractableColor>& Settings();
    void OnCreate() override;

private:
    void Show() override;

    std::string _imageName;
    std::string _textName = "text";
    std::string _interactableName;
    std::string _disabledName = "gray";
    Picture* _image = nullptr;
    Label* _text = nullptr;
    Color _imageColor;
    Color _textColor;
    Color _disabledColor;
};

// Tints a picture while its control is selected by keys. A selection by the pointer needs no mark.
class OnSelectColor final : public Component, public InputListener {
public:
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

} // namespace warren
