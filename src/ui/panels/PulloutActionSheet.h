#pragma once

#include "ui/keys/KeyListener.h"
#include "ui/panels/DisplayPanel.h"

#include <array>
#include <functional>

namespace warren {

class Button;
class FormNavigation;
class Label;

struct PulloutActionSheetActionSet {
    PlayerAction cancel{"Cancel", {Key::Escape, ControllerControl::Action2}};
    PlayerAction confirm{"Confirm", {Key::Space, ControllerControl::Action3}};
    std::array<PlayerAction*, 2> All() { return {&cancel, &confirm}; }
};

// A sheet that slides up and asks the player before something happens. It has a line of text, an optional preview and
// up to three buttons: the main choice, the alternative, and a small one for rare cases. Uses the template
// "action_sheet". Configure it each time:
//
//     sheet.Configure([this](PulloutActionSheet& asked) { Delete(); asked.Dismiss(); });
//     sheet.Text().SetTerm("DELETE_LEVEL");
//     sheet.Display();
class PulloutActionSheet final : public KeyListener<PulloutActionSheetActionSet> {
public:
    using Callback = std::function<void(PulloutActionSheet&)>;

    Event<PulloutActionSheet&> onDidDismiss;

    static void DismissSheet(PulloutActionSheet& sheet) { sheet.Dismiss(); }

    // Sets what the buttons do. A button without a callback does nothing.
    void Configure(Callback primary, Callback secondary = DismissSheet, Callback tertiary = {});

    void Display(RealSeconds slide = SlideOptions{}.slide);
    // Closes the sheet, and resets its configuration.
    void Dismiss(RealSeconds slide = SlideOptions{}.slide);

    void SetHeaderTextActive(bool isActive) const;
    void SetPrimaryButtonActive(bool isActive) const;
    void SetSecondaryButtonActive(bool isActive) const;
    void SetTertiaryButtonActive(bool isActive) const;
    void SetItemPreviewActive(bool isActive) const;

    Label& Text() const { return *_text; }
    Button& PrimaryButton() const { return *_primary; }
    Button& SecondaryButton() const { return *_secondary; }
    Button& TertiaryButton() const { return *_tertiary; }
    // The place for a picture of the item in question. It is empty at first, and its children are destroyed when the
    // sheet closes.
    SceneObject& ItemPreview() const { return *_itemPreview; }

    void OnCreate() override;
    void OnDisable() override;

private:
    void UpdateActions(PulloutActionSheetActionSet& actions) override;
    void ResetToDefaults();
    void OnHidden();

    Label* _text = nullptr;
    Button* _primary = nullptr;
    Button* _secondary = nullptr;
    Button* _tertiary = nullptr;
    SceneObject* _spacer = nullptr;
    SceneObject* _itemPreview = nullptr;
    DisplayPanel* _sheet = nullptr;

    Callback _onPrimary;
    Callback _onSecondary;
    Callback _onTertiary;
    Ref<SceneObject> _selectedBefore;
};

} // namespace warren
