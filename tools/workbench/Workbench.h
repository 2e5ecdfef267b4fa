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

// Carries out steps in the builder, as a player would, and takes pictures.
class Workbench {
public:
    explicit Workbench(const OffscreenGame& game) : _game(game), _input(*game.program) {}

    // Starts with a new level, or with `known` if it's given.
    bool Open(Theme theme, const std::optional<Level>& known);

    // Returns false if the step is unknown, or can't be carried out.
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
