/*
 * Finds out whether the player can do anything at the moment, and adds up how long that has not
 * been so. FindBlocker() goes from what covers the whole program down to the state of the level,
 * and the first cause it meets wins. HeldTime asks it once per step and keeps the causes of the
 * current unbroken wait in order. A single step without a cause starts the measurement anew.
 */
#pragma once

#include "shell/App.h"
#include "shell/Interface.h"
#include "shell/Program.h"
#include "shell/levels/GameplayScene.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/modals/SystemModals.h"
#include "ui/Button.h"
#include "ui/panels/ActivityView.h"

#include <algorithm>
#include <chrono>
#include <iomanip>
#include <numeric>
#include <sstream>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace warren {

// What prevents the player from doing anything; empty if nothing does.
inline std::string_view FindBlocker(App& app) {
    const Scene& scene = app.GetProgram().GetScene();
    // A message is no obstacle if the player can close it or press its button.
    const auto isAsked = [](const ModalDisplayer& displayer) {
        const Modal* modal = displayer.DisplayedModal();
        return modal && (modal->IsCloseButtonEnabled() || modal->ActionButton().IsInteractable());
    };
    // Comes before the transition, because a system message can be answered even while scenes
    // change.
    if (isAsked(app.Modals().Displayer()))
        return {};
    if (app.Transitioner().IsTransitioning())
        return "transition";
    const PulloutMenuScene* menu = scene.Find<PulloutMenuScene>();
    if (!menu)
        return "no scene";
    if (ActivityView::IsCovered(app.GetInterface().FrontCanvas()))
        return "answer";
    // One message that can be answered is enough, even if others can't.
    if (ModalDisplayer::AnyModalDisplayed(scene))
        return std::ranges::any_of(scene.FindAll<ModalDisplayer>(), [&](auto* each) { return isAsked(*each); })
                   ? ""
                   : "message";
    // An open menu decides alone: the state of the level behind it no longer matters.
    if (menu->IsPulloutMenuDisplayed())
        return ActivityView::IsCovered(menu->Menu()) ? "answer in menu" : "";
    const GameplayScene* play = scene.Find<GameplayScene>();
    if (!play)
        return {};
    const GameplayManager& manager = play->Manager();
    if (!manager.gameState)
        return "no level";
    if (manager.gameState->HasEnded())
        return manager.gameState->roundResult.endResult == EndResult::Win ? "win" : "loss";
    if (manager.replayModule.IsPlaying())
        return {}; // not blocked: any key ends the hint that is playing
    if (!play->Play().Game().Controls().actionSet.isEnabled)
        return "cutscene";
    if (!manager.Environment().IsSpawnComplete())
        return "arrival";
    // Zooming counts as doing something, even while the level accepts no moves.
    return manager.ShouldAcceptPlayerInput() || play->Play().Game().Controls().IsZooming() ? "" : "level";
}

// Measures how long the player was blocked, and by what. Time spent waiting for responses is real time, even if the
// game runs faster.
class HeldTime {
public:
    void Advance(App& app, float gameSeconds) {
        // The clock is read even if nothing blocks, so that free time is not added to the next
        // wait.
        const auto before = std::exchange(_now, std::chrono::steady_clock::now());
        const std::string_view cause = FindBlocker(app);
        if (cause.empty())
            return _parts.clear();
        const bool awaitsAnswer =
            cause == "transition" || cause == "no scene" || cause == "win" || cause.starts_with("answer");
        const float realSeconds = std::chrono::duration<float>(_now - before).count();
        // If a step of 0.02 game seconds takes 0.003 real ones, a transition counts 0.003 and a
        // cutscene 0.02. If the machine needs 0.5 seconds for it, both count 0.02.
        const float seconds = awaitsAnswer ? std::min(realSeconds, gameSeconds) : gameSeconds;
        // A cause that returns after another one gets a new entry, which keeps the order. The
        // views stay valid because the causes are string literals.
        if (_parts.empty() || _parts.back().first != cause)
            _parts.emplace_back(cause, 0.f);
        _parts.back().second += seconds;
    }

    float Seconds() const {
        return std::accumulate(_parts.begin(), _parts.end(), 0.f,
                               [](float sum, const auto& part) { return sum + part.second; });
    }
    std::string Describe() const {
        std::ostringstream text;
        text << std::fixed << std::setprecision(1);
        for (const auto& [cause, seconds] : _parts)
            text << cause << " " << seconds << "  ";
        return text.str();
    }

private:
    std::chrono::steady_clock::time_point _now = std::chrono::steady_clock::now();
    std::vector<std::pair<std::string_view, float>> _parts;
};

} // namespace warren
