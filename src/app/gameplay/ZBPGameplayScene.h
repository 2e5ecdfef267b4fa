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

// Plays a level as the backend hands it out, and tells the backend of every round: once it has ended, or when the
// player leaves in its midst.
class ZBPGameplayScene : public GameplayScene {
public:
    // False for a level that can't be played; the log says why.
    virtual bool LoadLevel(const PlayLevelResponse& response);

    UserLevelDataModule& LevelData() const { return *_levelData; }
    PlaySession& Session() const { return *_session; }

    // Ignored once the round is over.
    virtual void RestartButtonPressed() { Play().EndRound(EndResult::Restart); }

    // Opens the lobby of the realm. The round goes on until the lobby is there. Ignored once the round is over.
    void RealmButtonPressed();

    // On the way that `GoOn` leads. Whoever doesn't want to wait for the backend stays; what he has won is kept.
    Routine UntilItWorks(SystemModals::Attempt attempt);

    void BeginHint(const Replay& solution) override;
    void OnCreate() override;
    void OnDestroy() override;

protected:
    static constexpr Seconds CelebrationDelay = 1; // from a win to what follows it

    // The template of what lies over the level, under the menu; its parts may be missing.
    virtual std::string_view HudTemplate() const { return "gameplay_hud"; }
    SceneObject& Hud() const { return *_hud; }
    virtual std::string LobbyRealmId() const; // where the way out leads
    virtual LevelView::Outfit RabbitsOutfit() const;
    void DressRabbit();
    // Null when there is none.
    GameplaySceneNavBarKeyListener* NavBar() const { return _navBar.Get(); }
    // Once a win leads on by itself there is nothing left to press, until the level begins again.
    void ShowNavBar(bool isShown) const;
    // Hints and slow time, by the buttons for them. Once the scene has its level.
    PlayAids& OfferAids();
    // How to hop and how to see more, to whoever has never done it; over what lies at the lower edge. Once the scene
    // has its level.
    void Teach(float coveredBelow = 0);
    // Marks the things here that the player's quests are about. Once the scene has its level.
    void MarkQuestTargets();
    // Of a win, so that it counts at once, for his quests too. What follows, if he stays, is another visit.
    Task<std::optional<BlockingError>> SubmitVisit();

    virtual std::string NameByAuthor() const { return GetLevel()->name; }
    virtual std::string Title() const; // in the player's language
    // Over the level, if the scene has a place for it.
    void NameLevel();
    void DisplayLevelName();
    // A level fills the middle of a wide screen from top to bottom.
    void PlaceBesideLevel(Element& banner) const;
    void DismissLevelName();

    // From the level, once it is won or skipped.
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

    UserLevelDataModule* _levelData = nullptr; // stands on the same object, like the next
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
