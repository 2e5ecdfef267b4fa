/*
 * Keeps track of the gold, gems and reward found in a level, on top of the general game state. The
 * masks passed to the constructor are unpacked into sets of indexes into the level definition's id
 * lists, and packed again on request. Gems found earlier are taken out of the definition at once;
 * later finds come in through OnItemFound().
 */
#include "play/ZBPGameState.h"

#include "core/IntExtensions.h"
#include "core/ListExtensions.h"
#include "core/Logger.h"
#include "level/LevelDefinition.h"

#include <algorithm>

namespace warren {

namespace {

constexpr int MaxGemCount = 32;

std::set<int> ToSet(uint32_t mask, int maxCount) {
    const auto indexes = IntExtensions::GetBitIndexes(static_cast<int32_t>(mask), maxCount);
    return {indexes.begin(), indexes.end()};
}

uint32_t ToMask(const std::set<int>& indexes) {
    return static_cast<uint32_t>(ListExtensions::ToIndexBitMask(std::vector<int>(indexes.begin(), indexes.end())));
}

// The place in the list is what the masks store, so a list in another order would make an old mask
// mean other items.
std::optional<int> IndexOf(const std::vector<std::string>& ids, std::string_view id) {
    const auto place = std::find(ids.begin(), ids.end(), id);
    if (place == ids.end())
        return {};
    return static_cast<int>(place - ids.begin());
}

} // namespace

ZBPGameState::ZBPGameState(std::shared_ptr<Level> playedLevel, std::shared_ptr<LevelDefinition> definition,
                           std::string sessionId, uint32_t goldFoundMask, uint32_t gemFoundMask)
    : GameState(std::move(playedLevel), std::move(definition), std::move(sessionId)),
      goldIndexesFound(ToSet(goldFoundMask, GoldCount)), gemIndexesFound(ToSet(gemFoundMask, MaxGemCount)) {
    // Relies on gemIndexesFound, which the initializer list has filled by now.
    RemoveFoundGemTileObjects();
}

void ZBPGameState::RemoveFoundGemTileObjects() {
    const std::vector<std::string>& ids = levelDefinition->GemObjectIds();
    for (const int index : gemIndexesFound) {
        // The mask may name more gems than the level has. Such an index has nothing to remove, but
        // stays in the set and so in GemFoundMask().
        if (index >= static_cast<int>(ids.size()))
            continue;
        for (const auto& [object, container] : levelDefinition->TileObjects(true)) {
            if (object->id != ids[static_cast<size_t>(index)])
                continue;
            // A gem in a container is removed by emptying the container, which itself stays in the
            // level.
            if (container)
                levelDefinition->SetContainedObject(container, {});
            else
                levelDefinition->Remove(*object);
        }
    }
}

bool ZBPGameState::ShouldUseAI() const {
    const EndResult result = roundResult.endResult;
    // After another result, such as a loss, the AI may go on for as long as the round is active.
    return GameState::ShouldUseAI() && isRoundActive && result != EndResult::Win && result != EndResult::UseHint;
}

void ZBPGameState::OnItemFound(const TileObject& item) {
    GameState::OnItemFound(item);
    if (item.IsItemType(ItemType::Gold))
        MarkGoldIdFound(item.id);
    else if (item.IsItemType(ItemType::Reward))
        rewardIdFound = item.id;
    else if (item.IsItemType(ItemType::Gem))
        MarkGemIdFound(item.id);
}

void ZBPGameState::MarkGoldIdFound(std::string_view id) {
    const auto index = IndexOf(levelDefinition->GoldObjectIds(), id);
    if (!index) {
        LogError(*this, "Missing gold id! " + std::string(id));
        return;
    }
    // Gold known from the mask can be found again: it leaves the first set as it was, but still
    // counts for this round. The event is raised either way.
    goldIndexesFound.insert(*index);
    goldIndexesFoundThisRound.insert(*index);
    onGoldFound.Raise();
}

void ZBPGameState::MarkGemIdFound(std::string_view id) {
    if (const auto index = IndexOf(levelDefinition->GemObjectIds(), id))
        gemIndexesFound.insert(*index);
    else
        LogError(*this, "Missing gem id! " + std::string(id));
}

void ZBPGameState::MarkAllGoldFound() {
    // Leaves the gold of this round alone, so these three don't count as found in it.
    goldIndexesFound = {0, 1, 2};
    onGoldFound.Raise();
}

bool ZBPGameState::HasFoundGoldId(std::string_view id) const {
    // Without any gold found the id isn't looked up, so an unknown one is logged only after the
    // first find.
    if (goldIndexesFound.empty())
        return false;
    const auto index = IndexOf(levelDefinition->GoldObjectIds(), id);
    if (!index)
        LogError(*this, "Missing gold id! " + std::string(id));
    return index && goldIndexesFound.contains(*index);
}

uint32_t ZBPGameState::GoldFoundMask() const {
    return ToMask(goldIndexesFound);
}

uint32_t ZBPGameState::GemFoundMask() const {
    return ToMask(gemIndexesFound);
}

std::string ZBPGameState::ToString() const {
    return "[" + std::string(NameOf(roundResult.endResult)) +
           "] [Gold Found: " + std::to_string(goldIndexesFound.size()) + "]";
}

} // namespace warren
