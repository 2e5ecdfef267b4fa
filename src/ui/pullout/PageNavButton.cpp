/*
 * Ties a button of the navigation bar to the page named in its settings, and answers which pages
 * it stands for. The page is looked up once, in OnCreate(), so the name must be set before that.
 */
#include "ui/pullout/PageNavButton.h"

#include "engine/Record.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/StateGraphics.h"
#include "ui/pullout/PulloutPageData.h"

#include <algorithm>

namespace warren {

const Record<PageNavButton>& PageNavButton::Settings() {
    static const Record<PageNavButton> Fields = {Component::Settings(),
                                                 {"page", &PageNavButton::_page},
                                                 {"highlightablePages", &PageNavButton::_highlightablePages},
                                                 {"isEnabled", &PageNavButton::isEnabled}};
    return Fields;
}

void PageNavButton::OnCreate() {
    _mark = &Child<Element>(*this, "mark").Owner();
    _pageData = PulloutPageData::Find(_page);
    // A button without a page name stays enabled. Only a name that is set but not found disables
    // it.
    if (_pageData || _page.empty())
        return;
    isEnabled = false;
    GetButton().SetInteractable(false);
}

Button& PageNavButton::GetButton() const {
    return *GetComponent<Button>();
}

bool PageNavButton::Leads(const PulloutPageData& page) const {
    return page.name == _page || std::ranges::find(_highlightablePages, page.name) != _highlightablePages.end();
}

void PageNavButton::UpdateIconColor(const std::string& color) const {
    SelectableGraphicColorExtensions::SetNormalColor(Owner(), MediaOf(*this).palette.Get(color));
    // The mark follows `isActive` only here, so a change of the flag shows after the next call.
    _mark->SetActive(isActive);
}

} // namespace warren
