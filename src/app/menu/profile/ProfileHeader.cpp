/*
 * Fills the top of a profile page: the rabbit, the counts on the tabs and the achievements.
 * Configure comes first, because it stores whether the profile is the current player's own, and
 * the other methods depend on that. On the own profile it also subscribes to changes of the rabbit
 * and of the number of published levels. The page calls UpdateCountTexts again whenever its counts
 * change.
 */
#include "app/menu/profile/ProfileHeader.h"

#include "app/items/NonConsumableItemCardToggle.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "core/IntExtensions.h"
#include "engine/ListenWhileAlive.h"
#include "engine/RecordJson.h"
#include "shell/App.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/ProgressBar.h"

#include <string>

namespace warren {

namespace {

constexpr std::string_view LevelsCount = "levels/number";

// On a low screen, such as a phone held sideways, leaves more space for the tabs: shrinks the stage, or hides it on the
// player's own profile.
void SaveSpace(Element& stage, bool isOwn) {
    constexpr float Low = 640;
    constexpr float LowStage = 64;
    // Heights are those of the canvas root: at 640 nothing changes, while at 390 the stage becomes
    // 64 high on another player's profile and disappears on the own one.
    if (stage.GetCanvas()->Root().Size().y >= Low)
        return;
    stage.Owner().SetActive(!isOwn);
    stage.EditPlace().height = LowStage;
}

} // namespace

void ProfileHeader::OnCreate() {
    _rabbitCard = &Child<Element>(*this, "stage").Owner().AddComponent<NonConsumableItemCardToggle>();
}

void ProfileHeader::Configure(const GetProfileResponse& profile) {
    _rabbitCard->Configure(profile.user.equippedRabbit.value_or(Item{}));
    // Must be set before UpdateCountTexts and SaveSpace, which use it.
    _isOwn = profile.user.id == User::Current().id;
    UpdateCountTexts(profile.userData);
    const auto appData = FromJson<ZBPUserAppData>(profile.userAppData.text);
    // App data that can't be parsed counts as no published levels.
    ShowCount(LevelsCount, appData ? appData->publishedLevelsCount : 0);
    SaveSpace(Child<Element>(*this, "stage"), _isOwn);
    // The events below concern the current player, so on another player's profile they would put
    // the wrong rabbit and count on show.
    if (!_isOwn)
        return;
    _subscriptions.push_back(ListenWhileAlive(*this, UserData::OnEquippedRabbitUpdated(),
                                              [this](const Item& rabbit) { _rabbitCard->Configure(rabbit); }));
    _subscriptions.push_back(
        ListenWhileAlive(*this, AppOf(*this).Client<ZBPRemoteLevelManager>().onPublishedLevelsCountChanged,
                         [this](int32_t count) { ShowCount(LevelsCount, count); }));
}

void ProfileHeader::UpdateCountTexts(const UserData& counts) const {
    // Counts the default rabbit, too, because it is in the list of the player's own items.
    const bool seesDefaultRabbit = _isOwn && counts.itemsCount > 0;
    // On the own profile 5 items show as 6, but 0 stays 0; another player's 5 stays 5. The sum is
    // made in 64 bits, so adding one can't overflow.
    ShowCount("items/number", int64_t{counts.itemsCount} + (seesDefaultRabbit ? 1 : 0));
    ShowCount("followers/number", counts.followersCount);
    ShowCount("following/number", counts.followingCount);
}

void ProfileHeader::ShowAchievements(const GetProfileResponse& profile) const {
    const PlayerLevel& level = profile.level;
    const auto& row = Child<Element>(*this, "level");
    row.Owner().SetActive(true);
    Child<Label>(row, "text").SetParam("LEVEL", IntExtensions::ToLocaleString(level.reached));
    auto& bar = Child<ProgressBar>(row, "progress");
    // A fraction of the wins required: 3 of 4 wins give 0.75. The casts avoid an integer division,
    // which would give 0.
    bar.SetProgress(static_cast<float>(level.wins) / static_cast<float>(level.requiredWins));
    auto& count = Child<Label>(bar, "count");
    count.SetTerm("Pullout/Profile/WINS");
    count.SetParam("WINS", IntExtensions::ToLocaleString(level.wins));
    count.SetParam("REQUIRED", IntExtensions::ToLocaleString(level.requiredWins));
    // Names the level that the wins lead to: a player who has reached level 4 sees 5 here, and 4
    // in the text of the row.
    count.SetParam("LEVEL", IntExtensions::ToLocaleString(int64_t{level.reached} + 1));
    const auto& totals = Child<Element>(*this, "totals");
    totals.Owner().SetActive(true);
    Child<Label>(totals, "won/text").SetParam("COUNT", IntExtensions::ToLocaleString(profile.wonLevelsCount));
    // Another player's gold is left out when there is none, while the current player sees the
    // count even at 0.
    Child<Element>(totals, "found").Owner().SetActive(_isOwn || profile.goldFoundCount > 0);
    Child<Label>(totals, "found/text").SetParam("COUNT", IntExtensions::ToLocaleString(profile.goldFoundCount));
}

void ProfileHeader::ShowCount(std::string_view place, int64_t count) const {
    Child<Label>(*this, place).SetText(IntExtensions::ToLocaleString(count));
}

} // namespace warren
