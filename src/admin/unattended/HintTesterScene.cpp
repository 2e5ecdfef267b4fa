/*
 * Runs one coroutine that logs in, loads the reference data and then takes one hint after another:
 * fetch, play, log, submit. Each game is played to its end within a single step of the coroutine,
 * while the requests and waits between games suspend it. Failed requests are logged and tried
 * again, so the loop ends only after a test with `oneAndDone`.
 */
#include "admin/unattended/HintTesterScene.h"

#include "backend/kingdom/UserLevelManagers.h"
#include "backend/kingdom/ZBPRemoteReferenceDataManager.h"
#include "core/Logger.h"
#include "core/StringExtensions.h"
#include "engine/Scene.h"

#include <charconv>

namespace warren {

namespace {

using StringExtensions::Bracketed;

constexpr Seconds DefaultRequestRetryDelay = 60;

std::string Describe(const Level& level, const UserLevelReplay& hint) {
    return Bracketed(level.name) + Bracketed("levelId: " + level.id) + Bracketed("userLevelReplayId: " + hint.id);
}

// The values are JSON text already. The message needs `ToJson`, whereas a number such as 812 and
// the word true are valid as they stand.
OrderedMap<JsonText> FailureInfo(const HintTest& test) {
    OrderedMap<JsonText> info;
    info["message"].text = ToJson(test.failure);
    info["gameplayTick"].text = std::to_string(test.gameplayTick);
    info["isHintTest"].text = "true";
    return info;
}

} // namespace

void HintTesterScene::ReadCommandLine(const std::vector<std::string>& words) {
    // Stops before the last word, because an option there has no value and is ignored.
    for (size_t i = 0; i + 1 < words.size(); ++i) {
        const std::string& value = words[i + 1];
        if (words[i] == "-levelIdOverride") {
            levelIdOverride = value;
        } else if (words[i] == "-replayIdOverride") {
            replayIdOverride = value;
            oneAndDone = true;
        } else if (words[i] == "-type") {
            hintType = value;
        } else if (words[i] == "-timeScale") {
            int scale = 1;
            std::from_chars(value.data(), value.data() + value.size(), scale);
            // `scale` stays 1 if the value doesn't begin with a number, and zero or less is raised
            // to 1: "8" gives 8, "abc" and "-3" give 1.
            timeScale = std::max(scale, 1);
        } else {
            continue;
        }
        // Skips the value, so that it isn't taken for an option itself.
        ++i;
    }
}

void HintTesterScene::OnCreate() {
    UnattendedScene::OnCreate();
    Owner().AddComponent<ZBPRemoteReferenceDataManager>();
    Owner().AddComponent<RemoteUserLevelReplayManager>();
}

// If both a level and a replay are given, the level decides the query, but `oneAndDone` still
// limits the run to one test.
std::string HintTesterScene::GetUntestedHintQuery() const {
    if (!levelIdOverride.empty())
        return "level=" + Url::Escape(levelIdOverride);
    if (!replayIdOverride.empty())
        return "userLevelReplay=" + Url::Escape(replayIdOverride);
    return hintType.empty() ? "" : "type=" + Url::Escape(hintType);
}

Routine HintTesterScene::TestHints() {
    GetScene().clock.timeScale = static_cast<float>(timeScale);
    co_await RetryLogin();
    co_await GetComponent<ZBPRemoteReferenceDataManager>()->GetReferenceData(this);
    for (Seconds delay = DefaultRequestRetryDelay;;) {
        const auto next =
            co_await GetComponent<RemoteUserLevelReplayManager>()->GetUntestedHint(GetUntestedHintQuery(), this);
        if (next.failure)
            LogError(*this, MessageOf(*next.failure));
        // An answer without a hint is treated like a failed request. The waits are 60, 120, 240
        // seconds and so on, before `timeScale`, until a hint arrives and sets the delay back to
        // 60.
        if (!next.success || !next.success->responseObject.userLevelReplay) {
            co_await delay;
            delay.seconds *= 2;
            continue;
        }
        delay = DefaultRequestRetryDelay;
        const Level level = next.success->responseObject.level;
        const UserLevelReplay hint = *next.success->responseObject.userLevelReplay;
        const HintTest test = HintTest::Play(level, hint);
        if (test.failure.empty())
            LogInfo(*this, Bracketed("√") + Describe(level, hint));
        else
            LogError(*this, Bracketed("X") + Describe(level, hint) + " " + test.failure);
        co_await Submit(hint, test);
        if (oneAndDone)
            break;
    }
    LogInfo(*this, "oneAndDone set to true, quitting...");
    // Also 0 if the hint failed, because the verdict goes to the log and the backend.
    exitCode = 0;
}

Routine HintTesterScene::RetryLogin() {
    while (const auto failure = co_await Login()) {
        LogError(*this, MessageOf(*failure));
        co_await DefaultRequestRetryDelay;
    }
}

// The copies belong to this coroutine and last through all its waits. The touched ground is sent
// with a success as well as with a failure.
Routine HintTesterScene::Submit(UserLevelReplay hint, HintTest test) {
    hint.groundIds = test.groundIds;
    for (;;) {
        auto& replays = *GetComponent<RemoteUserLevelReplayManager>();
        const auto response = co_await (test.failure.empty() ? replays.SubmitSuccess(hint, this)
                                                             : replays.SubmitFailure(hint, FailureInfo(test), this));
        if (response.success)
            co_return;
        LogError(*this, MessageOf(*response.failure));
        co_await DefaultRequestRetryDelay;
    }
}

} // namespace warren
