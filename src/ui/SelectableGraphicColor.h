#pragma once

#include "engine/Color.h"
#include "engine/Event.h"
#include "ui/Graphic.h"
#include "ui/InputListener.h"

#include <string>

namespace warren {

class Toggle;

// Gives a text or a picture another colour while the control on the same object is hovered or selected. Where nothing
// is selected by keys, on phones and tablets, it keeps its own.
class SelectableGraphicColor : public Component, public InputListener {
public:
    Color normalColor; // at first that of the graphic
    Color highlightedColor;

    static const Record<SelectableGraphicColor>& Settings();

    // The one on the same object, unless the template names a child as "graphic".
    Graphic* GetGraphic() const;
    virtual void UpdateColor(bool isHighlighted);

    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnSelect(bool) override;
    void OnDeselect(bool) override;
    void OnPointerEnter(const PointerEvent&) override;
    void OnPointerExit(const PointerEvent&) override;

protected:
    bool IsHighlighted() const; // hovered or selected
    void Show(Color normal, Color highlighted, bool isHighlighted) const;

private:
    std::string _graphicName;
    std::string _highlightedName = "gold";
    bool _isHovered = false;
};

// The same with two more colours, for a toggle that is on.
class ToggleGraphicColor final : public SelectableGraphicColor {
public:
    Color normalColorOn;
    Color highlightedColorOn;

    static const Record<ToggleGraphicColor>& Settings();

    void OnCreate() override;
    void OnStart() override;
    void UpdateColor(bool isHighlighted) override;

private:
    std::string _normalOnName = "darkText";
    std::string _highlightedOnName = "gold";
    Toggle* _toggle = nullptr;
    Subscription _subscription;
};

namespace SelectableGraphicColorExtensions {

// Of every such component on the object, and of its graphic.
void SetNormalColor(const SceneObject& object, Color color);

} // namespace SelectableGraphicColorExtensions

} // namespace warren
