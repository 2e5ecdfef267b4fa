/*
 * Builds modals from a name and an optional sample name, so that a tool can draw them without a
 * game that led there. A table maps the name of a modal to a function, which picks sample data,
 * mostly JSON text, creates the modal through the displayer and configures it. Modals outside the
 * table are created by name and only get a few text parameters. Nothing here displays a modal: the
 * caller passes the returned reference on to do that.
 */
#include "SampleModals.h"

#include "app/modals/encounter/EncounterOfferModal.h"
#include "app/modals/forfeit/ForfeitRewardModal.h"
#include "app/modals/quests/QuestsModal.h"
#include "app/modals/raffle/RabbitRaffleModal.h"
#include "app/modals/rewards/RewardModal.h"
#include "app/modals/win/KingdomCompleteModal.h"
#include "app/modals/win/WinLevelModal.h"
#include "backend/records/User.h"
#include "core/DateTimeExtensions.h"
#include "engine/RecordJson.h"
#include "level/Level.h"
#include "ui/Label.h"

#include <algorithm>
#include <chrono>
#include <map>
#include <utility>

namespace warren {

namespace {

using Contents = std::map<std::string, std::string>;

// An unlisted name gives a default T, which is how "empty" works without an entry of its own. A
// misspelt sample name therefore also looks like "empty" and reports nothing. Each listed text
// must parse as T, because the result is dereferenced unchecked.
template<class T> T Read(const Contents& contents, const std::string& name) {
    const auto content = contents.find(name);
    return content == contents.end() ? T() : *FromJson<T>(content->second);
}

// Counts from the present, so that the time still lies ahead whenever the tool runs. A fixed date
// within the JSON would pass at some point.
std::string Soon() {
    return DateTimeExtensions::ToISO8601String(std::chrono::system_clock::now() + std::chrono::hours(26));
}

Modal& MakeQuests(ModalDisplayer& displayer, const std::string& content) {
    // In these samples, a quest whose completedAmount has reached its requiredAmount has state 3,
    // such as 12 of 12, and an unfinished one has state 1, such as 12 of 13. Keep the two in step
    // when adding quests.
    static const Contents Samples = {
        {"one", R"({"userQuests": [{"id": "1", "type": "PICKUP_GOLD", "completedAmount": 3, "requiredAmount": 10,
                                    "state": 1, "reward": {"itemClass": "gem", "quantity": 1}}]})"},
        {"level", R"({"userQuests": [
            {"id": "1", "type": "REACH_LEVEL", "completedAmount": 12, "requiredAmount": 13, "state": 1,
             "reward": {"itemClass": "gem", "quantity": 2}},
            {"id": "2", "type": "REACH_LEVEL", "completedAmount": 12, "requiredAmount": 12, "state": 3,
             "reward": {"itemClass": "gem", "quantity": 2}}]})"},
        {"full", R"({"userQuests": [
            {"id": "1", "type": "PICKUP_GOLD", "completedAmount": 10, "requiredAmount": 10, "state": 3,
             "reward": {"itemClass": "gold", "quantity": 1250}},
            {"id": "2", "type": "COLLIDE_WITH_ITEMS", "completedAmount": 2, "requiredAmount": 5, "state": 1,
             "reward": {"itemClass": "slowtime", "quantity": 2}, "metadata": {"entityName": "tree"}},
            {"id": "3", "type": "REACH_TOTAL_DISTANCE", "completedAmount": 830, "requiredAmount": 2000, "state": 1,
             "reward": {"itemClass": "encounter", "quantity": 1}},
            {"id": "4", "type": "FINISH_TIME", "completedAmount": 0, "requiredAmount": 30000, "state": 1,
             "reward": {"itemClass": "hint", "quantity": 3}},
            {"id": "5", "type": "SLIDE_ICE", "completedAmount": 0, "requiredAmount": 50, "state": 1, "isRoyal": true,
             "isSample": true, "reward": {"itemClass": "gem", "quantity": 20}}], "levelUpInfo": {"levelReached": 12}})"}};
    auto& modal = displayer.Create<QuestsModal>("QuestsModal");
    auto quests = Read<GetUserQuestsResponse>(Samples, content);
    // Set after reading, because the samples leave it out. This way "empty" has a next quest too.
    quests.nextQuestAt = Soon();
    modal.Configure(quests);
    return modal;
}

