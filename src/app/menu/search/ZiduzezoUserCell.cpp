/*
 * Fills a row with a player's rabbit and name, and opens the player's profile when pressed.
 */
#include "app/menu/search/ZiduzezoUserCell.h"

#include "app/items/ItemSkeletonGraphic.h"
#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/UserExtensions.h"
#include "backend/records/Login.h"
#include "backend/records/UserAppSession.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"

namespace warren {

void ZiduzezoUserCell::Configure(const ZiduzezoUser& user, const std::string& location) {
    ItemSkeletonGraphic::In(*this, "figure").Configure(user.equippedRabbit.value_or(Item{}), "side");
    UserExtensions::ShowUsername(Child<Label>(*this, "Text"), user);
    Button& button = *GetComponent<Button>();
    // Rows are reused for other players, so without this a press would also open the former
    // player's profile.
    button.onClick.Clear();
    // Keeps copies of the id and the location, because the caller's list may be replaced before
    // the press. The event is recorded in the callback, which has the fetched profile, with a
    // location such as "SEARCH" or "FOLLOWERS".
    button.onClick.AddForever([this, id = user.id, location] {
        PulloutMenuExtensions::FetchAndDisplayProfile(*this, id, [location](const GetProfileResponse& profile) {
            UserAppSession::AddButtonPressEvent(
                "USERNAME", {{"location", location}, {"usernameDisplay", profile.user.usernameDisplay}});
        });
    });
}

} // namespace warren
