#pragma once

#include "shell/levels/LevelPlay.h"

#include <cstddef>
#include <filesystem>
#include <optional>
#include <vector>

namespace warren {

// Plays level files one after the other, without a backend or a menu. Meant for level designers. R restarts the level,
// H shows the winning round that is stored with the level.
class LevelFilePlay final : public Layer {
public:
    static Result<std::unique_ptr<LevelFilePlay>> Open(Program& program, std::vector<std::filesystem::path> files);

    // Index of the current file. Starts again at 0 after the last one.
    size_t FileIndex() const { return _index; }
    LevelGame& Game() { return _play.Game(); }

    ~LevelFilePlay() override;
    bool HandleEvent(const SDL_Event& event) override;
    void Draw(Renderer&, const RenderTexture*, int, int) override {}

private:
    LevelFilePlay(Program& program, std::vector<std::filesystem::path> files);
    void OnRoundEnded(const RoundResult& result);
    void AskForHint();
    void BeginAgain();

    std::optional<Failure> BeginLevel(size_t index);
    std::optional<Failure> Play(const std::filesystem::path& file);

    Program& _program;
    std::vector<std::filesystem::path> _files;
    size_t _index = 0;
    LevelPlay _play;
    std::optional<Replay> _hint; // shown after the next restart
};

} // namespace warren
