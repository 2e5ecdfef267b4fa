/*
 * Asks a player who has won everything whether he stays, plays the known level again or builds
 * one. PlaysOnceMore awaits the task that Ask returns, and the button he presses completes it.
 * Choosing to build opens the builder from here, and the caller then gets false, as for staying.
 */
#include "app/ways/AllLevelsWon.h"

#include "app/modals/win/WinnersStage.h"
#include "backend/records/UserAppSession.h"
#include "shell/App.h"
#include "shell/BuilderWays.h"
#include "shell/Program.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/panels/ModalDisplayer.h"

#include <functional>
#include <string_view>
#include <utility>

namespace warren {

namespace {

enum class Choice { Stay, PlayOnceMore, Build };

// Binary 111, one bit for each of three pieces. A mask of 5, binary 101, lacks the middle one and
// gets the other text.
constexpr int32_t AllGold = 7;

Task<Choice> Ask(App& app, ModalDisplayer& modals, const PlayLevelResponse& known) {
    const TaskSource<Choice> answer;
    Modal& modal = modals.Create("AllLevelsWonModal");
    const auto choose = [&modals, &modal, answer](Choice choice, std::string_view event) -> std::function<void()> {
        // Ask returns before a button is pressed, so each handler holds its own copy of answer.
        // The init capture also drops the const that a plain copy would keep.
        return [&modals, &modal, answer = answer, choice, event]() mutable {
            UserAppSession::AddButtonPressEvent(event, {{"location", "AllLevelsWonModal"}});
            modals.Dismiss(modal);
            answer.Complete(choice);
        };
    };
    if (known.userLevelData->goldFoundMask != AllGold)
        modal.DescriptionText().SetTerm("Modal/GOLD_LEFT_DESC");
    Child<Label>(modal.ActionButton(), "text").SetParam("LEVEL_NAME", known.level.name);
    WinnersStage::ShowRabbit(modal);
    modal.onCloseButtonPressed.AddForever(choose(Choice::Stay, "CLOSE"));
    modal.onActionButtonPressed.AddForever(choose(Choice::PlayOnceMore, "PLAY_COMMUNITY"));
    auto& create = Child<Button>(modal, "create");
    // Hidden without a builder, so Build can't be chosen by a click when there is none to call.
    create.Owner().SetActive(app.Builder() != nullptr);
    create.onClick.AddForever(choose(Choice::Build, "CREATE_LEVEL"));
    modals.DisplayOver(modal);
    return answer.GetTask();
}

} // namespace

Task<bool> AllLevelsWon::PlaysOnceMore(App& app, CommunityPlayLevelResponse known) {
    ModalDisplayer& modals = *ModalDisplayer::TopMostDisplayer(app.GetProgram().GetScene());
    const Choice choice = co_await Ask(app, modals, known);
    if (choice == Choice::Build)
        (void)co_await app.Builder()->CreateLevel();
    co_return choice == Choice::PlayOnceMore;
}

} // namespace warren
