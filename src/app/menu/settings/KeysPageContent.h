#pragma once

#include "app/menu/settings/SettingsPage.h"

#include <string>
#include <string_view>

namespace warren {

enum class Key : uint16_t;

// Lets the player change the keys of the game. After a press on a row, the next key is assigned to its action. Escape
// cancels, and so does any button of a controller, because its player may have no keyboard.
class KeysPageContent final : public SettingsPage {
public:
    void OnCreate() override;
    void OnDisable() override;
    void Update() override;

private:
    void AddAction(std::string_view name, const char* term, const char* icon);
    void Await(std::string_view action);
    void CaptureKeyFor(std::string_view action);
    void OnKeyPressed(Key key);

    std::string _awaited; // the action that waits for its key, or empty
};

} // namespace warren
