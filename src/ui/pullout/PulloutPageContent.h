#pragma once

#include "engine/Component.h"

namespace warren {

class FormNavigation;
class PulloutMenu;
class PulloutPage;
class ScrollList;

// What every page of the menu derives from. It lives until the next page is loaded. A `FormNavigation` on the same
// object lets keys work it. Whoever overrides a hook calls the base first.
class PulloutPageContent : public Component {
public:
    PulloutPage* GetPulloutPage() const;
    PulloutMenu* GetPulloutMenu() const;
    FormNavigation* GetFormNavigation() const { return _formNavigation; }

    // The first of the page, or its button in the nav bar when nothing else can be selected. A field takes the keys.
    void SelectDefaultSelectable(bool mayBeField = true);

    // With that row of a list that was just filled: the player sees it, and keys begin there.
    void BeginAtRow(ScrollList& list, int row);

    // Where the page's back button leads; without one, out of the menu.
    virtual void OnBackPressed();

    void OnCreate() override;

private:
    FormNavigation* _formNavigation = nullptr;
};

} // namespace warren
