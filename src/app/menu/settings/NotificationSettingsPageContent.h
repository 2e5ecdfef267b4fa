#pragma once

#include "app/menu/settings/SettingsPage.h"
#include "backend/records/NotificationType.h"
#include "backend/records/UserData.h"

namespace warren {

// Lets the player choose which notifications to get.
class NotificationSettingsPageContent final : public SettingsPage {
public:
    void OnCreate() override;

private:
    void AddType(const char* term, const char* icon, NotificationType type);
};

} // namespace warren
