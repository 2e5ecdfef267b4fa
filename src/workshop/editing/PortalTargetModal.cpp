/*
 * Fills a list with possible portal targets and raises onSelect with the id of the clicked one.
 * Filters are known here and shown at once, while realms and packs are fetched first by a routine.
 * Both ways end in Show(), which keeps the targets in _targets because the list reads them through
 * a callback when it fills its rows.
 */
#include "workshop/editing/PortalTargetModal.h"

#include "app/lobbies/LinkedCommunityFilterComponent.h"
#include "app/lobbies/LinkedLevelPackComponent.h"
#include "app/lobbies/LinkedRealmComponent.h"
#include "backend/kingdom/RemoteKingdomManager.h"
#include "core/BehaviourExtensions.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/ScrollList.h"
#include "ui/keys/FormNavigation.h"
#include "ui/panels/ModalDisplayer.h"

#include <utility>

namespace warren {

namespace {

// Each word is both the text of a row and the source of its id. The rows keep this order.
constexpr std::string_view Filters[] = {"best", "newest", "hardest", "random", "puzzle", "action", "recommended"};

class TargetRow final : public CellView {
public:
    Button* button = nullptr;
    Label* name = nullptr;
    Element* mark = nullptr;

    void OnCreate() override {
        button = GetComponent<Button>();
        name = &Child<Label>(*this, "name");
        mark = &Child<Element>(*this, "on");
    }
};

} // namespace

void PortalTargetModal::OnCreate() {
    Modal::OnCreate();
    _list = &Child<ScrollList>(*this, "list");
}

void PortalTargetModal::OnStart() {
    Modal::OnStart();
    // `kind` is read here, so it must be set before the modal starts.
    if (kind != OptionEditor::CommunityFilters) {
        StartRoutine(FetchTargets());
        return;
    }
    std::vector<Target> targets;
    for (const std::string_view filter : Filters)
        targets.push_back({std::string(filter), LinkedCommunityFilterComponent::GetTileObjectIdForFilter(filter)});
    Show(std::move(targets));
}

// Fetches the realms and packs to choose from, including those that aren't published yet.
Routine PortalTargetModal::FetchTargets() {
    App& app = AppOf(*this);
    ActivityView::Guard busy = app.DisplayActivityView();
    const auto result = co_await app.Client<RemoteKingdomManager>().Get(KingdomId);
    // Ends the activity display as soon as the answer is there, before the modal closes or shows
    // anything.
    busy.End();
    // Closes the modal on failure, since there is nothing to choose from. A toast appears only if
    // the result has details of the failure.
    if (!result.success) {
        Close();
        if (result.failure)
            Toast::DisplayFailure(*result.failure);
        co_return;
    }
    std::vector<Target> targets;
    for (const Realm& realm : result.success->responseObject.realms) {
        // Realms are all listed. For packs, only the realm whose level is the edited lobby
        // contributes, so the list can end up empty.
        if (kind == OptionEditor::Realms)
            targets.push_back({realm.name, LinkedRealmComponent::GetTileObjectIdForRealmId(realm.id)});
        else if (realm.level == lobbyId) {
            for (const LevelPack& pack : realm.levelPacks)
                targets.push_back({pack.name, LinkedLevelPackComponent::GetTileObjectIdForLevelPackId(pack.id)});
        }
    }
    Show(std::move(targets));
}

void PortalTargetModal::Show(std::vector<Target> targets) {
    _targets = std::move(targets);
    if (_targets.empty()) {
        _list->Owner().SetActive(false);
        HeaderText().Owner().SetActive(true);
        HeaderText().SetText("This lobby belongs to no realm with packs.");
    }
    _list->Show<TargetRow>("portal_target", _targets.size(), [this](TargetRow& row, int index) {
        const Target& target = _targets[static_cast<size_t>(index)];
        row.name->SetText(target.name);
        row.mark->Owner().SetActive(target.objectId == currentId);
        // Filling a row again would otherwise add a second handler, and one click would also raise
        // the id of the row's former target.
        row.button->onClick.Clear();
        // The handler holds its own copy of the id, so it doesn't depend on `target`, a reference
        // that ends with this callback.
        row.button->onClick.AddForever([this, id = target.objectId] { onSelect.Raise(id); });
    });
    BehaviourExtensions::OnUpdate(*this, [this] { // waits until the list has its rows
        const CellView* first = _list->CellAt(0);
        // An empty list has no first row, and the form then gets no default selection.
        Form().defaultSelection = first ? first->GetComponent<Button>() : nullptr;
        Form().BeginSelection();
    });
}

} // namespace warren
