#include "shell/start/CommunityInvitation.h"

#include "backend/accounts/UserPreferences.h"
#include "backend/records/UserData.h"
#include "shell/modals/SystemModals.h"

namespace warren {

namespace {

constexpr int SessionsBeforeInvitation = 3;

// Whether it is time to; it is so only once.
bool TakeInvitation() {
    Preferences file;
    UserPreferences preferences(file);
    const bool isInvited = User::Current().discordId.empty() &&
                           ZBPUserAppData::Current().sessionCount >= SessionsBeforeInvitation &&
                           !preferences.HasSeen(UserPreferences::Seen::DiscordModal);
    if (isInvited)
        preferences.SetSeen(UserPreferences::Seen::DiscordModal);
    return isInvited;
}

} // namespace

Routine InviteToCommunity(const SystemModals& modals, std::string address) {
    if (address.empty() || !TakeInvitation())
        co_return;
    Modal& modal = modals.Displayer().Create("DiscordModal");
    modal.onActionButtonPressed.AddForever([&modal, address] { MediaOf(modal).openAddress(address); });
    modals.Displayer().DisplayModal(modal);
    const Ref<Modal> shown = &modal;
    while (shown)
        co_await NextFrame();
}

} // namespace warren
