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

// Asks before something happens: a sheet that slides up from below, with a line of text, something to look at and up to
// three buttons. What is wanted most comes first; the third is small and apart, for what is rare. Made from the
// template "action_sheet"; it is configured anew each time:
//
//     sheet.Configure([this](PulloutActionSheet& asked) { Delete(); asked.Dismiss(); });
//     sheet.Text().SetTerm("DELETE_LEVEL");
//     sheet.Display();
class PulloutActionSheet final : public KeyListener<PulloutActionSheetActionSet> {
public:
    using Callback = std::function<void(PulloutActionSheet&)>;

    Event<PulloutActionSheet&> onDidDismiss;

    static void DismissSheet(PulloutActionSheet& sheet) { sheet.Dismiss(); }

    // What the buttons do. Without a callback a button does nothing.
    void Configure(Callback primary, Callback secondary = DismissSheet, Callback tertiary = {});

    void Display(RealSeconds slide = SlideOptions{}.slide);
    // It forgets what it was configured for.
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
    SceneObject& ItemPreview() const { return *_itemPreview; } // empty; what is put into it goes with the next reset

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
