/*
 * Draws the opening view of many levels into one large image and prints a line of figures for
 * each, so that levels can be compared at a glance. The levels are the named files or, if none are
 * named, those of the kingdom in its own order. Each level is played in a scene of its own for a
 * moment, drawn into a texture and copied into its place on the sheet. The first level that can't
 * be read or drawn ends the work, and its failure is returned in place of the sheet.
 */
#include "FirstPictures.h"

#include "engine/MainLoop.h"
#include "engine/RecordFile.h"
#include "engine/Resources.h"
#include "level/LevelDefinition.h"
#include "level/LevelDrawing.h"
#include "play/LevelGame.h"
#include "presentation/LevelStage.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>
#include <nlohmann/json.hpp>

namespace warren {

namespace {

constexpr int Width = 480;
constexpr int Height = 270;
constexpr int LevelsInARow = 8;

// How many whole tiles a wide screen shows on each side of the rabbit.
constexpr Coordinate Sight = {8, 4};

bool IsInSight(Coordinate rabbit, Coordinate cell) {
    return std::abs(cell.x - rabbit.x) <= Sight.x && std::abs(cell.y - rabbit.y) <= Sight.y;
}

// Describes what the player sees at the start: whether the exit and gold are in view, how far the
// start is from the centre of all ground, and how much of the view has no ground.
void PrintFigures(const std::string& name, const LevelDefinition& level) {
    const Coordinate rabbit = level.StartCoordinate();
    Vector2 middle;
    int grounds = 0;
    int seenGrounds = 0;
    int seenGold = 0;
    for (const auto& [object, container] : level.TileObjects(true)) {
        // An object inside a container is counted at the cell of the container.
        const Coordinate cell = (container ? container : object)->startCoordinate;
        if (object->IsGround()) {
            middle = middle + Vector2(static_cast<float>(cell.x), static_cast<float>(cell.y));
            ++grounds;
            seenGrounds += IsInSight(rabbit, cell);
        }
        seenGold += object->name == "gold" && IsInSight(rabbit, cell);
    }
    middle = middle * (1 / static_cast<float>(grounds));
    // The view covers 17 by 9 cells, which is 153. With ground on 100 of them, 10000 / 153 gives
    // 65, so 35% is printed as liquid. Cells beyond the edge of the level count as liquid too.
    constexpr int Cells = (2 * Sight.x + 1) * (2 * Sight.y + 1);
    std::printf("%-28s exit %s, gold %d, %4.1f from the middle, %d%% liquid\n", name.c_str(),
                IsInSight(rabbit, level.EndCoordinate()) ? "seen" : "HIDDEN", seenGold,
                std::hypot(middle.x - static_cast<float>(rabbit.x), middle.y - static_cast<float>(rabbit.y)),
                100 - seenGrounds * 100 / Cells);
}

Result<Image> DrawFirstPicture(Renderer& renderer, Media& media, const std::shared_ptr<Level>& level) {
    Scene scene;
    LevelGame game{scene};
    LevelStage stage(game, media, {.hasSound = false, .hasWeather = false});
    MainLoop loop(scene);
    if (const auto failure = game.Load(level, {}))
        return *failure;
    stage.BeginLevel();
    constexpr int TicksUntilAllHaveLanded = 34;
    // Advances the game by fixed steps and not by real time, so the picture doesn't depend on the
    // speed of the computer. A picture taken earlier would show objects that are still falling
    // into place.
    for (int tick = 0; tick < TicksUntilAllHaveLanded; ++tick)
        loop.RunFrame(MainLoop::FixedDelta);
    const RenderTexture picture(Width, Height);
    stage.Draw(renderer, &picture, Width, Height);
    return picture.Read();
}

std::vector<std::string> FilesOfTheKingdom() {
    // `kingdom.json` refers to levels by id, whereas the drawing code needs files, so this map
    // links the two. Files that can't be read as a level are left out.
    std::map<std::string, std::string> fileById;
    for (const std::string& name : Resources::List("levels", ".json")) {
        const std::string file = Resources::PathOf(name)->string();
        if (const auto level = ReadRecord<Level>(file))
            fileById[level->id] = file;
    }
    std::string text;
    (void)Resources::Read("backend/kingdom.json", text);
    const auto kingdom = nlohmann::json::parse(text);
    std::vector<std::string> files;
    // Follows the first kingdom through its realms and level packs, which gives the levels in the
    // order listed there and not in that of the file names.
    for (const auto& realm : kingdom.at("kingdomById").begin()->at("realms")) {
        for (const auto& pack : kingdom.at("realmById").at(realm).at("levelPacks")) {
            for (const std::string level : kingdom.at("levelPackById").at(pack).at("levels"))
                files.push_back(fileById[level]);
        }
    }
    return files;
}

} // namespace

Result<Image> DrawFirstPictures(Renderer& renderer, Media& media, const std::vector<std::string>& named) {
    const std::vector<std::string> files = named.empty() ? FilesOfTheKingdom() : named;
    const int count = static_cast<int>(files.size());
    // Rounds the number of rows up. Ten levels give 8 columns and (10 + 7) / 8 = 2 rows, so the
    // sheet has 3840 by 540 pixels.
    Image sheet(std::min(count, LevelsInARow) * Width, (count + LevelsInARow - 1) / LevelsInARow * Height);
    for (int i = 0; i < count; ++i) {
        auto read = ReadLevelFile(files[static_cast<size_t>(i)]);
        if (!read)
            return Failure{read.Error()};
        const auto level = std::make_shared<Level>(std::move(*read));
        const Result<Image> picture = DrawFirstPicture(renderer, media, level);
        if (!picture)
            return picture;
        PrintFigures(std::to_string(i + 1) + ' ' + level->name, **level->LoadLevelDefinition());
        // Copies line by line, because a line of the sheet is usually longer than one of the
        // picture. The level with index 9 goes to column 1 and row 1, so its corner is at 480,
        // 270.
        for (int y = 0; y < Height; ++y)
            std::copy_n(&picture->At(0, y), Width, &sheet.At(i % LevelsInARow * Width, i / LevelsInARow * Height + y));
    }
    return sheet;
}

} // namespace warren
