#pragma once

#include "app/CoinRow.h"
#include "engine/input/InputDevices.h"
#include "engine/sound/SoundOutput.h"
#include "play/GameplayInput.h"
#include "presentation/GameWindow.h"
#include "presentation/LevelStage.h"

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace warren {

// Plays levels in a window, one after the other: a win leads to the next, a loss begins the level again, and so does R.
class LevelRun {
public:
    // The levels that ship, or those of the files.
    static Result<std::unique_ptr<LevelRun>> Open(const Window::Options& options,
                                                  std::vector<std::filesystem::path> levelFiles = {});
    ~LevelRun();

    // False once the player wants to leave.
    bool RunFrame(float seconds);

    // The level that is played, from 0; it begins again after the last.
    size_t LevelIndex() const { return _levelIndex; }
    size_t LevelCount() const { return _levelFiles.size(); }
    LevelGame& Game() { return _game; }

    // What the window shows.
    Image TakePicture();

private:
    enum class Curtain { Open, WaitsToClose, Closes, Opens };

    LevelRun() = default;

    std::optional<Failure> BeginLevel(size_t index);
    std::optional<Failure> Play(const std::filesystem::path& file);
    void ShowLevel();
    void OnEvent(const SDL_Event& event);
    void OnRoundEnded(EndResult result);
    void CloseCurtain(float delay, bool leadsToNextLevel);
    void AdvanceCurtain(float seconds);
    void ChangeScene();
    void CountGold();
    Vector2 OnScreen(Vector2 place) const;
    void Draw(const RenderTexture* target);

    std::vector<std::filesystem::path> _levelFiles;
    size_t _levelIndex = 0;

    GameWindow _shown; // first, so that it is gone last
    std::unique_ptr<SoundOutput> _sound;
    InputDevices _devices;
    GameplayInput _input;
    LevelGame _game;
    std::unique_ptr<LevelStage> _stage;
    std::unique_ptr<CoinRow> _coins;
    Vector2 _pickUpPlace; // of the latest item

    Curtain _curtain = Curtain::Opens;
    float _curtainTime = 0; // until the next change
    bool _leadsToNextLevel = false;
    bool _wantsToLeave = false;
    DrawList _overlay;
};

} // namespace warren
