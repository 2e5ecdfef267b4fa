#pragma once

#include "engine/Component.h"
#include "ui/InputListener.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace warren {

class Button;
class DisplayPanel;
class Element;
class KingdomProgressDisplay;
class Label;
class WinGains;
struct RealmProgress;

// How far the player has come in a pack, how far it is to its presents, and what he has to spend. Slides in from below.
class PackCard final : public Component, public InputListener {
public:
    // With the level that comes next there.
    void Display(std::string_view nextLevelId);
    // With the level that he has just won: its mark lights up, and his gold grows by what he found.
    void DisplayWin(std::string_view levelId);
    // There is still gold in the level that he has won: the way back to it, with what he has of it.
    void OfferOnceMore(std::string_view levelId, int goldFound, std::function<void()> onPressed);
    // The way that is taken by itself once the time to choose has passed. Gives its name, which is for the caller to
    // set.
    Label& OfferNext(std::function<void()> onPressed);
    void ShowTimeLeft(float share) const; // of all that he has
    // Another one beside it, for whoever wants to.
    Button& OfferWay(std::string_view button) const;
    // Whoever touches it wants to look at it, and goes on by himself.
    bool IsHeld() const { return _ways && _isTouched; }
    // So long he reads it, but not longer than he likes to: he wants to play on. Each reward gets its time, and where
    // he has a choice he can read all of it twice.
    Seconds TimeToRead(bool hasChoice) const;
    void Dismiss() const;
    // After presents, which needed the room.
    void Return() const;

    std::optional<int32_t> goldEarned; // by the win, once the backend has told it

    WinGains& Gains() const { return *_gains; }
    // All that there is to win in a realm, with its gems.
    void ShowEndOf(const RealmProgress& realm);

    void OnCreate() override;
    void OnPointerDown(const PointerEvent&) override { _isTouched = true; }

private:
    void Show(std::string_view levelId);
    void ShowPresents() const;
    Routine Celebrate(std::string levelId);

    std::string _packId;
    DisplayPanel* _panel = nullptr;
    KingdomProgressDisplay* _levels = nullptr;
    WinGains* _gains = nullptr;
    Element* _ways = nullptr; // once he may go on
    bool _isTouched = false;
};

} // namespace warren
