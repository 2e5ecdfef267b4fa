#pragma once

#include "engine/Color.h"
#include "engine/Event.h"
#include "engine/Routine.h"
#include "engine/graphics/DrawList.h"
#include "play/GameplayInput.h"
#include "presentation/LevelStage.h"
#include "presentation/LevelView.h"
#include "shell/Layer.h"
#include "shell/levels/Curtain.h"
#include "shell/levels/GoldFoundHUD.h"

#include <cstdint>
#include <memory>
#include <utility>

namespace warren {

class Program;
struct Item;

// What a player has found in a level in earlier rounds, as bit masks.
struct FoundItems {
    uint32_t goldMask = 0;
    uint32_t gemMask = 0;
};

// Shows and controls a level for the player, with the coins found in it, and a curtain that opens at the beginning and
// closes after a win. The owner decides when to restart the level. A restart doesn't use the curtain.
class LevelPlay final : public Layer {
public:
    Event<const RoundResult&> onRoundEnded;
    // Raised when the curtain has closed. It stays closed until a level begins.
    Event<> onCurtainClosed;

    // The layer is behind `front`, or in front of all others if that is null.
    explicit LevelPlay(Program& program, const Layer* front = nullptr);
    ~LevelPlay() override;

    LevelGame& Game() { return _game; }
    const LevelStage& Stage() const { return _stage; }

    // Loads a level behind the closed curtain. Call `Reveal` to open the curtain.
    [[nodiscard]] std::optional<Failure> Begin(std::shared_ptr<Level> level, FoundItems found = {});
    void Reveal();
    void CloseCurtain(float delay = 0);
    bool IsCurtainClosed() const { return _curtain.IsClosed(); }
    // The same colour as the sea around the level.
    Color CurtainColor() const;
    // Pauses the level and the curtain. The owner calls this before each tick.
    void SetPaused(bool isPaused);
    // Ends the round, and raises `onRoundEnded`. Does nothing if the round is already over.
    void EndRound(EndResult result);
    // Restarts the level immediately.
    void BeginAgain();
    // Restarts the level, and lets the guide show how the recorded round was won.
    void BeginHint(const Replay& solution);
    // The time between a loss and the next round. `destroyer` is the object that destroyed the rabbit; it may be null.
    static FixedSteps StepsToSeeALoss(const TileObject* destroyer);

    // Returns the skins of the rabbit and of its ring.
    static LevelView::Outfit OutfitOf(const Item& rabbit);
    // Changes the outfit of the player's rabbit.
    void SetOutfit(const LevelView::Outfit& outfit);
    void SetFound(FoundItems found) { _found = found; }
    // Plays a recorded round instead of the player's moves, beginning with the next restart. If `replay` is null, the
    // player moves again.
    void SetReplay(std::shared_ptr<const Replay> replay) { _replay = std::move(replay); }

    // Converts a position in the level to one on the screen: the middle is 0, the upper edge 1.
    Vector2 OnScreen(Vector2 place) const;

    void ReadDevices(const InputDevices& devices) override;
    void Arrange(float seconds) override;
    void Draw(Renderer& renderer, const RenderTexture* target, int width, int height) override;

private:
    bool IsPaused() const;
    void PauseOrResume();
    bool HasLevel() { return _game.Manager().gameState != nullptr; }
    GameplayManager::Options NewRound() const;
    void ShowLevel();
    void FitScreen(float aspect);
    void FollowZoom();
    void OnRoundEnded(const RoundResult& result);
    void ShowTimeScale(bool isSlow);
    void CountGold();

    Program& _program;
    GameplayInput _input;
    LevelGame _game;
    LevelStage _stage;
    GoldFoundHUD _coins;
    FoundItems _found;
    std::shared_ptr<const Replay> _replay;

    Curtain _curtain;
    bool _isPaused = false;
    Subscription _playerLeft;
    Subscription _playerBack;
    bool _isZoomedOut = false;
    DrawList _overlay;
};

} // namespace warren
