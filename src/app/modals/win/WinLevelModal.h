#pragma once

#include "backend/records/UserLevelData.h"
#include "level/Price.h"
#include "ui/panels/ModalDisplayer.h"

#include <functional>
#include <optional>
#include <vector>

namespace warren {

struct Level;
class Button;
class GoldFoundGraphic;
class TipToggle;
class Toggle;
class ToggleGroup;

// Shown after a win: the gold that was found, votes for the level, and a tip for its builder.
//
//     auto& modal = Modals().Create<WinLevelModal>("WinLevelModal");
//     modal.Configure(level, LevelData().userLevelData, {.next = [this] { LoadNextLevel(); }, ...});
//     Modals().DisplayModal(modal);
//
// The modal stays open until the caller dismisses it: Escape only raises `onCloseButtonPressed`. Until then the
// player's choices can be read.
class WinLevelModal final : public Modal {
public:
    struct Actions {
        std::function<void()> next; // if empty, the button is hidden; otherwise all keys that confirm press it
        std::function<void()> restart;
        std::function<void()> kingdom;
        std::function<void()> upgrades;
        std::function<void()> market;
        std::function<void()> copyLink;
    };

    struct Choices {
        int rating = 0; // -1, 0 or 1
        std::optional<Price> builderTip;
    };

    void Configure(const Level& level, const std::optional<UserLevelData>& userLevelData, Actions actions);

    Event<> onChoice; // raised when the player changes the vote or the tip

    Choices CurrentChoices() const { return {CurrentRating(), CurrentBuilderTip()}; }
    void SetChoices(const Choices& choices);

    int CurrentRating() const;
    void SetRating(int rating);
    std::optional<Price> CurrentBuilderTip() const;
    void SetHasTipped(bool hasTipped);

    Button& LinkButton() const { return *_link; }
    Toggle& UpVoteToggle() const { return *_upVote; }
    Toggle& DownVoteToggle() const { return *_downVote; }

    void OnCreate() override;
    void OnStart() override;

private:
    Routine PlayGoldFoundAnimations(int count);
    void SetAction(std::string_view button, std::function<void()> action);
    void SetTippingEnabled(bool isEnabled);

    Button* _link = nullptr;
    Toggle* _upVote = nullptr;
    Toggle* _downVote = nullptr;
    ToggleGroup* _tips = nullptr;
    std::vector<TipToggle*> _tipToggles;
    std::vector<GoldFoundGraphic*> _golds;
    int _goldCount = 0;
};

} // namespace warren