// Each sample is a JSON array, so an unlisted name gives an empty list of rewards. Rabbits and
// rings stand under "itemInfo" with a skin, while things that are counted stand under
// "inventoryItem" with their number in "initialUses".
Modal& MakeRewards(ModalDisplayer& displayer, const std::string& content) {
    static const Contents Samples = {
        {"one", R"([{"itemInfo": {"itemClass": "rabbit", "skinName": "nimbus", "numberId": 12}}])"},
        {"ring", R"([{"itemInfo": {"itemClass": "ring", "skinName": "stardust"}}])"},
        {"gold", R"([{"inventoryItem": {"itemClass": "gold", "initialUses": 1250}}])"},
        {"two", R"([{"inventoryItem": {"itemClass": "gem", "initialUses": 5}},
                    {"itemInfo": {"itemClass": "ring", "skinName": "stardust"}}])"},
        {"full", R"([{"itemInfo": {"itemClass": "rabbit", "skinName": "captain", "numberId": 1234}},
                     {"itemInfo": {"itemClass": "ring", "skinName": "melody"}},
                     {"inventoryItem": {"itemClass": "gold", "initialUses": 12500}},
                     {"inventoryItem": {"itemClass": "gem", "initialUses": 5}},
                     {"inventoryItem": {"itemClass": "hint", "initialUses": 3}},
                     {"inventoryItem": {"itemClass": "slowtime", "initialUses": 2}}])"}};
    auto& modal = displayer.Create<RewardModal>("RewardModal");
    modal.Configure(Read<std::vector<InventoryRewards::Reward>>(Samples, content), {});
    return modal;
}

Modal& MakeRaffle(ModalDisplayer& displayer, const std::string& content) {
    static const Contents Samples = {
        {"one", R"({"prizes": [{"inventoryItem": {"itemClass": "rabbit", "sourceInfo": {"skinName": "aurelia"}}}],
                    "userEntries": [{"user": "me", "tickets": 1}, {"user": "ada", "tickets": 7}]})"},
        {"full", R"({"prizes": [{"inventoryItem": {"itemClass": "rabbit", "sourceInfo": {"skinName": "aurelia"}}},
                                {"inventoryItem": {"itemClass": "rabbit", "sourceInfo": {"skinName": "captain"}}},
                                {"inventoryItem": {"itemClass": "rabbit", "sourceInfo": {"skinName": "merlin"}}},
                                {"inventoryItem": {"itemClass": "ring", "sourceInfo": {"skinName": "stardust"}}},
                                {"inventoryItem": {"itemClass": "ring", "sourceInfo": {"skinName": "melody"}}}],
                     "userEntries": [{"user": "me", "tickets": 14}, {"user": "ada", "tickets": 12345}]})"}};
    auto raffle = Read<Raffle>(Samples, content);
    raffle.endAt = Soon();
    // The id of the current player is only known at run time, so the samples write "me" in its
    // place. In "full", the entry with 14 tickets becomes the player's, and "ada" stays as it is.
    for (Raffle::UserEntry& entry : raffle.userEntries)
        entry.user = entry.user == "me" ? User::Current().id : entry.user;
    auto& modal = displayer.Create<RabbitRaffleModal>("RabbitRaffleModal");
    modal.Configure(raffle);
    return modal;
}

Modal& MakeWin(ModalDisplayer& displayer, const std::string& content) {
    // As bits, the mask 2 is 010 and marks one piece, while 7 is 111 and marks three.
    static const Contents Samples = {{"one", R"({"goldFoundMask": 2})"},
                                     {"full", R"({"goldFoundMask": 7, "rating": 1, "builderTip": 5})"}};
    Level level;
    // The level doesn't come from the samples, so even "empty" has a name and an owner. Only
    // "full" gets the long name.
    level.name = content == "full" ? "The Long Way Round the Frozen Lake" : "Tiny";
    level.owner.text = R"({"id": "ada", "username": "ada", "usernameDisplay": "Ada"})";
    auto& modal = displayer.Create<WinLevelModal>("WinLevelModal");
    const auto nothing = [] {};
    // One callback that does nothing stands in for all six that the modal takes.
    modal.Configure(level, Read<UserLevelData>(Samples, content),
                    {nothing, nothing, nothing, nothing, nothing, nothing});
    return modal;
}

