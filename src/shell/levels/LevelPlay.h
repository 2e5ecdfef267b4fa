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

// What a player has found in a level in earlier rounds, as bits.
struct FoundItems {
    uint32_t goldMask = 0;
    uint32_t gemMask = 0;
};

// A level as its player has it: with the coins that are found in it, and a curtain that opens around the rabbit at the
// beginning and closes around it after a win. Whoever plays it says when it begins again, which takes no curtain.
class LevelPlay final : public Layer {
public:
    Event<const RoundResult&> onRoundEnded;
    // And stays so until a level begins.
    Event<> onCurtainClosed;

    // Behind `front`, or over all other layers.
    explicit LevelPlay(Program& program, const Layer* front = nullptr);
    ~LevelPlay() override;

    LevelGame& Game() { return _game; }
    const LevelStage& Stage() const { return _stage; }

    // Behind the curtain, where it waits for `Reveal`.
    [[nodiscard]] std::optional<Failure> Begin(std::shared_ptr<Level> level, FoundItems found = {});
    void Reveal();
    void CloseCurtain(float delay = 0);
    bool IsCurtainClosed() const { return _curtain.IsClosed(); }
    // Which is the sea around the land.
    Color CurtainColor() const;
    // Everything stands still, the curtain too. Whoever shows the level says so anew before each tick.
    void SetPaused(bool isPaused);
    // Ignored if the round is over. `onRoundEnded` follows.
    void EndRound(EndResult result);
    // The same level once more, at once.
    void BeginAgain();
    // Once more, and the guide shows how that round was won.
    void BeginHint(const Replay& solution);
    // The time between a loss and the next round. The destroyer may be null.
    static FixedSteps StepsToSeeALoss(const TileObject* destroyer);

    // What somebody's rabbit wears.
    static LevelView::Outfit OutfitOf(const Item& rabbit);
    // What the rabbit wears from now on.
    void SetOutfit(const LevelView::Outfit& outfit);
    void SetFound(FoundItems found) { _found = found; }
    // What is played from the next beginning on, instead of the player's moves; null for those.
    void SetReplay(std::shared_ptr<const Replay> replay) { _replay = std::move(replay); }

    // Where a place of the level is seen: the middle is 0, the upper edge 1.
    Vector2 OnScreen(Vector2 place) const;

    void ReadDevices(const InputDevices& devices) override;
    void Arrange(float seconds) override;
    void Draw(Renderer& renderer, const RenderTexture* target, int width, int height) override;

private:
    bool StandsStill() const;
    void StopOrGoOn();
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
