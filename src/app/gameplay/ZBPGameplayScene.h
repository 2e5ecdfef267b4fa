#pragma once

#include "app/gameplay/GameplaySceneNavBarKeyListener.h"
#include "app/gameplay/PlaySession.h"
#include "app/gameplay/UserLevelDataModule.h"
#include "backend/records/PlayLevel.h"
#include "shell/levels/GameplayScene.h"
#include "shell/modals/SystemModals.h"

#include <optional>
#include <utility>

namespace warren {

class PlayAids;

// Plays a level from the backend, and reports each round: when it has ended, or when the player leaves in the middle.
class ZBPGameplayScene : public GameplayScene {
public:
    // Returns false if the level can't be played; the log says why.
    virtual bool LoadLevel(const PlayLevelResponse& response);

    UserLevelDataModule& LevelData() const { return *_levelData; }
    PlaySession& Session() const { return *_session; }

    // Restarts the level. Does nothing once the round is over.
    virtual void RestartButtonPressed() { Play().EndRound(EndResult::Restart); }

    // Opens the lobby of the realm. The round goes on until the lobby is there. Does nothing once the round is over.
    void RealmButtonPressed();

    // Repeats the attempt until it succeeds; call this in the routine given to GoOn(). If the player cancels, that
    // routine ends, and Stay() is called. Unsent results are kept.
    Routine UntilItWorks(SystemModals::Attempt attempt);

    void BeginHint(const Replay& solution) override;
    void OnCreate() override;
    void OnDestroy() override;

protected:
    static constexpr Seconds CelebrationDelay = 1; // seconds between a win and what follows it

    // The template of the HUD, which lies over the level and under the menu. Any part of it may be missing.
    virtual std::string_view HudTemplate() const { return "gameplay_hud"; }
    SceneObject& Hud() const { return *_hud; }
    virtual std::string LobbyRealmId() const; // the realm whose lobby the realm button opens
    virtual LevelView::Outfit RabbitsOutfit() const;
    void DressRabbit();
    // Null if the scene has no nav bar.
    GameplaySceneNavBarKeyListener* NavBar() const { return _navBar.Get(); }
    // The nav bar is hidden after a win, until the level restarts.
    void ShowNavBar(bool isShown) const;
    // Enables the buttons for hints and slow time. Call this after the scene has loaded its level.
    PlayAids& OfferAids();
    // Shows a new player how to move and how to zoom out. Leaves out the lowest `coveredBelow` units of the screen.
    // Call this after the scene has loaded its level.
    void Teach(float coveredBelow = 0);
    // Marks the objects that count for the player's quests. Call this after the scene has loaded its level.
    void MarkQuestTargets();
    // Sends the results of a won level immediately, so that they count for quests. If the player stays, later rounds
    // belong to a new session.
    Task<std::optional<BlockingError>> SubmitVisit();

    virtual std::string NameByAuthor() const { return GetLevel()->name; }
    virtual std::string Title() const; // in the player's language
    // Updates the name on the banner over the level, if the scene has one.
    void NameLevel();
    void DisplayLevelName();
    // On a wide screen, moves the banner to the left of the level.
    void PlaceBesideLevel(Element& banner) const;
    void DismissLevelName();

    // Starts the routine that leads from a won or skipped level to the next one.
    void GoOn(Routine way) { _wayOn = StartRoutine(std::move(way)); }
    virtual void Stay() { BeginAgain(); }

    void OnPulloutMenuWillDisplay() override;
    void OnPulloutMenuDismissed() override;
    void OnEnvironmentSetUpComplete() override;
    void OnRoundStart() override;
    void OnRoundRestarted() override;

private:
    void CreateHud();
    void CountRound();
    void Leave();

    UserLevelDataModule* _levelData = nullptr; // a component of this scene's object, like `_session`
    PlaySession* _session = nullptr;
    Ref<SceneObject> _hud;
    Ref<DisplayPanel> _levelNameBanner;
    Ref<GameplaySceneNavBarKeyListener> _navBar;
    RoutineHandle _wayOn;
    Subscription _equipped;
    Subscription _slowTime;
    bool _isRoundCounted = true;
};

} // namespace warren
