#pragma once

#include "ui/panels/NotificationPanel.h"
#include "ui/panels/PulloutActionSheet.h"
#include "ui/pullout/PulloutPageContent.h"

#include <functional>
#include <string_view>

namespace warren {

class Button;
class Label;
class PulloutMenu;
struct PulloutPageData;

// The part of the menu below its nav bar: a title, perhaps a header over it, and one page's content.
class PulloutPage final : public Component {
public:
    PulloutPageContent* PageContent() const { return _pageContent.Get(); }
    PulloutMenu& GetPulloutMenu() const { return *_pulloutMenu; }
    Label& TitleText() const { return *_titleText; }
    Button& BackButton() const { return *_backButton; }
    PulloutActionSheet& ActionSheet() const { return *_actionSheet; }
    NotificationPanel& Toast() const { return *_notificationPanel; }

    // The content of before goes.
    PulloutPageContent& LoadPageContent(const PulloutPageData& page);

    // The title and the button. Every new page has them, unless it says otherwise when it is made.
    void SetBarDisplayed(bool isDisplayed) const;

    // Every new page hides the button again, so a page that wants one shows it when it starts.
    void DisplayBackButton(std::function<void()> onBackButtonPressed);
    // What the button does; empty while there is none.
    const std::function<void()>& OnBackButtonPressed() const { return _onBackButtonPressed; }
    void DisplayBackButton(const PulloutPageData& backPage, std::function<void()> onBackButtonPressed = {},
                           std::function<void(PulloutPageContent&)> onPageContentCreated = {});

    void OnCreate() override;
    void OnDisable() override;

private:
    void Deselect(std::string_view operation) const;

    Label* _titleText = nullptr;
    Button* _backButton = nullptr;
    Element* _pageHeaderArea = nullptr;
    Element* _pageContentArea = nullptr;
    NotificationPanel* _notificationPanel = nullptr;
    PulloutActionSheet* _actionSheet = nullptr;
    PulloutMenu* _pulloutMenu = nullptr;
    Ref<PulloutPageContent> _pageContent;
    std::function<void()> _onBackButtonPressed;
};

} // namespace warren
