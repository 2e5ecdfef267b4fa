#include "app/modals/quests/QuestsModal.h"

#include "app/items/InventoryHeader.h"
#include "app/modals/encounter/EncounterQuestRewardModule.h"
#include "app/modals/quests/IQuestsModule.h"
#include "app/modals/quests/NextQuestAtCell.h"
#include "app/modals/quests/QuestCell.h"
#include "backend/items/RemoteUserQuestManager.h"
#include "backend/records/User.h"
#include "backend/social/LocalNotificationsManager.h"
#include "core/BehaviourExtensions.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/links/Invitation.h"
#include "shell/menu/PulloutMenuScene.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/FormNavigation.h"
#include "ui/panels/ActivityView.h"

#include <algorithm>
#include <utility>

namespace warren {

void QuestsModal::OnCreate() {
    Modal::OnCreate();
    _list = &Child<ScrollList>(*this, "list");
    _module = GetScene().Find<IQuestsModule>();
    _purse = &Child<Element>(*this, "purse").Owner().AddComponent<InventoryHeader>();
    if (User::IsGuestUser())
        SetAction("CREATE_ACCOUNT", [this] { OnSignUpPressed(); });
    else if (Invitation::IsPossible())
        SetAction("Modal/INVITE_TO_PLAY", [this] { Invitation::CopyLink(ActionButton()); });
    else
        SetAction("DONE", [this] { Close(); });
}

void QuestsModal::SetAction(const char* term, std::function<void()> action) {
    Child<Label>(ActionButton(), "text").SetTerm(term);
    onActionButtonPressed.AddForever(std::move(action));
}

void QuestsModal::OnSignUpPressed() const {
    Displayer()->DismissModal([scene = Ref(GetScene().Find<PulloutMenuScene>())] {
        if (scene)
            scene->DisplayPulloutMenu(ZBPageData::CreateAccountPageData());
    });
}

// Turns off the badge for completed quests, because the player sees them now.
void QuestsModal::OnStart() {
    Modal::OnStart();
    StartRoutine(EndProgress());
    LocalNotificationsManager::SetNotificationTypeEnabled(LocalNotificationType::QuestComplete, false);
    if (_quests.HasRewards()) // clears the selection until the first reward's button appears
        LoggingSelector::SelectAnywhere(*GetComponent<Element>()->GetCanvas(), nullptr, "QuestsModal.OnStart");
}

// After the first second, progress bars no longer fill with an animation, for example when the player scrolls to other
// quests.
Routine QuestsModal::EndProgress() {
    constexpr RealSeconds UntilBarsAreFull = 1;
    co_await UntilBarsAreFull;
    _animatesProgress = false;
}

// Makes the first claim button the default selection for keys and controllers.
void QuestsModal::Preselect(Button& claim) {
    if (Form().defaultSelection != &ActionButton())
        return;
    Form().defaultSelection = &claim;
    BehaviourExtensions::OnUpdate(*this, [this] { Form().BeginSelection(); }); // waits until the list has its rows
}

void QuestsModal::Configure(const GetUserQuestsResponse& quests) {
    _quests = quests;
    if (const auto* held = GetScene().Find<EncounterQuestRewardModule>(); held && held->userQuest)
        _quests.userQuests.push_back(*held->userQuest);
    Form().defaultSelection = &ActionButton();
    AddCellItems();
    _list->SetDelegate(this);
    _list->ReloadData();
    if (_animatesProgress) // the modal gets its height when it opens, and keeps it afterwards
        FitToRows();
    LocalNotificationsManager::SetNotificationTypeEnabled(LocalNotificationType::QuestComplete, _quests.HasRewards());
}

// Makes the list as high as its rows if they fit on the screen. Otherwise cuts off the last visible quest, to show that
// the list can be scrolled.
void QuestsModal::FitToRows() {
    constexpr float Usual = 280;
    constexpr float AroundList = 224; // height of the modal without the list, plus the space around the modal
    constexpr float Air = 90;
    constexpr float Beginning = 26;
    auto& list = *_list->GetComponent<Element>();
    const float room = list.GetCanvas()->Root().Size().y - AroundList;
    float height = _list->WishHeight(list, 0);
    if (height > room) {
        height = Beginning;
        for (int row = 0; row < GetNumberOfCells(*_list); ++row) {
            if (height >= std::max(Usual, room - Air) && _rows[static_cast<size_t>(row)].kind == Kind::Quest)
                break;
            height += GetCellViewSize(*_list, row) + _list->gap;
        }
    }
    list.EditPlace().height = std::min(height, room);
}

void QuestsModal::AddCellItems() {
    _rows.clear();
    if (_quests.levelUpInfo)
        _rows.push_back({Kind::LevelUp});
    AddQuests(false, false);
    if (_rows.empty())
        _rows.push_back({Kind::Empty});
    AddNextQuest(Kind::NextQuest, _quests.nextQuestAt);

    _rows.push_back({User::Current().IsRoyal() ? Kind::RoyalHeader : Kind::SamplesHeader});
    const size_t withoutRoyal = _rows.size();
    AddQuests(true, false);
    if (User::Current().IsRoyal())
        AddNextQuest(Kind::NextRoyalQuest, _quests.nextRoyalQuestAt);
    AddQuests(true, true);
    if (_rows.size() == withoutRoyal)
        _rows.pop_back();
}

// Skips quests whose reward has been claimed.
void QuestsModal::AddQuests(bool areRoyal, bool areSamples) {
    for (size_t i = 0; i < _quests.userQuests.size(); ++i) {
        const UserQuest& quest = _quests.userQuests[i];
        if (quest.isRoyal == areRoyal && (!areRoyal || quest.isSample == areSamples) &&
            quest.state != UserQuest::State::Claimed)
            _rows.push_back({Kind::Quest, i});
    }
}

void QuestsModal::AddNextQuest(Kind kind, const std::string& time) {
    const auto next = DateTimeExtensions::FromISO8601String(time);
    if (next && *next > std::chrono::system_clock::now())
        _rows.push_back({kind});
}

int QuestsModal::GetNumberOfCells(ScrollList&) {
    return static_cast<int>(_rows.size());
}

namespace {

constexpr std::string_view TemplateNames[] = {"quest_cell",      "royal_quests_header", "royal_samples_header",
                                              "next_quest_cell", "next_quest_cell",     "no_quests_cell",
                                              "level_up_cell"};

} // namespace

float QuestsModal::GetCellViewSize(ScrollList& list, int dataIndex) {
    return list.HeightOf(TemplateNames[static_cast<size_t>(_rows[static_cast<size_t>(dataIndex)].kind)]);
}

CellView& QuestsModal::GetCellView(ScrollList& list, int dataIndex) {
    const Row& row = _rows[static_cast<size_t>(dataIndex)];
    const std::string_view name = TemplateNames[static_cast<size_t>(row.kind)];
    if (row.kind == Kind::Quest) {
        auto& cell = list.TakeCell<QuestCell>(name);
        cell.onClaimPressed = [this](const QuestCell& pressed) {
            const Rect place = pressed.GetComponent<Element>()->RectOnCanvas();
            StartRoutine(Claim(pressed.Quest(), {place.XMax() - place.height, place.y + place.height / 2}));
        };
        cell.onClaimShown = [this](Button& claim) { Preselect(claim); };
        cell.Configure(_quests.userQuests[row.quest], _animatesProgress);
        if (_module)
            _module->OnQuestCellConfigured(cell, _quests.userQuests[row.quest]);
        return cell;
    }
    if (row.kind == Kind::NextQuest || row.kind == Kind::NextRoyalQuest) {
        auto& cell = list.TakeCell<NextQuestAtCell>(name);
        cell.Configure(row.kind == Kind::NextQuest ? _quests.nextQuestAt : _quests.nextRoyalQuestAt);
        return cell;
    }
    auto& cell = list.TakeCell<CellView>(name);
    if (row.kind == Kind::LevelUp)
        FillLevelUp(cell);
    return cell;
}

void QuestsModal::FillLevelUp(const CellView& cell) {
    Child<Label>(cell, "LevelUpText").SetParam("LEVEL", std::to_string(_quests.levelUpInfo->levelReached));
    auto& claim = Child<Button>(cell, "claim");
    claim.onClick.Clear();
    claim.onClick.AddForever([this] { onClaimLevelUpRewardPressed.Raise(*_quests.levelUpInfo); });
    Preselect(claim);
}

// Blocks the modal until the response arrives: if the player closed it, an encounter in the response would be lost.
// Handles the response before the next frame, so that the purse doesn't count a reward before it has flown there.
Routine QuestsModal::Claim(UserQuest quest, Vector2 place) {
    if (ClaimHeldReward(quest))
        co_return;
    const ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    const auto result = co_await AppOf(*this).Client<RemoteUserQuestManager>().ClaimReward(
        {quest.id}, _module ? _module->GetUserQuestsRequestQueryString() : std::string(),
        [self = Ref(this), quest, place](const RequestSuccessInfo<ClaimUserQuestRewardResponse>* success,
                                         const RequestFailureInfo*) {
            if (self && success)
                self->OnClaimed(quest, place, success->responseObject);
        });
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
}

bool QuestsModal::ClaimHeldReward(const UserQuest& quest) const {
    const auto* held = GetScene().Find<EncounterQuestRewardModule>();
    if (quest.reward.itemClass != ItemClass::Encounter || !held || !held->userQuest || held->userQuest->id != quest.id)
        return false;
    ClaimUserQuestRewardResponse response;
    static_cast<GetUserQuestsResponse&>(response) = _quests;
    response.userQuests.pop_back(); // removes the quest of the EncounterQuestRewardModule, which Configure() adds again
    response.encounter = held->encounter;
    onRewardClaimed.Raise(quest, response);
    return true;
}

void QuestsModal::OnClaimed(const UserQuest& quest, Vector2 place, const ClaimUserQuestRewardResponse& response) {
    _purse->DisplayChangeCount(quest.reward.itemClass, quest.reward.quantity, place);
    if (const auto& play = MediaOf(*this).playSound)
        play("reward_open");
    _animatesProgress = false;
    auto quests = static_cast<const GetUserQuestsResponse&>(response);
    quests.nextRoyalQuestAt = _quests.nextRoyalQuestAt;
    Configure(quests);
    if (!_quests.HasRewards()) // selects another button, because the claimed one is gone
        BehaviourExtensions::OnUpdate(*this, [this] { Form().BeginSelection(); });
    onRewardClaimed.Raise(quest, response);
}

} // namespace warren
