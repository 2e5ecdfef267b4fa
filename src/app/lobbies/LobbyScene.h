#pragma once

#include "app/gameplay/ZBPGameplayScene.h"
#include "app/lobbies/Cutscene.h"
#include "app/lobbies/LobbyPortal.h"

#include <memory>
#include <string_view>
#include <vector>

namespace warren {

class Element;
class InventoryHeader;
class LevelView;
class ZBCamera;

// A level whose portals lead elsewhere, instead of a puzzle.
class LobbyScene : public ZBPGameplayScene {
public:
    // Set before the level is loaded, and played once.
    std::shared_ptr<Cutscene> queuedCutscene;

    // Opens the menu once the rabbit has come: before that, all would stand still in the middle of it.
    bool opensMenu = false;

    // One that comes without the player's record ships with the program: the backend is away.
    bool LoadLevel(const PlayLevelResponse& response) override;

    LevelView& View() const;
    ZBCamera& Camera() const;
    void PlaySound(std::string_view name) const;

    void DisplayMustBeSignedInToPlay();

    void OnCreate() override;
    void Update() override;

protected:
    std::string_view HudTemplate() const override { return "lobby_hud"; }
    void OnRabbitEntityAdded(LevelEntity& rabbit) override;
    void OnEnvironmentSetUpComplete() override;
    void OnEnvironmentSpawnComplete() override;
    void OnRoundStart() override;
    void OnPulloutMenuDismissed() override;

    // Opens walls, and shows on them how far the player has come.
    virtual void ProcessPortals() {}
    virtual void OnItemPickedUp(const LevelEntity& item);

private:
    void LeaveOnlySettings();
    void LinkPortals();
    void OpenMarket();
    void DisplayPlayerName() const;
    void ShowPurse();
    Routine CollectGem();
    Task<std::optional<RequestFailureInfo>> SubmitGemFoundUpdate();
    Routine SayThatNobodyAnswers();
    void SayWhyGatesAreClosed();
    Routine PlayCutscene();
    void OpenMenuIfAsked();

    std::vector<Ref<LobbyPortal>> _portals;
    Subscription _pickUps;
    Subscription _marketTouched;
    Ref<InventoryHeader> _purse; // where something is sold or found
    Subscription _login;
    bool _isAtGate = false; // while nobody is logged in
    std::string _language;  // of the portals' names
};

} // namespace warren