// Ignores the sample name. The parameter is only there to fit the function type in Makers.
Modal& MakeKingdomComplete(ModalDisplayer& displayer, const std::string&) {
    return displayer.Create<KingdomCompleteModal>("KingdomCompleteModal");
}

Modal& MakeForfeit(ModalDisplayer& displayer, const std::string& content) {
    auto& modal = displayer.Create<ForfeitRewardModal>("ForfeitRewardModal");
    // Only "full" passes a first callback that can be called; otherwise it is an empty
    // std::function. Naming that type on one side lets the lambda on the other convert to it, as
    // both branches need a common type.
    modal.Configure(content == "full" ? [] {} : std::function<void()>(), [] {});
    return modal;
}

// T can't be deduced from the arguments, so callers name it. The offer must be valid JSON, as in
// Read().
template<class T> Modal& MakeOffer(ModalDisplayer& displayer, const std::string& name, const std::string& offer) {
    auto& modal = displayer.Create<T>(name);
    modal.Configure(*FromJson<Encounter::Offer>(offer));
    return modal;
}

// Only "full" differs, with a limited supply and a second product at another currency. "empty" and
// "one" give the same plain offer, because an offer always needs something to sell.
Modal& MakeRabbitOffer(ModalDisplayer& displayer, const std::string& content) {
    return MakeOffer<EncounterRabbitOfferModal>(
        displayer, "EncounterRabbitOfferModal",
        content == "full" ? R"({"itemClass": "rabbit", "skinName": "nimbus", "rarity": 4, "remainingSupply": 12,
                                "storeProduct": {"itemClass": "rabbit", "price": 1200, "currencyType": 3},
                                "secondaryStoreProduct": {"itemClass": "rabbit", "price": 60, "currencyType": 2}})"
                          : R"({"itemClass": "rabbit", "skinName": "clover", "rarity": 0,
                                "storeProduct": {"itemClass": "rabbit", "price": 120, "currencyType": 3}})");
}

Modal& MakeRingOffer(ModalDisplayer& displayer, const std::string&) {
    return MakeOffer<EncounterRingOfferModal>(displayer, "EncounterRingOfferModal",
                                              R"({"itemClass": "ring", "skinName": "stardust", "rarity": 3,
            "storeProduct": {"itemClass": "ring", "price": 300, "currencyType": 3}})");
}

// The key is the part of the name before the colon. A new function with sample data has no effect
// until it is listed here.
constexpr std::pair<std::string_view, Modal& (*)(ModalDisplayer&, const std::string&)> Makers[] = {
    {"QuestsModal", MakeQuests},
    {"RewardModal", MakeRewards},
    {"RabbitRaffleModal", MakeRaffle},
    {"WinLevelModal", MakeWin},
    {"KingdomCompleteModal", MakeKingdomComplete},
    {"ForfeitRewardModal", MakeForfeit},
    {"EncounterRabbitOfferModal", MakeRabbitOffer},
    {"EncounterRingOfferModal", MakeRingOffer},
};

} // namespace

Modal& MakeSampleModal(ModalDisplayer& displayer, const std::string& name) {
    // Without a colon, find() returns npos, which min() cuts down to the length.
    // "RewardModal:full" gives 11 and the content "full"; "RewardModal" also gives 11, but that is
    // its whole length, so the content is "empty".
    const size_t end = std::min(name.find(':'), name.size());
    const std::string content = end < name.size() ? name.substr(end + 1) : "empty";
    for (const auto& [modal, make] : Makers) {
        if (modal == name.substr(0, end))
            return make(displayer, content);
    }
    // Reached by modals without an entry above. Both parameters are set on whichever modal it is,
    // since its texts aren't known here.
    Modal& modal = displayer.Create(name);
    modal.HeaderText().SetParam("COUNT", "3");
    modal.DescriptionText().SetParam("PLACE", "/home/ada/.local/share/warren");
    return modal;
}

} // namespace warren
