#pragma once

#include "app/menu/settings/SettingsPage.h"
#include "engine/Event.h"

namespace warren {

struct PulloutPageData;

// The pages and actions for the player's account. Guests are invited to create one.
class AccountPageContent final : public SettingsPage {
public:
    void OnCreate() override;

private:
    void AddPage(const char* term, const char* icon, const PulloutPageData* page);
    void AddPendingLogin();
    void AddGuestRow(const char* term, const char* icon, const PulloutPageData* page);
    void AddWallet();
    void OnDisconnectWalletPressed();
    Routine Disconnect();
    Routine FetchWallet();
    void Reload() const;

    Subscription _resumed;
};

} // namespace warren
