#pragma once

#include "backend/records/Item.h"
#include "backend/records/User.h"
#include "engine/Routine.h"
#include "level/Price.h"
#include "ui/ScrollList.h"

#include <functional>
#include <string>
#include <string_view>

namespace warren {

class Button;
class Label;
struct Sprite;

// A row with a text, and optionally a figure, an icon, a price and a button. Made from the template "notification_row".
// Call Begin() first, then a function for each part that the row needs.
class NotificationCell final : public CellView {
public:
    // Clears the row and sets its text. `onPressed` is called when the player presses the row, but not its button.
    void Begin(std::string_view term, std::function<void()> onPressed = {});

    void ShowItem(const ItemInfo& item) const;
    void ShowIcon(const Sprite* sprite) const;
    void ShowIcon(std::string_view folderAndName) const;
    void ShowPrice(const Price& price) const;
    // Shows how many of the three coins of a level the player has found.
    void ShowGoldFound(int32_t count) const;
    void ShowButton(std::string_view term, std::function<void()> onPressed) const;

    // Replace "{USERNAME}" and "{RABBIT_NAME}" in the text.
    void SetUser(const ZiduzezoUser& user) const;
    void SetItemName(const ItemInfo& item);
    // Replaces "{TIME}" in the text by a countdown. `time` is in ISO 8601.
    void SetEnd(const std::string& time);

    Label& Text() const { return *_text; }
    Button& GetButton() const { return *_button; }

    void OnCreate() override;

private:
    Routine CountDown(std::string end);

    Label* _text = nullptr;
    Button* _button = nullptr;
    RoutineHandle _countDown;
    uint32_t _request = 0; // number of the latest request; responses to earlier ones are ignored
};

} // namespace warren
