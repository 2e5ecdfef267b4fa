#include "workshop/publishing/ValidationScene.h"

#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "builder/BuilderContext.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/links/Invitation.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Child.h"
#include "ui/panels/NotificationPanel.h"
#include "workshop/builder/EditLevelNamePanel.h"
#include "workshop/builder/NextStep.h"
#include "workshop/publishing/TagLevelModal.h"
#include "workshop/publishing/ValidationNavBar.h"

#include <utility>

namespace warren {

namespace {

constexpr FixedSteps RestartDelay = 30;

} // namespace

void ValidationScene::OnCreate() {
    createSessionEnabled = false; // nobody watches an author practise
    ZBPGameplayScene::OnCreate();
    Menu().initialPageData = ZBPageData::ZBPProfilePageData();
    const Element& hud = *Hud().GetComponent<Element>();
    _messagePanel = &Child<NotificationPanel>(hud, "message");
    _namePanel = &GetCanvas().Make<EditLevelNamePanel>("builder_name_panel");
    ValidationNavBar& buttons = Child<Element>(hud, "nav_bar").Owner().AddComponent<ValidationNavBar>();
    buttons.buildButton->onClick.AddForever([this] { ZBPSceneTransitioner::TransitionToBuilderScene(_visit); });
    buttons.renameButton->onClick.AddForever([this] { _namePanel->Display(); });
}

void ValidationScene::LoadLevel(std::shared_ptr<BuilderContext> visit) {
    _visit = std::move(visit);
    if (!_visit->savedHash)
        _visit->savedHash = _visit->level->definitionHash;
    _namePanel->SetLevel(_visit->level);
    PlayLevelResponse response;
    response.level = *_visit->level;
    if (!ZBPGameplayScene::LoadLevel(response))
        return ZBPSceneTransitioner::TransitionToBuilderScene(_visit);
    UpdateMessagePanel();
}

void ValidationScene::UpdateMessagePanel() {
    const int32_t* gold = _visit->level->objectCountByName.Find("gold");
    ShowNextStep(*_messagePanel, *_visit->level, gold ? *gold : 0);
}

void ValidationScene::OnRoundWon() {
    ZBPGameplayScene::OnRoundWon();
    if (!Manager().gameState->HasFoundAllGoldThisRound())
        return DelayedReset(RestartDelay);
    Level& level = *_visit->level;
    if (!level.IsValidated())
        Toast::DisplaySuccess("LEVEL_VALIDATED");
    level.validation = Validation();
    if (!level.isKingdom)
        return DisplayTagLevelModal();
    StartRoutine(PublishLevel());
    DelayedReset(RestartDelay);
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
    modal.onCloseButtonPressed.AddForever([this] { Stay(); });
    modal.onPublishPressed.AddForever([this](const Tag& tag) {
        _visit->level->tags = {tag.keyword};
        StartRoutine(PublishLevel());
    });
    Modals().DisplayModal(modal);
}

void ValidationScene::Stay() {
    UpdateMessagePanel();
    DelayedReset(RestartDelay);
}

// What was won stays with the level: the next win tries to publish it again.
Routine ValidationScene::PublishLevel() {
    ActivityView::Guard busy = App::Instance()->DisplayActivityView();
    const auto result = co_await App::Instance()->Client<ZBPRemoteLevelManager>().PublishLevel(*_visit->level, this);
    busy.End();
    if (!result.success) {
        if (result.failure)
            Toast::DisplayFailure(*result.failure);
        Modals().DismissModal();
        Stay();
        co_return;
    }
    *_visit->level = result.success->responseObject.level;
    _visit->savedHash = _visit->level->definitionHash;
    UpdateMessagePanel();
    if (!_visit->level->isKingdom)
        DisplayLevelPublishedModal();
}

void ValidationScene::DisplayLevelPublishedModal() {
    auto& modal = Modals().Create("LevelPublishedModal");
    modal.ActionButton().Owner().SetActive(!_visit->level->sharingToken.empty());
    modal.onActionButtonPressed.AddForever([this] { Invitation::CopyLevelLink(_visit->level->sharingToken); });
    modal.onCloseButtonPressed.AddForever([this] { Stay(); });
    Modals().DisplayModal(modal);
}

} // namespace warren
