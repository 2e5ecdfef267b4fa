#pragma once

#include "ui/keys/FormNavigation.h"

namespace warren {

class CellView;
class Scroll;

// A form whose controls may be scrolled out of sight: it brings the selected one into view, scrolls with the right
// stick, and never leaves the selection on a row of a list that is about to show something else.
class ScrollerFormNavigation final : public FormNavigation {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    void UpdateActions(FormNavigationActionSet& actions) override;
    void Reveal(const Control& control) const;
    void LeaveCell(const CellView& cell);

    Ref<Scroll> _scroll;
    Subscription _navigated;
    Subscription _cellWillRecycle;
};

} // namespace warren
