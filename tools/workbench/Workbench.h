#pragma once

#include "offscreen/InputSimulator.h"

#include "backend/LevelFileManager.h"
#include "level/Level.h"
#include "offscreen/OffscreenGame.h"

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace warren {

class ZBPBuilderScene;

// Somebody who builds a level, step by step as he is told, and what he has seen.
class Workbench {
public:
    explicit Workbench(const OffscreenGame& game) : _game(game), _input(*game.program) {}

    // A new level, unless there is one to build on.
    bool Open(Theme theme, const std::optional<Level>& known);

    // False for a step that is unknown, or can't be done.
    bool Do(const std::string& step);

    void TakePicture();
    const std::vector<Image>& Pictures() const { return _input.pictures; }

private:
    struct Step;
    Step Read(const std::string& with) const;

    bool Await(const std::function<bool()>& isThere);
    ZBPBuilderScene& Builder() const;
    Vector2 PixelOf(Vector2 world) const;

    bool Take(const std::string& kind);
    bool Press(const std::string& named);
    bool Keep(const std::filesystem::path& file);

    const OffscreenGame& _game;
    InputSimulator _input;
    const std::filesystem::path _file = *LevelFileManager::LevelFileName("workbench");
};

} // namespace warren
