#include "app/menu/TabbedPageContent.h"

#include "engine/ComponentCast.h"
#include "shell/menu/PageClasses.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Tabs.h"
#include "ui/Toggle.h"
#include "ui/keys/IKeyListener.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"
#include "ui/pullout/PulloutPage.h"

#include <algorithm>

namespace warren {

void TabbedPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    _tabs = GetComponent<Tabs>();
    _tabs->make = [this](int index, SceneObject& place) -> SceneObject& { return MakeSubPage(index, place); };
}

void TabbedPageContent::AddTab(std::string_view subPage, const PageClasses& classes) {
    _subPages.push_back({std::string(subPage), [&classes](Canvas&, const std::string& name, SceneObject& place) {
                             return ComponentCast<SubPageContent>(classes.Make(name, name, place));
                         }});
}

SceneObject& TabbedPageContent::MakeSubPage(int index, SceneObject& place) {
    const SubPage& subPage = _subPages.at(static_cast<size_t>(index));
    SubPageContent& content = *subPage.make(*GetComponent<Element>()->GetCanvas(), subPage.name, place);
    const KeyListenerManager* keys = KeyListenerManager::Find(GetScene());
    KeyListenerExtensions::SetKeyListenerLayerRecursive(content, KeyListenerLayer::PulloutMenu,
                                                        keys ? keys->CurrentActiveLayer() : 0);
    if (PulloutPage* page = GetPulloutPage(); page && !staticTitleText)
        page->TitleText().SetTerm(Child<Label>(*_tabs->ToggleAt(index), "text").Source());
    _current = &content;
    return content.Owner();
}

int TabbedPageContent::IndexOf(std::string_view subPage) const {
    const auto found = std::ranges::find(_subPages, subPage, &SubPage::name);
    return found == _subPages.end() ? -1 : static_cast<int>(found - _subPages.begin());
}

SubPageContent* TabbedPageContent::SelectSubPageData(std::string_view subPage) {
    if (const int index = IndexOf(subPage); index >= 0)
        _tabs->Open(index);
    return CurrentSubPageContent();
}

SubPageContent* TabbedPageContent::ReloadCurrentSubPage() {
    _tabs->Reload();
    return CurrentSubPageContent();
}

Toggle* TabbedPageContent::HeaderButton(std::string_view subPage) const {
    return _tabs->ToggleAt(IndexOf(subPage));
}

} // namespace warren
