#pragma once

#include "core/BehaviourExtensions.h"
#include "ui/ScrollList.h"

#include <string>

namespace warren {

class Button;
class Label;
class Picture;

// A row with an icon and a text, found by the names "Icon" and "Text". A member is null if the template lacks it.
class IconTextCell : public CellView {
public:
    Picture* icon = nullptr;
    Label* text = nullptr;

    void OnCreate() override;
};

// A row with an icon, a text, and a button, which is found by the name "Button".
class IconTextButtonCell : public IconTextCell {
public:
    Event<> onButtonClick;
    Button* button = nullptr;

    void OnCreate() override;

protected:
    virtual void OnButtonClick() { onButtonClick.Raise(); }
};

// Implemented by the owner of a list with expandable rows. The owner must reload the list when a row is expanded,
// because the height of that row changes.
template<class Cell> class IExpandableCellDelegate {
public:
    virtual ~IExpandableCellDelegate() = default;
    virtual void CellDidToggle(Cell& cell) = 0;
};

// A row that can be expanded to show more of its entry.
template<class Model> class ExpandableCell : public CellView {
public:
    using Delegate = IExpandableCellDelegate<ExpandableCell>;

    static constexpr float DefaultHeight = 40;
    static constexpr float ExpandedHeight = 90;

    Delegate* delegate = nullptr;

    const Model& GetModel() const { return _model; }
    bool IsExpanded() const { return _isExpanded; }

    virtual void Configure(const Model& model, bool isExpanded) {
        _isExpanded = isExpanded;
        _model = model;
    }

    // Expands or collapses the row in the next frame.
    void ToggleExpansion() {
        BehaviourExtensions::OnUpdate(*this, [this] {
            _isExpanded = !_isExpanded;
            OnExpansionUpdated(_isExpanded);
        });
    }

protected:
    virtual void OnExpansionUpdated(bool /*isExpanded*/) {
        if (delegate)
            delegate->CellDidToggle(*this);
    }

private:
    Model _model{};
    bool _isExpanded = false;
};

} // namespace warren
