#pragma once

#include "app/menu/settings/SettingsPage.h"

namespace warren {

// Who may watch the player, and what he has agreed to.
class PrivacyPageContent final : public SettingsPage {
public:
    // Who isn't logged in, or plays alone, may find nothing there.
    static bool IsNeeded();
    // What the player has agreed to.
    static bool HasDocuments();

    void OnCreate() override;

private:
    // Unless the game has no such document.
    void AddDocument(const char* term, const char* icon, const char* event, const std::string& address);
};

} // namespace warren
