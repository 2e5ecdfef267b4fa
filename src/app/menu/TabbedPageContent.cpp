/*
 * Creates the content of a page's tabs when they are opened. A subclass gives the names through
 * SetTabs, and Tabs calls back into LoadSubPageData with an index, which is turned into a name and
 * then into content. The result is remembered as the current tab, which selection by name returns.
 */
#include "app/menu/TabbedPageContent.h"

#include "engine/ComponentCast.h"
#include "shell/menu/PageClasses.h"
#include "ui/Child.h"
#include "ui/Element.h"
#include "ui/Label.h"
#include "ui/SparedWhenLow.h"
#include "ui/Tabs.h"
#include "ui/Toggle.h"
#include "ui/keys/IKeyListener.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"
#include "ui/pullout/PulloutPage.h"

#include <algorithm>
#include <utility>

namespace warren {

void TabbedPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    _tabs = GetComponent<Tabs>();
    _tabs->make = [this](int index, SceneObject& place) -> SceneObject& { return LoadSubPageData(index, place); };
}

void TabbedPageContent::SetTabs(const PageClasses& classes, std::vector<std::string_view> subPages) {
    _classes = &classes;
    _subPages = std::move(subPages);
}

SceneObject& TabbedPageContent::LoadSubPageData(int index, SceneObject& place) {
    // An index without a name throws here, so SetTabs must list as many names as the template has
    // tabs.
    const std::string_view name = _subPages.at(static_cast<size_t>(index));
    auto& content = *ComponentCast<SubPageContent>(_classes->Make(name, std::string(name), place));
    const KeyListenerManager* keys = KeyListenerManager::Find(GetScene());
    // Content made while the menu is open has missed the change of key layer, so it is told the
    // active one here.
    KeyListenerExtensions::SetKeyListenerLayerRecursive(content, KeyListenerLayer::PulloutMenu,
                                                        keys ? keys->CurrentActiveLayer() : 0);
    // The title takes the term of the tab's own label, so the two can't differ.
    if (PulloutPage* page = GetPulloutPage(); page && !staticTitleText)
        page->TitleText().SetTerm(Child<Label>(*_tabs->ToggleAt(index), "text").Source());
    _current = &content;
    return content.Owner();
}

bool TabbedPageContent::IsLow() const {
    return SparedWhenLow::IsLow(*GetComponent<Element>()->GetCanvas());
}

void TabbedPageContent::HideTitleIfLow() const {
    const PulloutPage* page = GetPulloutPage();
    if (page && IsLow())
        page->SetBarDisplayed(false);
}

// With the tabs market_page and my_items_page, my_items_page gives 1 and followers_page gives -1.
int TabbedPageContent::IndexOf(std::string_view subPage) const {
    const auto found = std::ranges::find(_subPages, subPage);
    return found == _subPages.end() ? -1 : static_cast<int>(found - _subPages.begin());
}

SubPageContent* TabbedPageContent::SelectSubPageData(std::string_view subPage) {
    if (const int index = IndexOf(subPage); index >= 0)
        _tabs->Open(index);
    return CurrentSubPageContent();
}

// An unknown name passes -1 on, so this relies on ToggleAt answering that with null.
Toggle* TabbedPageContent::HeaderButtonForSubPageData(std::string_view subPage) const {
    return _tabs->ToggleAt(IndexOf(subPage));
}

} // namespace warren
