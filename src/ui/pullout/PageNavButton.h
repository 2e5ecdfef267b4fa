#pragma once

#include "engine/Component.h"

#include <string>
#include <vector>

namespace warren {

class Button;
struct PulloutPageData;

// A button in the menu's navigation bar. It opens its page, and is highlighted while that page or a related one is
// shown.
class PageNavButton final : public Component {
public:
    bool isActive = false; // whether the button's page is shown
    bool isEnabled = true;

    static const Record<PageNavButton>& Settings();

    // Null if the page doesn't exist. The button is disabled then.
    const PulloutPageData* PageData() const { return _pageData; }
    bool Leads(const PulloutPageData& page) const;
    Button& GetButton() const;

    void UpdateIconColor(const std::string& color) const;

    void OnCreate() override;

private:
    std::string _page;
    std::vector<std::string> _highlightablePages;
    const PulloutPageData* _pageData = nullptr;
    SceneObject* _mark = nullptr;
};

} // namespace warren
