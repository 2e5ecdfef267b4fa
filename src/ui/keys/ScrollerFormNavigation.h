#pragma once

#include "ui/keys/FormNavigation.h"

#include <vector>

namespace warren {

class CellView;
class Scroll;
class ScrollList;

// A form whose controls may be scrolled out of sight: it brings the selected one into view, scrolls with the right
// stick, and never leaves the selection on a row of a list that is about to show something else. Rows in which there is
// nothing to select are scrolled past before the keys lead on.
class ScrollerFormNavigation final : public FormNavigation {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    void UpdateActions(FormNavigationActionSet& actions) override;
    Control* Neighbour(const Control& from, Nav direction) const override;
    bool ScrollsOn(Nav direction) const;
    void Reveal(const Control& control) const;
    // How far to scroll until the object is well in view.
    static float WayTo(const Scroll& scroll, const SceneObject& object);
    void LeaveCell(const ScrollList& list, const CellView& cell) const;
    // The one that the object stands in; null when nothing around it scrolls.
    Scroll* ScrollAround(const SceneObject* object) const;

    Subscription _navigated;
    std::vector<Subscription> _cellsWillRecycle;
};

} // namespace warren
