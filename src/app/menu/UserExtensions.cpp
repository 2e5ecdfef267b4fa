#include "app/menu/UserExtensions.h"

#include "engine/text/Markup.h"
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

constexpr RoleLook RoleLooks[] = {
    {DiscordRole::Royal, "royal", "#A8690A"},
    {DiscordRole::NFTNoble, "nft_noble", "#16799B"},
    {DiscordRole::RoyalGuard, "royal_guard", "#BE3A36"},
    {DiscordRole::Pellmont, "pellmont", "#3F7F2A"},
    {DiscordRole::Wizard, "wizard", "#C2551A"},
};

// Empty for everybody else.
std::string ToRichTextUsername(const UserInfo& user) {
    const auto* look = std::ranges::find(RoleLooks, user.displayRole, &RoleLook::role);
    return look == std::end(RoleLooks)
               ? std::string()
               : std::string("<color=") + look->color + ">" + Markup::Escape(user.usernameDisplay) +
                     " <sprite=ui/roles/" + look->sprite + "></color>";
}

} // namespace

void ShowUsername(Label& label, const UserInfo& user) {
    if (const std::string name = ToRichTextUsername(user); !name.empty())
        label.SetRichText(name);
    else
        label.SetText(user.usernameDisplay);
}

void SetUsernameParam(Label& label, const UserInfo& user) {
    if (const std::string name = ToRichTextUsername(user); !name.empty())
        label.SetRichParam("USERNAME", name);
    else
        label.SetParam("USERNAME", user.usernameDisplay);
}

} // namespace warren::UserExtensions
