#include "workshop/publishing/ValidationScene.h"

#include "app/modals/win/WinnersStage.h"
#include "backend/AppConfig.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "builder/BuilderContext.h"
#include "engine/ListenWhileAlive.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/links/Invitation.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/panels/BubbleDisplay.h"
#include "ui/panels/NotificationPanel.h"
#include "workshop/builder/EditLevelNamePanel.h"
#include "workshop/builder/LevelSaving.h"
#include "workshop/builder/UpdateMessagePanel.h"
#include "workshop/publishing/TagLevelModal.h"
#include "workshop/publishing/ValidationSceneNavBarKeyListener.h"

#include <utility>

namespace warren {

namespace {

constexpr FixedSteps RestartDelay = 30;

// Saves the win without a message, because the author has changed nothing. Continues if the author leaves the scene.
Task<bool> SaveWin(App& app, std::shared_ptr<BuilderContext> visit) {
    const int32_t contentHash = visit->definition->GetHashCode();
    const auto result = co_await app.Client<ZBPRemoteLevelManager>().UpdateLevelContent(*visit->level, nullptr, {},
                                                                                        visit->HashesToReplace());
    if (result.success)
        visit->OnSaved(contentHash);
    co_return result.success.has_value();
}

} // namespace

void ValidationScene::OnCreate() {
    ZBPGameplayScene::OnCreate();
    Session().isEnabled = false; // spectators don't see the author's tries
    Menu().initialPageData = ZBPageData::ZBPProfilePageData();
    const Element& hud = *Hud().GetComponent<Element>();
    _messagePanel = &Child<NotificationPanel>(hud, "message");
    _namePanel = &GetCanvas().Make<EditLevelNamePanel>("builder_name_panel");
    _namePanel->onRenamed.AddForever([this] { NameLevel(); });
    ValidationSceneNavBarKeyListener& buttons =
        Child<Element>(hud, "nav_bar").Owner().AddComponent<ValidationSceneNavBarKeyListener>();
    buttons.renameButton = &Child<Button>(hud, "level_name");
    buttons.buildButton->onClick.AddForever(
        [this] { ZBPSceneTransitioner::TransitionToBuilderScene(AppOf(*this), _visit); });
    Child<Button>(hud, "home").onClick.AddForever([this] { RealmButtonPressed(); });
    buttons.renameButton->onClick.AddForever([this] { _namePanel->Display(); });
    NavBar()->hintButton->onClick.AddForever([this] { ToggleHint(); });
    _saving = &Owner().AddComponent<LevelSaving>();
    _screenChanged = ListenWhileAlive(*this, GetCanvas().onScreenChanged, [this] { ArrangeMessages(); });
    ArrangeMessages();
}

void ValidationScene::LoadLevel(std::shared_ptr<BuilderContext> visit) {
    _visit = std::move(visit);
    _saving->Watch(_visit);
    _namePanel->SetLevel(_visit->level);
    _namePanel->file = _visit->file;
    if (!_visit->unsavedEdits.Find())
        Toast::DisplayError("Errors/DAMAGED_EDITS");
    PlayLevelResponse response;
    response.level = *_visit->level;
    ZBPGameplayScene::LoadLevel(response);
}

// Offers to publish a level that was won on an earlier visit.
void ValidationScene::OnVisible() {
    Play().Reveal();
    Child<BubbleDisplay>(*Hud().GetComponent<Element>(), "build/about").DisplayBriefly();
    if (_visit->isPublishingDue && _visit->IsWon())
        OfferToPublish();
}

void ValidationScene::LateUpdate() {
    if (_visit)
        _visit->unsavedEdits.Update(GetScene().clock.unscaledDelta);
}

// On wide screens, messages are between the coins and the buttons; on upright ones, below both.
void ValidationScene::ArrangeMessages() {
    constexpr float Top = 12;
    constexpr float RoomOfButtons = 72;
    constexpr float RoomOfCoins = 52;
    const Screen& screen = GetCanvas().GetScreen();
    const bool isWide = screen.width > screen.height;
    const float top = isWide ? Top : Top + RoomOfCoins;
    // The main panel needs no room for the buttons, because it avoids them by itself.
    NotificationPanel::FindMainPanel(GetScene())->usualPlace.margin.top = top;
    _messagePanel->GetComponent<Element>()->EditPlace().margin.top = isWide ? top : top + RoomOfButtons;
}

void ValidationScene::UpdateMessagePanel() {
    if (Toast::IsSuccessDisplayed()) // shows no message, because the toast says the same in the same place
        return;
    warren::UpdateMessagePanel(*_visit->level, GoldInLevel(), *_messagePanel);
}

// The realm of levels made by players.
std::string ValidationScene::LobbyRealmId() const {
    return CommunityRealmId;
}

int ValidationScene::GoldInLevel() const {
    const int32_t* gold = _visit->level->objectCountByName.Find("gold");
    return gold ? *gold : 0;
}

void ValidationScene::OnEnvironmentSetUpComplete() {
    ZBPGameplayScene::OnEnvironmentSetUpComplete();
    UpdateMessagePanel();
    const Level& level = *_visit->level;
    NavBar()->hintButton->Owner().SetActive(level.IsValidated() && level.validation->replay);
}

// Hides the message, so that the whole level is visible.
void ValidationScene::OnRoundStart() {
    ZBPGameplayScene::OnRoundStart();
    _messagePanel->Dismiss();
}

// Replays the author's last win, or stops the replay.
void ValidationScene::ToggleHint() {
    if (Manager().hintModule.IsActive())
        return BeginAgain();
    const Replay* won = _visit->level->validation->replay->GetReplay();
    if (won && !Manager().gameState->HasEnded())
        BeginHint(*won);
}

void ValidationScene::OnRoundWon() {
    ZBPGameplayScene::OnRoundWon();
    if (Manager().gameState->roundResult.endResult == EndResult::UseHint)
        return DelayedReset(RestartDelay);
    Level& level = *_visit->level;
    if (!Manager().gameState->HasFoundAllGoldThisRound())
        return DelayedReset(RestartDelay);
    if (!level.IsValidated())
        Toast::DisplaySuccess("LEVEL_VALIDATED");
    level.validation = Validation();
    _visit->hasUnsavedWin = true;
    if (!_visit->file.empty()) { // local levels can't be published
        _saving->Save();
        return DelayedReset(RestartDelay);
    }
    _visit->isPublishingDue = true;
    _visit->unsavedEdits.OnChange();
    if (!level.isKingdom && !_visit->HasChanges())
        (void)SaveWin(AppOf(*this), _visit);
    OfferToPublish();
    if (level.isKingdom)
        DelayedReset(RestartDelay);
}

// Asks for a tag before publishing. Kingdom levels need none, so they are published right away.
void ValidationScene::OfferToPublish() {
    if (_visit->level->isKingdom)
        StartRoutine(PublishLevel());
    else
        DisplayTagLevelModal();
}

LevelValidation ValidationScene::Validation() const {
    const ZBPGameState& state = *Manager().gameState;
    LevelValidation validation;
    validation.groundIds.assign(state.playerGroundIdsTouched.begin(), state.playerGroundIdsTouched.end());
    validation.definitionHash = _visit->level->definitionHash;
    validation.replay = UserLevelReplay(Manager().replayModule.replay, state.roundResult.endResult,
                                        static_cast<int32_t>(state.goldIndexesFoundThisRound.size()));
    return validation;
}

void ValidationScene::DisplayTagLevelModal() {
    _messagePanel->Dismiss();
    auto& modal = Modals().Create<TagLevelModal>("TagLevelModal");
    modal.onCloseButtonPressed.AddForever([this] { Stay(); }); // publishing is offered again on the next visit
    modal.onPublishPressed.AddForever([this](const Tag& tag) {
        _visit->level->tags = {tag.keyword};
        StartRoutine(PublishLevel());
    });
    Modals().DisplayModal(modal);
}

void ValidationScene::Stay() {
    UpdateMessagePanel();
    if (Manager().gameState->HasEnded()) // false if publishing was offered before the first round
        DelayedReset(RestartDelay);
}

// If publishing fails, the player can try again without another win.
Routine ValidationScene::PublishLevel() {
    ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    const auto result = co_await SendLevel(AppOf(*this), _visit, &ZBPRemoteLevelManager::PublishLevel);
    busy.End();
    if (!result.success) {
        if (result.failure)
            ShowSaveError(AppOf(*this), _visit, *result.failure);
        co_return;
    }
    *_visit->level = result.success->responseObject.level;
    _visit->SetStoredHashes({_visit->level->definitionHash});
    _visit->isPublishingDue = false;
    _visit->OnSaved(_visit->definition->GetHashCode());
    UpdateMessagePanel();
    if (!_visit->level->isKingdom)
        DisplayLevelPublishedModal();
}

void ValidationScene::DisplayLevelPublishedModal() {
    _messagePanel->Dismiss(); // hides the message, because the modal says the same
    auto& modal = Modals().Create("LevelPublishedModal");
    WinnersStage::ShowRabbit(modal);
    if (Invitation::IsAlone())
        modal.DescriptionText().SetTerm("Modal/LEVEL_PUBLISHED_ALONE");
    const std::string& community = AppConfig::Instance().url.discordServer;
    Button& share = community.empty() ? modal.ActionButton() : Child<Button>(modal, "share");
    if (Invitation::IsPossibleTo(*_visit->level)) {
        share.Owner().SetActive(true);
        share.onClick.AddForever(
            [token = _visit->level->sharingToken, &share] { Invitation::CopyLevelLink(token, share); });
    } else if (community.empty()) {
        Child<Label>(modal.ActionButton(), "text").SetTerm("OK");
        modal.onActionButtonPressed.AddForever([&modal] { modal.Close(); });
    }
    if (!community.empty()) {
        Child<Label>(modal.ActionButton(), "text").SetTerm("Modal/COMMUNITY");
        modal.onActionButtonPressed.AddForever([&modal, community] { MediaOf(modal).openAddress(community); });
    }
    modal.onCloseButtonPressed.AddForever([this] { Stay(); });
    Modals().DisplayModal(modal);
}

std::string ValidationScene::NameByAuthor() const {
    return _visit->level->name; // read from the visit, because the author may have renamed the level here
}

void ValidationScene::OnLevelUpdated() {
    NameLevel();
    UpdateMessagePanel();
}

} // namespace warren
