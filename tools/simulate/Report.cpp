/*
 * Describes the current state of a game as a single line of JSON. Report writes the values of the
 * round and, unless standard output is a terminal, adds one object per entity from Describe.
 */
#include "Report.h"

#include "play/LevelGame.h"
#include "simulation/entities/machines/ToggleComponent.h"

#include <nlohmann/json.hpp>
#include <unistd.h>

namespace warren {

namespace {

using Json = nlohmann::ordered_json;

Json Describe(const LevelEntity& entity) {
    const Vector2 center = entity.WorldCenter();
    Json json = {{"id", entity.Id()}, {"name", entity.entityName}, {"x", center.x}, {"y", center.y}};
    // Without a toggle the key is left out, so a missing "on" differs from false.
    if (entity.toggleComponent)
        json["on"] = entity.toggleComponent->isOn;
    return json;
}

} // namespace

std::string Report(LevelGame& game, double seconds, const std::string& replayFailure) {
    const LevelEnvironment& environment = game.Environment();
    const ZBPGameState& state = *game.Manager().gameState;

    // The ordered JSON type keeps the keys in this sequence. The speed is cut to a whole number:
    // 600 ticks in 0.25 seconds give 2400, and a time of 0 gives 0 instead of a division by zero.
    Json report = {
        {"tick", environment.gameplayTick},
        {"endResult", NameOf(state.roundResult.endResult)},
        {"goldFound", state.goldIndexesFoundThisRound.size()},
        {"stateHash", game.StateHash()},
        {"ticksPerSecond", static_cast<int64_t>(seconds > 0 ? environment.gameplayTick / seconds : 0)},
    };
    if (!::isatty(STDOUT_FILENO)) { // a terminal gets no list of entities, because it would be too long
        Json& entities = report["entities"] = Json::array();
        for (const LevelEntity* entity : game.EntitiesById())
            entities.push_back(Describe(*entity));
    }
    // The key only appears after a failure.
    if (!replayFailure.empty())
        report["replayFailure"] = replayFailure;
    return report.dump();
}

} // namespace warren
