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

// A row that tells of something, perhaps with a figure or an icon, a price and a button. Made from the template
// "notification_row". It begins empty and is given what it shows.
class NotificationCell final : public CellView {
public:
    // With what the whole row does.
    void Begin(std::string_view term, std::function<void()> onPressed = {});

    void ShowItem(const ItemInfo& item) const;
    void ShowIcon(const Sprite* sprite) const;
    void ShowIcon(std::string_view folderAndName) const;
    void ShowPrice(const Price& price) const;
    // Of the three coins of a level.
    void ShowGoldFound(int32_t count) const;
    void ShowButton(std::string_view term, std::function<void()> onPressed) const;

    // For texts with "{USERNAME}" or "{RABBIT_NAME}".
    void SetUser(const ZiduzezoUser& user) const;
    void SetItemName(const ItemInfo& item);
    // For a text with "{TIME}", which is counted down.
    void SetEnd(const std::string& time);

    Label& Text() const { return *_text; }
    Button& GetButton() const { return *_button; }

    void OnCreate() override;

private:
    Routine CountDown(std::string end);

    Label* _text = nullptr;
    Button* _button = nullptr;
    RoutineHandle _countDown;
    uint32_t _request = 0; // what is heard for an earlier entry is too late
};

} // namespace warren
