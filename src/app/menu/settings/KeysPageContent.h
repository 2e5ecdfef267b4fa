#pragma once

#include "app/menu/settings/SettingsPage.h"

#include <string>
#include <string_view>

namespace warren {

enum class Key : uint16_t;

// The keys with which one plays. A row waits for the next key once it is pressed; Escape leaves it as it was,
// and so does a controller, whose player may have no keys at all.
class KeysPageContent final : public SettingsPage {
public:
    void OnCreate() override;
    void OnDisable() override;
    void Update() override;

private:
    void AddAction(std::string_view name, const char* term, const char* icon);
    void Await(std::string_view action);
    void HearKeysFor(std::string_view action);
    void OnKeyPressed(Key key);

    std::string _awaited; // the action that waits for its key, or empty
};

} // namespace warren
