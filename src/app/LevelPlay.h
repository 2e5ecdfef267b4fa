#pragma once

#include "app/CoinRow.h"
#include "app/Layer.h"
#include "engine/Event.h"
#include "engine/graphics/DrawList.h"
#include "play/GameplayInput.h"
#include "presentation/LevelStage.h"

#include <cstdint>
#include <memory>

namespace warren {

class Program;

// What a player has found in a level in earlier rounds, as bits.
struct FoundItems {
    uint32_t goldMask = 0;
    uint32_t gemMask = 0;
};

// A level as its player has it: with the coins that are found in it, and between its rounds a curtain that closes
// around the rabbit. A loss begins the level again, and so does R.
class LevelPlay final : public Layer {
public:
    Event<const RoundResult&> onRoundEnded;
    // The curtain has closed, and stays so until a level begins.
    Event<> onWinSeen;

    // Behind `front`, or over all other layers.
    explicit LevelPlay(Program& program, const Layer* front = nullptr);
    ~LevelPlay() override;

    LevelGame& Game() { return _game; }

    // Behind the curtain, where it waits for `Reveal`.
    [[nodiscard]] std::optional<Failure> Begin(std::shared_ptr<Level> level, FoundItems found = {});
    void Reveal();
    // Everything stands still, the curtain too.
    void SetPaused(bool isPaused);
    bool IsPaused() const { return _isPaused; }
    // The same level once more.
    void BeginAgain();

    bool HandleEvent(const SDL_Event& event) override;
    void ReadDevices(const InputDevices& devices) override;
    void Arrange(float seconds) override;
    void Draw(Renderer& renderer, const RenderTexture* target, int width, int height) override;

private:
    enum class Curtain { Open, WaitsToClose, Closes, Closed, Opens };

    bool HasLevel() { return _game.Manager().gameState != nullptr; }
    GameplayManager::Options NewRound() const;
    void ShowLevel();
    void OnRoundEnded(const RoundResult& result);
    void CloseCurtain(float delay);
    void AdvanceCurtain(float seconds);
    void CountGold();
    Vector2 OnScreen(Vector2 place) const;

    Program& _program;
    GameplayInput _input;
    LevelGame _game;
    LevelStage _stage;
    CoinRow _coins;
    FoundItems _found;
    Vector2 _pickUpPlace; // of the latest item

    Curtain _curtain = Curtain::Closed;
    float _curtainTime = 0; // until the next change
    bool _isPaused = false;
    bool _hasWon = false;
    bool _wasZooming = false;
    DrawList _overlay;
};

} // namespace warren
