#pragma once

#include "engine/Component.h"

namespace warren {

class FormNavigation;
class PulloutMenu;
class PulloutPage;
class ScrollList;

// Base class of all pages of the menu. A page exists until the next one is loaded. A `FormNavigation` on the same
// object allows navigation by keys. Overrides must call the base class first.
class PulloutPageContent : public Component {
public:
    PulloutPage* GetPulloutPage() const;
    PulloutMenu* GetPulloutMenu() const;
    FormNavigation* GetFormNavigation() const { return _formNavigation; }

    // Selects the first control of the page, or its button in the navigation bar if there is none. A text field would
    // receive the keys, so it is only selected if `mayBeField`.
    void SelectDefaultSelectable(bool mayBeField = true);

    // Scrolls to a row of a list that was just filled, and lets keyboard navigation begin there.
    void BeginAtRow(ScrollList& list, int row);

    // Presses the page's back button. If it has none, closes the menu.
    virtual void OnBackPressed();

    void OnCreate() override;

private:
    FormNavigation* _formNavigation = nullptr;
};

} // namespace warren
