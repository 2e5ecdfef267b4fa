#pragma once

#include "ui/keys/KeyListener.h"

#include <array>
#include <string>
#include <vector>

namespace warren {

class PageNavButton;
struct PulloutPageData;

struct PulloutNavBarActionSet {
    PlayerAction nextPage{"Next Page", {Key::RightBracket, ControllerControl::RightBumper}};
    PlayerAction previousPage{"Previous Page", {Key::LeftBracket, ControllerControl::LeftBumper}};
    PlayerAction selectPage{
        "Select Page", {Key::Digit1, Key::Digit2, Key::Digit3, Key::Digit4, Key::Digit5, Key::Digit6, Key::Digit7}};
    PlayerAction dismiss{"Dismiss Pullout", {Key::Escape}};

    PulloutNavBarActionSet();
    std::array<PlayerAction*, 4> All() { return {&nextPage, &previousPage, &selectPage, &dismiss}; }
};

// The bar at the top of the menu, with the buttons that open its pages. The buttons are numbered from 0, in the order
// of their objects.
class PulloutNavBar final : public KeyListener<PulloutNavBarActionSet> {
public:
    // Raised when the player has chosen a page.
    Event<int, const PulloutPageData&> onPageSelect;
    // Raised instead of `onPageSelect` if SetPageIndexesEnabled() has disabled the button.
    Event<int, const PulloutPageData&> onDisabledPageSelect;
    Event<> onDismissPressed;

    static const Record<PulloutNavBar>& Settings();

    // The index of the first button that leads to the page; -1 if there is none.
    int PageIndex(const PulloutPageData& page) const;
    // The page of the button with this index; null if the button or the page doesn't exist.
    const PulloutPageData* GetPageData(int index) const;
    PageNavButton* GetPageNavButton(int index) const;
    const std::vector<PageNavButton*>& GetPageNavButtons() const { return _buttons; }

    // Highlights the button with this index, and no other. If there is no such button, highlights none.
    void OnPageNavButtonSelected(int index, bool notify);
    void SetPageIndexesEnabled(const std::vector<int>& indexes, bool isEnabled);
    void SetNotificationBadgeEnabled(int index, bool isEnabled) const;

    void OnCreate() override;

private:
    void UpdateActions(PulloutNavBarActionSet& actions) override;
    void SelectNeighbour(int step);
    void ColorButtonIcons() const;
    int SelectPageKeyIndexPressed() const;

    std::string _activeNavIconColor = "darkText";
    std::string _inactiveNavIconColor = "altText";
    std::string _disabledNavIconColor = "gray";
    std::vector<PageNavButton*> _buttons;
    int _lastSelectedPageIndex = 0;
};

} // namespace warren
