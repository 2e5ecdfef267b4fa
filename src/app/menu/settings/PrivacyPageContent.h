#pragma once

#include "app/menu/settings/SettingsPage.h"

namespace warren {

// Lets the player choose whether others may watch their rounds, and links to the legal documents.
class PrivacyPageContent final : public SettingsPage {
public:
    // Whether the page has any rows. It may have none if the player isn't logged in, or plays alone.
    static bool IsNeeded();
    // Whether there is a privacy policy or terms of service.
    static bool HasDocuments();

    void OnCreate() override;

private:
    // Does nothing if the address is empty.
    void AddDocument(const char* term, const char* icon, const char* event, const std::string& address);
};

} // namespace warren
