#include "app/modals/quests/QuestTexts.h"

#include "app/items/ItemExtensions.h"
#include "core/IntExtensions.h"
#include "core/Logger.h"
#include "engine/TextMap.h"
#include "engine/text/TranslatedName.h"
#include "level/LocalBuilderItemManager.h"
#include "ui/Canvas.h"
#include "ui/Label.h"
#include "ui/SpriteAtlasHelper.h"

#include <algorithm>

namespace warren::QuestTexts {

namespace {

constexpr std::string_view IconsByType[][2] = {
    {"PICKUP_GOLD", "ui/things/gold"},
    {"PICKUP_GEMS", "ui/things/gem"},
    {"FINISH_TIME", "ui/things/slow_time"},
    {"REACH_LEVEL", "ui/progress/level_active"},
    {"SLIDE_ICE", "ui/things/ether"},
    {"REACH_MIN_DISTANCE", "ui/things/carrot"},
    {"REACH_TOTAL_DISTANCE", "ui/things/carrot"},
};

// The name of a thing in a level, for "meet three goats".
std::string EntityName(const UserQuest& quest, const Terms& terms) {
    std::string name = quest.metadata ? quest.metadata->entityName : std::string();
    if (const auto item = LocalBuilderItemManager::GetBuilderItem(name))
        return TranslatedName(terms, item->displayName);
    Logger::Error("QuestTexts", "Missing entity for metadata.entityName: " + name);
    return name;
}

} // namespace

void ConfigureQuest(Label& label, const UserQuest& quest) {
    constexpr int32_t Milliseconds = 1000;
    label.SetTerm("Quests/" + quest.type);
    const bool isTime = quest.type == "FINISH_TIME";
    label.SetParam("AMOUNT",
                   IntExtensions::ToLocaleString(isTime ? quest.requiredAmount / Milliseconds : quest.requiredAmount));
    if (quest.type == "COLLIDE_WITH_ITEMS")
        label.SetParam("ENTITY_NAME", EntityName(quest, MediaOf(label).terms));
}

void ConfigureReward(Label& label, const UserQuest::Reward& reward) {
    if (reward.itemClass == ItemClass::Encounter) {
        label.SetTerm("Quests/RABBIT_PURCHASE_OPTION");
        return;
    }
    label.SetTerm("Quests/GENERIC_REWARD");
    label.SetParam("QUANTITY", IntExtensions::ToLocaleString(reward.quantity));
    label.SetParam("ITEM_CLASS",
                   ItemClassExtensions::ToLocalizedString(reward.itemClass, reward.quantity > 1, MediaOf(label).terms));
}

const Sprite* FindIcon(const SpriteCache& sprites, const UserQuest& quest) {
    if (const Sprite* chosen = SpriteAtlasHelper::GetIconSprite(sprites, quest.spriteName))
        return chosen;
    const auto icon = std::ranges::find(IconsByType, quest.type, [](const auto& entry) { return entry[0]; });
    if (icon == std::end(IconsByType))
        return SpriteAtlasHelper::GetCardSprite(sprites, quest.metadata ? quest.metadata->entityName : "");
    const std::string_view path = (*icon)[1];
    const size_t end = path.rfind('/');
    return sprites.Find(path.substr(0, end), path.substr(end + 1));
}

float ProgressOf(const UserQuest& quest) {
    if (quest.requiredAmount <= 0)
        return 1;
    return std::clamp(static_cast<float>(quest.completedAmount) / static_cast<float>(quest.requiredAmount), 0.f, 1.f);
}

} // namespace warren::QuestTexts
