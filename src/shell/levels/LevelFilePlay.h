#pragma once

#include "shell/levels/LevelPlay.h"

#include <cstddef>
#include <filesystem>
#include <optional>
#include <vector>

namespace warren {

// Plays level files one after the other, without a backend or a menu: a door for those who make levels. R begins the
// level again, H shows the round that is stored with it.
class LevelFilePlay final : public Layer {
public:
    static Result<std::unique_ptr<LevelFilePlay>> Open(Program& program, std::vector<std::filesystem::path> files);

    // The file that is played, from 0; it begins again after the last.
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
    std::optional<Replay> _hint; // shown in the next round
};

} // namespace warren
