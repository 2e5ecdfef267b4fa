/*
 * Turns a player's record into the name shown on labels and over rabbits. ToText chooses the
 * words, ToRichTextUsername escapes them and adds colour and badge, and the remaining functions
 * hand that result to a label or to the level's messages.
 */
#include "app/menu/UserExtensions.h"

#include "backend/PlayersLanguage.h"
#include "backend/accounts/GuestName.h"
#include "engine/text/Markup.h"
#include "presentation/messages/LevelMessages.h"
#include "ui/Label.h"

#include <algorithm>
#include <string>

namespace warren::UserExtensions {

namespace {

struct RoleLook {
    DiscordRole role;
    const char* sprite;
    const char* color; // dark enough to read on a card
};

constexpr const char* GuestColor = "#75697A";

constexpr RoleLook RoleLooks[] = {
    {DiscordRole::Royal, "royal", "#A8690A"},
    {DiscordRole::NFTNoble, "nft_noble", "#16799B"},
    {DiscordRole::RoyalGuard, "royal_guard", "#BE3A36"},
    {DiscordRole::Pellmont, "pellmont", "#3F7F2A"},
    {DiscordRole::Wizard, "wizard", "#C2551A"},
};

// Both conditions count: a guest whose name was not made by GuestName keeps it, but still gets the
// guest colour.
bool IsNamelessGuest(const UserInfo& user) {
    return user.confirmedAt.empty() && GuestName::IsMade(user.usernameDisplay);
}

} // namespace

std::string ToText(const UserInfo& user) {
    return IsNamelessGuest(user) ? InPlayersLanguage("Guest") : user.usernameDisplay;
}

std::string ToRichTextUsername(const UserInfo& user) {
    // Escaped before our own tags are added, so that a name containing markup is shown as typed.
    const std::string name = Markup::Escape(ToText(user));
    const auto colored = [](const char* color, const std::string& text) {
        return std::string("<color=") + color + ">" + text + "</color>";
    };
    // A role comes before the guest colour. A wizard called Bun becomes "<color=#C2551A>Bun
    // <sprite=ui/roles/wizard></color>", confirmed or not.
    const auto* look = std::ranges::find(RoleLooks, user.displayRole, &RoleLook::role);
    if (look != std::end(RoleLooks))
        return colored(look->color, name + " <sprite=ui/roles/" + look->sprite + ">");
    return user.confirmedAt.empty() ? colored(GuestColor, name) : name;
}

void ShowUsername(Label& label, const UserInfo& user) {
    label.SetRichText(ToRichTextUsername(user));
}

void ShowUsername(LevelMessages& messages, const LevelEntity& rabbit, const UserInfo& user) {
    const std::string name = ToRichTextUsername(user);
    const MessageDisplay* shown = messages.FindPermanentMessageDisplay(rabbit);
    // Tests the raw name, because the rich text of an empty one can still contain tags. An
    // unchanged sign is left alone, so this may be called repeatedly.
    if (user.usernameDisplay.empty() || (shown && shown->Message() == name))
        return;
    if (MessageDisplay* sign = messages.DisplayPermanentMessage(rabbit, name, false, {}, false))
        sign->isRich = true;
}

void SetUsernameParam(Label& label, const UserInfo& user) {
    label.SetRichParam("USERNAME", ToRichTextUsername(user));
}

} // namespace warren::UserExtensions
