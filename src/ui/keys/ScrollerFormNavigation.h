#pragma once

#include "ui/keys/FormNavigation.h"

#include <vector>

namespace warren {

class CellView;
class Scroll;
class ScrollList;

// Navigation for forms whose controls may be scrolled out of sight. It scrolls the selected control into view, scrolls
// with the right stick, and moves the selection away from a list row that is about to be reused. Rows without controls
// are scrolled past before the selection leaves the list.
class ScrollerFormNavigation final : public FormNavigation {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    void UpdateActions(FormNavigationActionSet& actions) override;
    Control* Neighbour(const Control& from, Nav direction) const override;
    bool ScrollInsteadOfLeaving(Nav direction) const;
    void Reveal(const Control& control) const;
    // The distance to scroll until the object is well in view.
    static float DistanceTo(const Scroll& scroll, const SceneObject& object);
    void LeaveCell(const ScrollList& list, const CellView& cell) const;
    // The nearest scrolling area around the object; null if there is none.
    Scroll* ScrollAround(const SceneObject* object) const;

    Subscription _navigated;
    std::vector<Subscription> _cellsWillRecycle;
};

} // namespace warren
