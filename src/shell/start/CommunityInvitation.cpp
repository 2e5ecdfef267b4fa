/*
 * Shows a message that leads to the community's chat, if the player qualifies, and then waits
 * until it is closed. TakeInvitation decides and remembers in one step, and DressMascot loads the
 * figure's skin while the message is already usable.
 */
#include "shell/start/CommunityInvitation.h"

#include "backend/accounts/UserPreferences.h"
#include "backend/records/UserData.h"
#include "presentation/Media.h"
#include "shell/App.h"
#include "shell/Program.h"
#include "shell/modals/SystemModals.h"
#include "ui/Child.h"
#include "ui/RigPicture.h"

namespace warren {

namespace {

constexpr int SessionsBeforeInvitation = 3;

// Whether to invite the player now. Returns true only once.
bool TakeInvitation() {
    Preferences file;
    UserPreferences preferences(file);
    // All three conditions must hold. With no chat account linked and the message not seen yet, a
    // session count of 2 isn't enough, but 3 is.
    const bool isInvited = User::Current().discordId.empty() &&
                           ZBPUserAppData::Current().sessionCount >= SessionsBeforeInvitation &&
                           !preferences.HasSeen(UserPreferences::Seen::DiscordModal);
    if (isInvited)
        preferences.SetSeen(UserPreferences::Seen::DiscordModal);
    return isInvited;
}

void DressMascot(Modal& modal) {
    auto& figure = Child<RigPicture>(modal, "figure");
    Media& media = AppOf(modal).GetProgram().GetMedia();
    if (figure.Data())
        media.skins.GetSkinAsync(*media.remoteArt, *figure.Data(), "wumpus", "",
                                 [figure = Ref(&figure)](const RigSkin& skin) {
                                     // The skin may arrive after the message has been closed, and
                                     // then the reference is null.
                                     if (figure)
                                         figure->Wear(skin);
                                 });
}

} // namespace

Routine InviteToCommunity(const SystemModals& modals, std::string address) {
    // The address is tested first, so that an empty one doesn't use up the only invitation.
    if (address.empty() || !TakeInvitation())
        co_return;
    Modal& modal = modals.Displayer().Create("DiscordModal");
    DressMascot(modal);
    modal.onActionButtonPressed.AddForever([&modal, address] { MediaOf(modal).openAddress(address); });
    modals.Displayer().DisplayModal(modal);
    // This reference becomes null when the message is destroyed, which ends the loop. A plain
    // pointer wouldn't show that.
    const Ref<Modal> shown = &modal;
    while (shown)
        co_await NextFrame();
}

} // namespace warren
