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

// A level without a puzzle, whose portals lead to other scenes.
class LobbyScene : public ZBPGameplayScene {
public:
    // Played once when the lobby opens. Must be set before the level is loaded.
    std::shared_ptr<Cutscene> queuedCutscene;

    // Opens the menu after the cutscene, which would otherwise be paused by the menu.
    bool opensMenu = false;

    // If the backend can't be reached, the response contains the lobby that ships with the game, and no record of the
    // player.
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

    // Opens the portals, and shows the player's progress on them.
    virtual void ProcessPortals() {}
    virtual void OnItemPickedUp(const LevelEntity& item);

private:
    void DisablePagesWithLogin();
    void LinkPortals();
    void OpenMarket();
    void DisplayPlayerName() const;
    void ShowPurse();
    Routine CollectGem();
    Task<std::optional<RequestFailureInfo>> SubmitGemFoundUpdate();
    Routine ShowConnectionError();
    void ExplainClosedGates();
    Routine PlayCutscene();
    void OpenMenuIfAsked();

    std::vector<Ref<LobbyPortal>> _portals;
    Subscription _pickUps;
    Subscription _marketTouched;
    Ref<InventoryHeader> _purse; // null until something is sold or found here
    Subscription _login;
    bool _isAtGate = false; // updated only while the player isn't logged in
    std::string _language;  // in which the portals' names are shown
};

} // namespace warren
