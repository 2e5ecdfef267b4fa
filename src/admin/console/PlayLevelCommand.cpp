/*
 * Starts the level whose id is the command's single argument, and shows a failure once the
 * navigation has ended.
 */
#include "admin/console/PlayLevelCommand.h"

#include "shell/App.h"
#include "shell/LevelNavigator.h"
#include "shell/Toast.h"

#include <utility>

namespace warren {

void PlayLevelCommand::HandleCommand(const std::string&, const std::vector<std::string>& arguments) {
    if (arguments.size() == 1)
        StartRoutine(Play(arguments.front()));
    else
        Toast::DisplayErrorText("Usage: play <level_id>");
}

// Takes the id by value, because the routine can outlive the argument list of the command.
Routine PlayLevelCommand::Play(std::string levelId) {
    const auto result = co_await AppOf(*this).Navigator().PlayKingdomLevel(std::move(levelId));
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
}

} // namespace warren
