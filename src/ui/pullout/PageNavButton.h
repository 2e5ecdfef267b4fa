#pragma once

#include "engine/Component.h"

#include <string>
#include <vector>

namespace warren {

class Button;
struct PulloutPageData;

// A button of the menu's nav bar. It leads to its page and is marked while that, or one that belongs to it, is shown.
class PageNavButton final : public Component {
public:
    bool isActive = false; // its page is shown
    bool isEnabled = true;

    static const Record<PageNavButton>& Settings();

    // Null while that page doesn't exist; the button can't be used then.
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
