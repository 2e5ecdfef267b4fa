/*
 * Creates a level or resumes the last one through the backend, and opens the answer in the
 * builder. Both functions use the global app instance. They differ in how a failure is reported:
 * CreateLevel() shows it and returns false, while ResumeBuildLevel() leaves it to the caller.
 */
#include "workshop/WorkshopWays.h"

#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "core/SharedRandom.h"
#include "level/LevelFactory.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "workshop/builder/BuilderTransitions.h"

namespace warren {

Task<bool> WorkshopWays::CreateLevel() {
    App& app = *App::Instance();
    ActivityView::Guard busy = app.DisplayActivityView();
    const Level level = LevelFactory::TemplateLevel(SharedRandom::Generator());
    const auto result = co_await app.Client<ZBPRemoteLevelManager>().CreateLevel(level, nullptr);
    // Ended by hand, so that the activity view is gone before the transition or the message
    // starts.
    busy.End();
    if (result.success)
        ZBPSceneTransitioner::TransitionToBuilderScene(result.success->responseObject);
    else if (result.failure)
        Toast::DisplayFailure(*result.failure);
    co_return result.success.has_value();
}

Task<std::optional<RequestFailureInfo>> WorkshopWays::ResumeBuildLevel() {
    App& app = *App::Instance();
    ActivityView::Guard busy = app.DisplayActivityView();
    const auto result = co_await app.Client<ZBPRemoteLevelManager>().ResumeBuildLevel(nullptr);
    busy.End();
    if (result.success)
        ZBPSceneTransitioner::TransitionToBuilderScene(result.success->responseObject);
    co_return result.failure;
}

} // namespace warren
