/*
 * Turns a quest and its reward into label terms, parameters, pictures and progress, without
 * keeping any state. The two Configure functions choose a term first and then fill in its
 * parameters. Translated names are handed to the label as functions that look them up in its
 * terms, while numbers are handed over as finished text. The lookup of game modes serves both the
 * reward's text and the quest's picture, and one choice between steps and amounts serves both the
 * progress bar and its text.
 */
#include "app/modals/quests/QuestTexts.h"

#include "app/items/ItemExtensions.h"
#include "backend/records/PriceExtensions.h"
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

// Pairs of a quest type and a sprite name. ToSprite() reads this table only if neither the quest's
// own sprite name nor its reward has decided the picture. A type without an entry gets the card of
// its entity instead.
constexpr std::string_view PicturesByType[][2] = {
    {UserQuest::PickUpGold, "rigs/gold/coin"},
    {UserQuest::PickUpGems, "ui/things/gem"},
    {UserQuest::FinishTime, "ui/things/slow_time"},
    {UserQuest::ReachLevel, "ui/things/level"},
    {UserQuest::SlideIce, "ui/things/ice"},
    {UserQuest::ReachMinDistance, "ui/things/carrot"},
    {UserQuest::ReachTotalDistance, "ui/things/carrot"},
    {"EARN_TROPHIES", "ui/things/trophy"},
    {"WIN_ROUNDS_TR", "ui/things/trophy"},
    {"PLAY_ROUNDS_TR", "ui/things/trophy"},
    {"PLAY_ROUNDS_DC", "ui/things/level"},
    {"PLAY_ROUNDS_IR", "ui/things/endless"},
    {"WIN_ROUNDS_IR", "ui/things/endless"},
};

// `name` is compared with the gameMode in a reward's metadata. `term` names the mode in the
// reward's text, and `picture` is the sprite for the quest.
struct GameMode {
    std::string_view name;
    const char* term;
    const char* picture;
};

constexpr GameMode GameModes[] = {
    {"dailyChallenge", "ZBRace/DAILY_CHALLENGE", "ui/things/level"},
    {"trophyRace", "ZBRace/TROPHY_RACE", "ui/things/trophy"},
};

const GameMode* FindMode(const UserQuest::Reward& reward) {
    // Without metadata the name stays empty. No entry has an empty name, so the result is null, as
    // it is for an unknown mode.
    const std::string_view name = reward.metadata ? reward.metadata->gameMode : std::string_view();
    const auto* mode = std::ranges::find(GameModes, name, &GameMode::name);
    return mode == std::end(GameModes) ? nullptr : mode;
}

const char* DescriptionTermOf(const UserQuest::Reward& reward) {
    if (reward.itemClass == ItemClass::GameMode)
        return "Quests/UNLOCK_GAME_MODE";
    if (reward.itemClass == ItemClass::Theme)
        return "Quests/UNLOCK_THEME";
    return reward.itemClass == ItemClass::Encounter ? "Quests/RABBIT_PURCHASE_OPTION" : "Quests/GENERIC_REWARD";
}

// The term for the quest's description. Trees, the usual target, have a sentence of their own. Other sentences insert
// the entity's name, which can't be inflected.
std::string DescriptionTermOf(const UserQuest& quest) {
    const bool isAboutTrees =
        quest.type == UserQuest::CollideWithItems && quest.metadata && quest.metadata->entityName == "tree";
    // Apart from the trees, the term is built from the type itself: "WIN_ROUNDS_TR" gives
    // "Quests/WIN_ROUNDS_TR". A new quest type therefore needs a term of that name.
    return isAboutTrees ? "Quests/HOP_AGAINST_TREES" : "Quests/" + quest.type;
}

// The translated name of the entity that the quest is about.
std::string EntityName(const UserQuest& quest, const Terms& terms) {
    std::string name = quest.metadata ? quest.metadata->entityName : std::string();
    // An entity that isn't found is logged, and its untranslated name stands in for the
    // translation.
    if (const auto item = LocalBuilderItemManager::GetBuilderItem(name))
        return TranslatedName(terms, item->displayName);
    Logger::Error("QuestTexts", "Missing entity for metadata.entityName: " + name);
    return name;
}

struct Count {
    int32_t completed;
    int32_t required;
};

// A sprite tag for rich text. Empty if the item class has no sprite and must be named.
std::string SpriteOf(std::string_view itemClass) {
    // Currencies are tried first, then the two other classes that have a sprite. The empty result
    // makes ConfigureReward() write the class as a word.
    if (const std::optional<CurrencyType> currency = ItemClass::ToCurrencyType(itemClass))
        return CurrencyTypeExtensions::ToSpriteText(*currency);
    if (itemClass == ItemClass::Hint)
        return "<sprite=ui/things/hint>";
    return itemClass == ItemClass::SlowTime ? "<sprite=ui/things/slow_time>" : "";
}

// Steps take precedence over amounts as soon as any are required. With 1 of 3 steps and 200 of 500
// gold, the count is 1 of 3. Both numbers come from the same pair, so they can be compared.
Count CountOf(const UserQuest& quest) {
    return quest.requiredSteps > 0 ? Count{quest.completedSteps, quest.requiredSteps}
                                   : Count{quest.completedAmount, quest.requiredAmount};
}

} // namespace

