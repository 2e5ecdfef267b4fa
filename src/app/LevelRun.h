#pragma once

#include "app/CoinRow.h"
#include "app/Layer.h"
#include "engine/graphics/DrawList.h"
#include "play/GameplayInput.h"
#include "presentation/LevelStage.h"

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace warren {

class Program;

// Plays levels, one after the other: a win leads to the next, a loss begins the level again, and so does R.
class LevelRun final : public Layer {
public:
    // The levels that ship, or those of the files.
    static Result<std::unique_ptr<LevelRun>> Open(Program& program, std::vector<std::filesystem::path> levelFiles = {});
    ~LevelRun() override;

    // The level that is played, from 0; it begins again after the last.
    size_t LevelIndex() const { return _levelIndex; }
    size_t LevelCount() const { return _levelFiles.size(); }
    LevelGame& Game() { return _game; }

    bool HandleEvent(const SDL_Event& event) override;
    void ReadDevices(const InputDevices& devices) override;
    void Arrange(float seconds) override;
    void Draw(Renderer& renderer, const RenderTexture* target, int width, int height) override;

private:
    enum class Curtain { Open, WaitsToClose, Closes, Opens };

    explicit LevelRun(Program& program);

    std::optional<Failure> BeginLevel(size_t index);
    std::optional<Failure> Play(const std::filesystem::path& file);
    void ShowLevel();
    void OnRoundEnded(EndResult result);
    void CloseCurtain(float delay, bool leadsToNextLevel);
    void AdvanceCurtain(float seconds);
    void ChangeScene();
    void CountGold();
    Vector2 OnScreen(Vector2 place) const;

    std::vector<std::filesystem::path> _levelFiles;
    size_t _levelIndex = 0;

    Program& _program;
    GameplayInput _input;
    LevelGame _game;
    LevelStage _stage;
    CoinRow _coins;
    Vector2 _pickUpPlace; // of the latest item

    Curtain _curtain = Curtain::Opens;
    float _curtainTime = 0; // until the next change
    bool _leadsToNextLevel = false;
    bool _wasZooming = false;
    DrawList _overlay;
};

} // namespace warren
