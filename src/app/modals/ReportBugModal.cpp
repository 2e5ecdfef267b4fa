/*
 * Collects a description from the player and sends it to the backend together with the current
 * scene and level. Each change of the text goes into a draft that outlives the modal, so closing
 * the form or a failed request loses nothing. ActionButtonPressed checks the text, sends the
 * report, and either shows an error in the open form or clears the draft and displays a modal with
 * thanks.
 */
#include "app/modals/ReportBugModal.h"

#include "backend/records/BugReport.h"
#include "backend/records/User.h"
#include "backend/social/RemoteBugReportManager.h"
#include "engine/PerGame.h"
#include "shell/App.h"
#include "shell/BuilderNavigator.h"
#include "shell/Program.h"
#include "shell/levels/GameplayScene.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/session/MachineLog.h"
#include "ui/Child.h"
#include "ui/LocalizedStatusText.h"
#include "ui/TextField.h"

namespace warren {

namespace {

// Text that wasn't sent. It is restored when the player opens the modal again.
struct Draft {
    // The user who wrote the text. On a shared device, another account must not see it.
    std::string userId;
    std::string text;
};
PerGame<Draft> draft;

} // namespace

void ReportBugModal::Display(ModalDisplayer& displayer) {
    displayer.DisplayModal(displayer.Create<ReportBugModal>("ReportBugModal"));
}

void ReportBugModal::OnCreate() {
    Modal::OnCreate();
    _descriptionField = &Child<TextField>(*this, "description_field");
    _errorText = &Child<LocalizedStatusText>(*this, "error");
    _errorText->Hide();
    // Restores the text before the listener below is added, so filling the field doesn't write the
    // draft again.
    if (draft->userId == User::Current().id)
        _descriptionField->SetText(draft->text);
    // Captures nothing, because the draft is reached without the modal. The whole draft is
    // replaced, so a new user's first change overwrites the text of the previous one.
    _descriptionField->onValueChanged.AddForever(
        [](const std::string& text) { *draft = {std::string(User::Current().id), text}; });
    onActionButtonPressed.AddForever([this] { StartRoutine(ActionButtonPressed()); });
}

void ReportBugModal::OnStart() {
    Modal::OnStart();
    _descriptionField->Focus();
}

Routine ReportBugModal::ActionButtonPressed() {
    _errorText->Hide();
    // Returns before the request is built, so an empty form costs no call to the backend.
    if (_descriptionField->Text().empty()) {
        _errorText->DisplayErrorMessageKey("Errors/MISSING_DESCRIPTION");
        co_return;
    }
    App& app = AppOf(*this);
    ActivityView::Guard busy = app.DisplayActivityView();
    const auto result = co_await app.Client<RemoteBugReportManager>().Create(GenerateBugReport());
    // Ends the activity view as soon as the answer is there, and not at the end of the routine, so
    // that it doesn't cover the error or the thanks.
    busy.End();
    if (!result.success) {
        // A failure may come without an error or with an empty message. Each link is tested before
        // the next is read, and a general text is shown if one is missing.
        const bool hasWords = result.failure && result.failure->error && !result.failure->error->message.empty();
        if (hasWords)
            _errorText->DisplayErrorMessage(result.failure->error->message);
        else
            _errorText->DisplayErrorMessageKey("Errors/UNKNOWN");
        co_return;
    }
    *draft = {};
    Modal& thanks = Displayer()->Create("ReportBugSuccessModal");
    thanks.onActionButtonPressed.AddForever([&thanks] { thanks.Displayer()->Dismiss(thanks); });
    Displayer()->DisplayModal(thanks);
}

// Logs the machine's data again, because the report contains only the end of the log, which may lack the start of the
// program.
BugReport ReportBugModal::GenerateBugReport() const {
    LogMachine(AppOf(*this).GetProgram().GetWindow().GetScreen());
    BugReport report;
    report.description = _descriptionField->Text();
    report.sceneName = AppOf(*this).Transitioner().SceneName();
    const GameplayScene* play = GetScene().Find<GameplayScene>();
    const BuilderNavigator* builder = AppOf(*this).Builder();
    const Level* built = builder ? builder->VisitedLevel() : nullptr;
    // A running level takes precedence over the one in the builder. If there is neither, the
    // report keeps its default level fields.
    if (const Level* level = play ? play->GetLevel().get() : built) {
        report.levelId = level->id;
        report.levelName = level->name;
    }
    return report;
}

} // namespace warren