void ConfigureQuest(Label& label, const UserQuest& quest) {
    constexpr int32_t Milliseconds = 1000;
    label.SetTerm(DescriptionTermOf(quest));
    const bool isTime = quest.type == UserQuest::FinishTime;
    // The amount of a FinishTime quest is in milliseconds and is shown in whole seconds. The
    // division drops the rest, so 45500 becomes 45. This parameter uses requiredAmount even if the
    // progress is counted in steps.
    label.SetParam("AMOUNT",
                   IntExtensions::ToLocaleString(isTime ? quest.requiredAmount / Milliseconds : quest.requiredAmount));
    // Says how many wins the quest takes, because a beginner doesn't know the player level yet.
    if (quest.type == UserQuest::ReachLevel)
        label.SetParam("WINS", IntExtensions::ToLocaleString(CountOf(quest).required));
    // The function keeps its own copy of the quest, so it doesn't depend on the caller's object.
    // It only refers to the terms, which must exist whenever the label calls it.
    if (quest.type == UserQuest::CollideWithItems)
        label.SetParam("ENTITY_NAME", [quest, &terms = MediaOf(label).terms] { return EntityName(quest, terms); });
}

void ConfigureReward(Label& label, const UserQuest::Reward& reward) {
    const Terms& terms = MediaOf(label).terms;
    label.SetTerm(DescriptionTermOf(reward));
    label.SetParam("QUANTITY", IntExtensions::ToLocaleString(reward.quantity));
    // The sprite is markup and needs SetRichParam(). A class without a sprite is written as a
    // word, in the plural only if the quantity is above 1.
    if (const std::string sprite = SpriteOf(reward.itemClass); !sprite.empty())
        label.SetRichParam("ITEM_CLASS", sprite);
    else
        label.SetParam("ITEM_CLASS", [&terms, itemClass = reward.itemClass, isPlural = reward.quantity > 1] {
            return ItemClassExtensions::ToLocalizedString(itemClass, isPlural, terms);
        });
    // Set for any reward with metadata, whatever its item class. The theme is copied into the
    // function, so the reward may be gone when it runs.
    if (reward.metadata)
        label.SetParam("THEME_NAME", [&terms, theme = reward.metadata->theme] {
            return TranslatedName(terms, std::string(ThemeExtensions::ToRealmName(theme)));
        });
    // `mode` points into the constant table GameModes, so the function can keep the pointer.
    if (const GameMode* mode = FindMode(reward))
        label.SetParam("GAME_MODE", [&terms, mode] { return terms.Get(mode->term); });
}

std::string GetThemeIconName(const UserQuest::Reward& reward) {
    // A reward without metadata gets the picture of the forest.
    const Theme theme = reward.metadata ? reward.metadata->theme : Theme::Forest;
    return "ground_" + std::string(ThemeExtensions::ToAssetName(theme));
}

// The first rule that applies wins: the quest's own sprite name, then its reward, then its type,
// then its entity. A quest for picking up gold whose reward is a ring thus shows the ring, not the
// coin.
const Sprite* ToSprite(const Component& part, const UserQuest& quest) {
    const auto card = [&part](const std::string& name) {
        return SpriteAtlasHelper::GetCardSprite(MediaOf(part).sprites, name);
    };
    if (!quest.spriteName.empty())
        return SpriteAtlasHelper::GetIconOrCardSprite(MediaOf(part).sprites, quest.spriteName);
    if (quest.reward.itemClass == ItemClass::Ring)
        return card("ring");
    if (quest.reward.itemClass == ItemClass::Theme)
        return card(GetThemeIconName(quest.reward));
    if (const GameMode* mode = FindMode(quest.reward))
        return FindSprite(part, mode->picture);
    const auto picture = std::ranges::find(PicturesByType, quest.type, [](const auto& entry) { return entry[0]; });
    if (picture != std::end(PicturesByType))
        return FindSprite(part, (*picture)[1]);
    const std::string entity = quest.metadata ? quest.metadata->entityName : "";
    // Tries the plain name first, then the one for the forest: "tree", then "tree_forest". The
    // result is null if neither has a card.
    const Sprite* thing = card(entity);
    return thing ? thing : card(entity + "_forest");
}

float ProgressOf(const UserQuest& quest) {
    const auto [completed, required] = CountOf(quest);
    // A quest that requires nothing counts as complete, which also avoids a division by zero.
    // Otherwise 40 of 50 gives 0.8, and 60 of 50 is limited to 1.
    return required <= 0 ? 1 : std::clamp(static_cast<float>(completed) / static_cast<float>(required), 0.f, 1.f);
}

std::string ProgressText(const UserQuest& quest) {
    const auto [completed, required] = CountOf(quest);
    if (quest.type == UserQuest::FinishTime)
        return {};
    // The completed part is capped, so 60 of 50 reads "50/50".
    return IntExtensions::ToLocaleString(std::min(completed, required)) + "/" + IntExtensions::ToLocaleString(required);
}

} // namespace warren::QuestTexts
