/*
 * Checks how a player's age is estimated, how names of other players are remembered, and that
 * preferences last from one Preferences object to the next through their file.
 */
#include "backend/records/User.h"
#include "backend/accounts/UserPreferences.h"
#include "engine/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

TEST(UserTest, APlayerOfUnknownAgeIsAChild) {
    const DateTime now = *DateTimeExtensions::FromISO8601String("2026-06-01T00:00:00Z");
    User user;
    user.signUpAge = 14;
    // The age at sign-up says nothing without the date it belongs to, so the player still counts
    // as a child.
    EXPECT_TRUE(user.IsChild(now));
    user.confirmedAt = "2023-05-01T00:00:00Z";
    // 14 years on 2023-05-01 and three full years until 2026-06-01 make 17.
    EXPECT_EQ(user.EstimatedAge(now), 17);
    EXPECT_FALSE(user.IsChild(now));
}

TEST(UserTest, NamesOfOtherPlayersAreCached) {
    EXPECT_EQ(UserInfo::GetUserInfo("7").usernameDisplay, "Anonymous");
    OrderedMap<UserInfo> heard;
    heard["7"].usernameDisplay = "Ada";
    // The names are kept in static state, so "7" stays known as Ada after this test.
    UserInfo::MergeUserInfo(heard);
    EXPECT_EQ(UserInfo::GetUserInfo("7").usernameDisplay, "Ada");
}

TEST(UserPreferencesTest, AreKeptUntilTheyAreReset) {
    const TemporaryFolder folder;
    const auto file = folder.Path() / "preferences.json";
    {
        // The block ends these objects before the file is opened again, so the values checked
        // below must come from the file.
        Preferences preferences(file);
        UserPreferences user(preferences);
        EXPECT_FALSE(user.HasSeen(UserPreferences::Seen::RateModal));
        user.SetSeen(UserPreferences::Seen::RateModal);
        user.SetLocalLanguageCode("de");
    }
    Preferences preferences(file);
    UserPreferences user(preferences);
    EXPECT_TRUE(user.HasSeen(UserPreferences::Seen::RateModal));
    EXPECT_FALSE(user.HasSeen(UserPreferences::Seen::DiscordModal));
    EXPECT_EQ(user.LocalLanguageCode(), "de");
    EXPECT_TRUE(user.RememberHint("Guard/CHASES"));
    EXPECT_TRUE(user.RememberHint("Guard"));
    // Only the first call for a hint returns true, and "Guard" doesn't count as "Guard/CHASES".
    // ResetPrefs makes the hint new again.
    EXPECT_FALSE(user.RememberHint("Guard/CHASES"));
    user.ResetPrefs();
    EXPECT_FALSE(user.HasSeen(UserPreferences::Seen::RateModal));
    EXPECT_TRUE(user.RememberHint("Guard/CHASES"));
}

} // namespace
} // namespace warren
