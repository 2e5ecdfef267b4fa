/*
 * Implements the interface through which the app opens levels by id, by local name or as an
 * object. It stores no level: the visited one is looked up in the current scene whenever it is
 * asked for.
 */
#pragma once

#include "level/Level.h"
#include "shell/BuilderNavigator.h"

#include <optional>
#include <string>

namespace warren {

class App;

class WorkshopNavigator final : public BuilderNavigator {
public:
    explicit WorkshopNavigator(App& app) : _app(app) {}

    Task<bool> CreateLevel() override;
    Task<std::optional<RequestFailureInfo>> ResumeBuildLevel() override;
    Task<bool> BuildLevel(std::string levelId) override;
    Task<bool> TryLevel(std::string levelId) override;
    Task<std::optional<RequestFailureInfo>> BuildLocalLevel(std::string name) override;
    void BuildLevel(const Level& level) override;
    std::string VisitedLevelId() const override;
    const Level* VisitedLevel() const override;
    Task<bool> WatchLevel(std::string levelId) override;

    // Opens the builder without the warning that other players play this level.
    static Task<bool> BuildLevelAsWarned(App& app, std::string levelId);

private:
    // Must outlive the navigator and its running tasks, which use it again after they were
    // suspended.
    App& _app;
};

} // namespace warren
