/*
 * Walks through a chain of panels by keys, controller, mouse and finger: a button opens a sheet,
 * the sheet's first button opens a modal, and the modal's action closes both. The handlers append
 * words to one string, so "ask sure deleted " shows that the steps ran once and in order. An
 * opened panel takes over the input, and closing it gives input and selection back to the one
 * behind. Tests either wait for animations to end or act in the middle of them. Others cover
 * toasts, bubbles, activity guards and the quit bar.
 */
#include "GraphicsDriver.h"
#include "core/Ancestors.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/GraphicExtensions.h"
#include "ui/Label.h"
#include "ui/WorkedInterface.h"
#include "ui/keys/FormNavigation.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/panels/ActivityView.h"
#include "ui/panels/ModalDisplayer.h"
#include "ui/panels/NotificationPanel.h"
#include "ui/panels/PCQuitNavBar.h"
#include "ui/panels/PulloutActionSheet.h"
#include "ui/panels/UIMessage.h"

#include <thread>

namespace warren {
namespace {

// A panel with a button that opens a sheet, whose first button opens a modal.
struct PanelsTest : WorkedInterface {
    // Not owned here, and null until OpenAll has run; tests that call Open themselves must get
    // their own objects from the canvas.
    DisplayPanel* panel = nullptr;
    PulloutActionSheet* sheet = nullptr;
    ModalDisplayer* modals = nullptr;
    std::string heard;

    // Makes the objects, connects the handlers, then displays the panel and waits, so that a test
    // starts with the panel at rest and its key layer active.
    void OpenAll() {
        Read(R"({"test_panel": {
            "style": "panel", "Picture": {}, "DisplayPanel": {"displayDirection": "South"}, "FormNavigation": {},
            "Element": {"y": "Top", "height": 120}, "Column": {},
            "children": {"delete": {"is": "button", "children": {"text": {"Label": {"text": "Delete"}}}}}}})");
        Open();
        panel = canvas->Make("test_panel").GetComponent<DisplayPanel>();
        // Must be the layer that is activated below, or keys wouldn't reach the panel.
        panel->GetComponent<FormNavigation>()->keyListenerLayer = KeyListenerLayer::PulloutMenu;
        sheet = canvas->Make("action_sheet").GetComponent<PulloutActionSheet>();
        modals = canvas->Make("modal_displayer").GetComponent<ModalDisplayer>();
        canvas->Make("selection_pointer");
        keys->SetActiveKeyListenerLayer(KeyListenerLayer::PulloutMenu, true);

        panel->GetComponent<FormNavigation>()->onBackPressed.AddForever([this] { heard += "panel back "; });
        Child<Button>(*panel, "delete").onClick.AddForever([this] {
            heard += "ask ";
            // Configure comes before the texts because it resets the look of the sheet for a new
            // question. The callback runs when the first button is pressed.
            sheet->Configure([this](PulloutActionSheet&) { OpenModal(); });
            sheet->Text().SetText("Delete \"Hop\"?");
            Child<Label>(sheet->PrimaryButton(), "text").SetText("Delete");
            sheet->Display();
        });
        panel->Display();
        Wait();
    }
    void OpenModal() {
        heard += "sure ";
        Modal& modal = modals->Create("modal");
        modal.HeaderText().SetText("Really?");
        modal.DescriptionText().SetText("Nobody can bring it back.");
        Child<Label>(modal.ActionButton(), "text").SetText("Delete it");
        modal.onActionButtonPressed.AddForever([this] {
            heard += "deleted ";
            // Closes from front to back. Both may still be moving when this returns, so tests wait
            // before they check the result.
            modals->DismissModal();
            sheet->Dismiss();
        });
        modals->DisplayModal(modal);
    }
    // Needs a displayed modal, because DisplayedModal gives null when there is none.
    const Button& ModalButton() const { return modals->DisplayedModal()->ActionButton(); }

    // Compares the whole string, so the chain must have run exactly once since heard was last
    // empty. Tests that try a step twice reset heard first.
    void ExpectAllClosedAgain() {
        EXPECT_EQ(heard, "ask sure deleted ");
        EXPECT_FALSE(modals->DisplayedModal());
        EXPECT_FALSE(sheet->Owner().IsActive());
        EXPECT_EQ(keys->CurrentActiveLayer(), KeyListenerLayer::PulloutMenu);
        EXPECT_TRUE(panel->IsDisplayedOrDisplaying());
    }
};

TEST_F(PanelsTest, NestedPanelsCanBeUsedByKeys) {
    OpenAll();
    PressKey(SDL_SCANCODE_DOWN);
    EXPECT_EQ(SelectedName(), "delete");
    PressKey(SDL_SCANCODE_RETURN);
    Wait();
    EXPECT_EQ(SelectedName(), "primary");
    PressKey(SDL_SCANCODE_DOWN);
    EXPECT_EQ(SelectedName(), "secondary");
    // Goes back to the first button, since Return presses the selected one.
    PressKey(SDL_SCANCODE_UP);
    PressKey(SDL_SCANCODE_RETURN);
    Wait();
    EXPECT_EQ(SelectedName(), "action");

    // Backspace does nothing in a modal, while Escape closes it. On the panel at the back,
    // Backspace does count, as "panel back " shows further down.
    PressKey(SDL_SCANCODE_BACKSPACE);
    Wait();
    EXPECT_TRUE(modals->DisplayedModal());
    PressKey(SDL_SCANCODE_ESCAPE);
    Wait();
    EXPECT_FALSE(modals->DisplayedModal());
    EXPECT_TRUE(sheet->Owner().IsActive()) << "one key press must close only the modal";
    // The sheet gets back the selection it had before the modal opened, and below, the panel does
    // so after the sheet.
    EXPECT_EQ(SelectedName(), "primary");
    PressKey(SDL_SCANCODE_ESCAPE);
    Wait();
    EXPECT_FALSE(sheet->Owner().IsActive());
    EXPECT_EQ(SelectedName(), "delete");
    EXPECT_EQ(heard, "ask sure ");
    PressKey(SDL_SCANCODE_BACKSPACE);
    EXPECT_EQ(heard, "ask sure panel back ");

    heard.clear();
    PressKey(SDL_SCANCODE_RETURN);
    Wait();
    PressKey(SDL_SCANCODE_SPACE);
    PressKey(SDL_SCANCODE_SPACE); // presses the button of the modal while the modal is still appearing
    Wait();
    ExpectAllClosedAgain();
}

TEST_F(PanelsTest, InputDuringAClosingModalReachesWhatIsBehind) {
    OpenAll();
    // Replaces the handler from OpenAll, which would open the sheet and cover the panel.
    Child<Button>(*panel, "delete").onClick.Clear();
    Child<Button>(*panel, "delete").onClick.AddForever([this] { heard += "delete "; });
    // Runs a single frame after the dismissal, so the modal is still closing when the next input
    // arrives. With an empty completion, the panel behind gets that input.
    const auto leave = [this](ModalDisplayer::Completion completion = {}) {
        modals->DisplayModal(modals->Create("modal"));
        Wait();
        modals->DismissModal(std::move(completion));
        Frame();
    };
    PressKey(SDL_SCANCODE_DOWN);
    leave();
    PressKey(SDL_SCANCODE_RETURN);
    leave();
    PressKey(SDL_SCANCODE_BACKSPACE);
    leave();
    ClickMouse(MiddleOf(Child<Button>(*panel, "delete")));
    EXPECT_EQ(heard, "delete panel back delete ");
    EXPECT_TRUE(modals->Owner().Children().size() > 1) << "the modal must still be closing while the input arrives";

    heard.clear();
    leave([this] { heard += "next "; });
    // Would add "panel back " if it got through to the panel.
    PressKey(SDL_SCANCODE_BACKSPACE);
    Wait();
    EXPECT_EQ(heard, "next ") << "a modal that closes with a completion must keep the input";
}

TEST_F(PanelsTest, ASheetResetsItsLookForTheNextQuestion) {
    OpenAll();
    // Taken before anything recolours the text, as the reference for both halves of the test.
    const Color usual = sheet->Text().GetColor();
    sheet->Configure({});
    // Set after Configure, so the colour lasts while this question is displayed and is undone by
    // the next Configure.
    sheet->Text().SetColor(Color{1, 0, 0, 1});
    sheet->Display();
    Wait();
    EXPECT_NE(sheet->Text().GetColor(), usual);
    sheet->Dismiss();
    Wait();
    sheet->Configure({});
    EXPECT_EQ(sheet->Text().GetColor(), usual);

    sheet->Display();
    // Still running when the next question is asked. It isn't enough for Configure to reset the
    // colour once: if the animation went on, it would keep writing its own colours into the text.
    GraphicExtensions::AnimateColor(sheet->Text(), 1000, usual, Color{1, 0, 0, 1}, EaseFunction::Linear);
    sheet->Dismiss();
    sheet->Configure({}); // asks the next question while the sheet is still closing
    sheet->Display();
    Wait();
    EXPECT_EQ(sheet->Text().GetColor(), usual);
}

TEST_F(PanelsTest, NestedPanelsCanBeUsedByAController) {
    OpenAll();
    // Selects the button. The three presses of Action1 then go to "delete", "primary" and
    // "action", which gives "ask sure deleted ".
    PressButton(ControllerControl::DPadDown);
    for (int i = 0; i < 3; ++i) {
        PressButton(ControllerControl::Action1);
        Wait();
    }
    ExpectAllClosedAgain();
    EXPECT_EQ(SelectedName(), "delete");

    PressButton(ControllerControl::Action1);
    Wait();
    // Action2 closes the sheet as Escape does on a keyboard.
    PressButton(ControllerControl::Action2);
    Wait();
    EXPECT_FALSE(sheet->Owner().IsActive());
}

TEST_F(PanelsTest, NestedPanelsCanBeUsedByTheMouse) {
    OpenAll();
    ClickMouse(MiddleOf(Child<Button>(*panel, "delete")));
    Wait();
    // After a click nothing is selected, whereas opening the sheet by key selects its first
    // button.
    EXPECT_EQ(SelectedName(), "nothing");
    ClickMouse(MiddleOf(sheet->PrimaryButton()));
    Wait();
    ClickMouse({10, 10}); // beside the modal
    Wait();
    EXPECT_FALSE(modals->DisplayedModal());
    EXPECT_TRUE(sheet->Owner().IsActive());
    ClickMouse(MiddleOf(sheet->PrimaryButton()));
    Wait();
    // The sheet's first button has been clicked twice by now, so heard holds "ask sure sure ".
    // This sets it to what a single pass leaves.
    heard = "ask sure ";
    ClickMouse(MiddleOf(ModalButton()));
    Wait();
    ExpectAllClosedAgain();
}

TEST_F(PanelsTest, NestedPanelsCanBeUsedByReturnAfterAClick) {
    OpenAll();
    ClickMouse(MiddleOf(Child<Button>(*panel, "delete")));
    Wait();
    // Nothing is selected after the click, yet the first Return presses the sheet's first button,
    // and the second the action button of the modal.
    for (int question = 0; question < 2; ++question) {
        PressKey(SDL_SCANCODE_RETURN);
        Wait();
    }
    ExpectAllClosedAgain();
}

TEST_F(PanelsTest, NestedPanelsCanBeUsedByAFinger) {
    OpenAll();
    Tap(MiddleOf(Child<Button>(*panel, "delete")));
    Wait();
    Tap(MiddleOf(Child<Button>(*panel, "delete"))); // covered by the sheet's backdrop
    Wait();
    EXPECT_FALSE(sheet->Owner().IsActive());
    // A single "ask ": the second tap closed the sheet without also pressing the button
    // underneath.
    EXPECT_EQ(heard, "ask ");
    heard.clear();
    Tap(MiddleOf(Child<Button>(*panel, "delete")));
    Wait();
    Tap(MiddleOf(sheet->PrimaryButton()));
    Wait();
    Tap(MiddleOf(ModalButton()));
    Wait();
    ExpectAllClosedAgain();
}

TEST_F(PanelsTest, TheSelectionPointerStaysInFront) {
    OpenAll();
    const auto& layers = canvas->Owner().Children();
    // Moves the panel behind all other children in the list, which puts it in front of the pointer
    // on the screen. The key press must make the pointer the last child again; layers is a
    // reference, so it shows the new order.
    panel->Owner().SetSiblingIndex(layers.size());
    PressKey(SDL_SCANCODE_DOWN);
    EXPECT_EQ(SelectedName(), "delete");
    EXPECT_EQ(layers.back()->name, "selection_pointer");
}

TEST_F(PanelsTest, AModalWithoutACloseButtonStaysOpen) {
    OpenAll();
    Modal& modal = modals->Create("modal");
    modal.SetCloseButtonEnabled(false);
    modal.onCloseButtonPressed.AddForever([this] { heard += "asked "; });
    modals->DisplayModal(modal);
    Wait();
    // Without the close button, these three ways of closing do nothing, not even raise the event.
    // Action2 does raise it, but the modal stays, so it is up to the handler to react.
    PressKey(SDL_SCANCODE_ESCAPE);
    PressKey(SDL_SCANCODE_BACKSPACE);
    ClickMouse({10, 10});
    EXPECT_EQ(heard, "");
    PressButton(ControllerControl::Action2);
    Wait();
    EXPECT_EQ(heard, "asked ");
    EXPECT_EQ(modals->DisplayedModal(), &modal);
}

TEST_F(PanelsTest, AModalFitsTheScreenWhenThePhoneIsRotated) {
    OpenAll();
    Modal& modal = modals->Create("modal");
    Element& card = *modal.GetComponent<Element>();
    // More than the 380 of the turned screen, so the card can't keep this height and still pass
    // both checks below.
    card.EditPlace().height = 600;
    modals->DisplayModal(modal);
    Wait();
    canvas->SetScreen({.width = 736, .height = 380});
    Wait(0.1f);
    EXPECT_GE(card.RectOnCanvas().y, 0);
    EXPECT_LE(card.RectOnCanvas().YMax(), canvas->Root().Size().y);
}

TEST_F(PanelsTest, ModalsAreDisplayedOneAfterTheOther) {
    OpenAll();
    modals->onModalDisplayed.AddForever([this](const Modal& modal) { heard += "+" + modal.Owner().name; });
    modals->onModalDismissed.AddForever([this](const Modal& modal) { heard += "-" + modal.Owner().name; });
    for (const char* name : {"a", "b"}) {
        Modal& modal = modals->Create("modal");
        modal.Owner().name = name;
        modals->DisplayModal(modal);
        // The first modal gets time to appear, the second just a moment, so the layer is checked
        // while one replaces the other. It must be Modal even then, or keys would reach the panel
        // in between.
        Wait(name[0] == 'a' ? 0.5f : 0.02f);
    }
    EXPECT_EQ(keys->CurrentActiveLayer(), KeyListenerLayer::Modal);
    Wait();
    modals->DismissModal([this] { heard += " done"; });
    Wait();
    // Displaying b dismisses a first, so the events never overlap. The completion runs after the
    // event for the dismissal.
    EXPECT_EQ(heard, "+a-a+b-b done");

    modals->DisplayModal(modals->Create("modal"));
    modals->Owner().SetActive(false);
    EXPECT_EQ(keys->CurrentActiveLayer(), KeyListenerLayer::PulloutMenu)
        << "a disabled modal must release the keys, because the player can't close it";
}

TEST_F(PanelsTest, APanelEndsInTheLastRequestedState) {
    OpenAll();
    panel->Dismiss({.completion = [this] { heard += "gone "; }});
    Frame();
    EXPECT_TRUE(panel->IsHiddenOrHiding());
    // The panel rests at 0 when shown, and y grows while it leaves.
    const float turningPoint = panel->Owner().LocalPosition().y;
    panel->Display({.completion = [this] { heard += "there "; }});
    // Turning back must continue from where the panel is: y may not grow any further, nor jump to
    // half of the turning point or less.
    EXPECT_LE(panel->Owner().LocalPosition().y, turningPoint);
    EXPECT_GT(panel->Owner().LocalPosition().y, turningPoint / 2);
    Frame();
    panel->Dismiss();
    panel->Display({.completion = [this] { heard += "there "; }});
    Wait();
    EXPECT_EQ(panel->GetDisplayState(), DisplayPanel::DisplayState::Shown);
    // Just the completion of the last request runs. The first Dismiss and the first Display were
    // overtaken, so "gone " and one "there " are dropped.
    EXPECT_EQ(heard, "there ");
    EXPECT_EQ(panel->Owner().LocalPosition().y, 0);

    panel->Dismiss();
    Wait();
    EXPECT_TRUE(canvas->SceneObjectHits({190, 700}).empty()) << "a hidden panel must not block touches on the level";
}

TEST_F(PanelsTest, AToastDisappearsByItself) {
    OpenAll();
    canvas->Make("toast");
    ASSERT_TRUE(NotificationPanel::FindMainPanel(scene));
    auto& toast = *NotificationPanel::FindMainPanel(scene);
    canvas->Make("panel");
    toast.DisplayErrorText("<b>no</b> such level", 3);
    EXPECT_EQ(canvas->Owner().Children().back().get(), &toast.Owner())
        << "the toast must be in front of panels created later";
    Wait(2);
    for (const SceneObject* hit : canvas->SceneObjectHits(toast.GetComponent<Element>()->MiddleOnCanvas()))
        EXPECT_FALSE(Ancestors::Contain(hit, toast.Owner())) << "touches must pass through the toast";
    // A new text starts the time again: 2 + 2.5 = 4.5 seconds is past the 3 of the first text, but
    // not past those of the second.
    toast.DisplayErrorText("again", 3);
    Wait(2.5f);
    EXPECT_TRUE(toast.IsDisplayedOrDisplaying());
    Wait(1);
    EXPECT_EQ(toast.GetDisplayState(), DisplayPanel::DisplayState::Hidden);
    toast.DisplayErrorText("while a scene is loaded", 3);
    RunFrame(10);
    EXPECT_TRUE(toast.IsDisplayedOrDisplaying())
        << "one long frame must not end the toast before the player has seen it";

    // The 3 seconds are extended for 65 characters: the toast is still there after 7 seconds and
    // gone after 7 + 1.5 = 8.5.
    toast.DisplayErrorText(std::string(65, 'm'), 3);
    Wait(7);
    EXPECT_TRUE(toast.IsDisplayedOrDisplaying()) << "a long text must be shown for longer";
    Wait(1.5f);
    EXPECT_EQ(toast.GetDisplayState(), DisplayPanel::DisplayState::Hidden);
}

// On a phone held sideways, a modal is as high as the screen, and a toast finds space only beside it.
TEST_F(PanelsTest, AToastDoesNotCoverTheTitleAndTheCloseButtonOfAModal) {
    Read(R"({"tall_modal": {"is": "modal", "Element": {"height": 480}}})");
    Open({.width = 667, .height = 375});
    auto& displayer = *canvas->Make("modal_displayer").GetComponent<ModalDisplayer>();
    auto& toast = *canvas->Make("toast").GetComponent<NotificationPanel>();
    const auto place = [&toast] { return toast.GetComponent<Element>()->RectOnCanvas(); };
    toast.DisplaySuccessText("You beat your own level!", 3);
    Wait();
    // The centre is the toast's usual place. It is already on display when the modal arrives, so
    // it has to move aside, to the left of the modal but not off the canvas.
    EXPECT_NEAR(place().x + place().width / 2, canvas->Root().Size().x / 2, 0.5f);

    Modal& modal = displayer.Create("tall_modal");
    displayer.DisplayModal(modal);
    Wait();
    EXPECT_LT(place().XMax(), modal.GetComponent<Element>()->RectOnCanvas().x);
    EXPECT_GE(place().x, 0);
}

// A wide modal leaves no space for the toast beside it, so the toast must appear below the modal's buttons.
TEST_F(PanelsTest, AToastDoesNotCoverTheTitleOfAFoldedModal) {
    Read(R"({"wide_modal": {"is": "modal", "children": {"content": {"Element": {"height": 400}}}}})");
    Open({.width = 667, .height = 375});
    auto& displayer = *canvas->Make("modal_displayer").GetComponent<ModalDisplayer>();
    auto& toast = *canvas->Make("toast").GetComponent<NotificationPanel>();
    Modal& modal = displayer.Create("wide_modal");
    displayer.DisplayModal(modal);
    // Follows the modal without a wait, so the toast is requested before the modal has finished
    // appearing.
    toast.DisplayErrorText("Choose one first", 3);
    Wait(1);
    const Rect place = toast.GetComponent<Element>()->RectOnCanvas();
    const auto isBelow = [&](std::string_view name) {
        return place.YMax() < Child<Element>(modal, name).RectOnCanvas().y;
    };
    // The free space lies inside the card: below the header and the buttons, to the right of the
    // content and above the lower edge.
    EXPECT_TRUE(isBelow("header") && isBelow("close") && isBelow("action"));
    EXPECT_GT(place.x, Child<Element>(modal, "content").RectOnCanvas().XMax());
    EXPECT_GT(place.y, modal.GetComponent<Element>()->RectOnCanvas().y);
}

TEST_F(PanelsTest, ABubbleStaysOnTheScreenAndDisappears) {
    OpenAll();
    const auto& button = *Child<Button>(*panel, "delete").GetComponent<Element>();
    for (const float y : {0.f, canvas->Root().Size().y / -2}) { // with the button at the upper edge, and further down
        button.Owner().SetLocalPosition({0, y, 0});
        DrawList before;
        canvas->Draw(before);
        // Lasts for 0.5 seconds, so the bubble is still drawn after 0.3 and must be gone after 0.3
        // + 0.6 = 0.9.
        DisplayUIMessage(button, "LINK_COPIED", 0.5f);
        Wait(0.3f);
        DrawList after;
        canvas->Draw(after);
        // The additional vertices show that the bubble is really drawn; without them, the loop
        // below would say nothing about it.
        ASSERT_GT(after.Vertices().size(), before.Vertices().size());
        for (const DrawVertex& vertex : after.Vertices())
            EXPECT_LE(vertex.position.y, canvas->Root().Size().y + 1);
        Wait(0.6f);
        EXPECT_EQ(scene.Find<UIMessage>(), nullptr);
    }
}

TEST_F(PanelsTest, ABusyObjectIgnoresInputUntilTheLastGuardEnds) {
    OpenAll();
    PressKey(SDL_SCANCODE_DOWN);
    {
        // Both guards cover the same panel up to the closing brace, where they are destroyed in
        // reverse order. The click after the block must work again, and the input made inside it
        // must not be made up for, hence a single "ask ".
        const ActivityView::Guard one = ActivityView::Display(panel->Owner());
        const ActivityView::Guard other = ActivityView::Display(panel->Owner());
        Wait();
        PressKey(SDL_SCANCODE_RETURN);
        ClickMouse(MiddleOf(Child<Button>(*panel, "delete")));
        EXPECT_EQ(heard, "");
    }
    Wait();
    ClickMouse(MiddleOf(Child<Button>(*panel, "delete")));
    EXPECT_EQ(heard, "ask ");
}

TEST_F(PanelsTest, AForgottenGuardOverAllRestoresInputAndSelection) {
    OpenAll();
    PressKey(SDL_SCANCODE_DOWN);
    // The guard lives until the end of the test, so it is the limit of 1 second that has to lift
    // the cover, not the destructor.
    ActivityView::Guard forgotten = ActivityView::DisplayOverAll(*canvas, 1);
    Wait(2); // 2 seconds of game time pass in less than 1 real second, so the guard hasn't expired yet
    PressKey(SDL_SCANCODE_BACKSPACE);
    EXPECT_EQ(heard, "");
    EXPECT_EQ(SelectedName(), "nothing");
    // The limit follows the real clock, so running more frames alone wouldn't reach it. The Wait
    // afterwards gives the canvas frames in which to restore input and selection.
    std::this_thread::sleep_for(std::chrono::seconds(1));
    Wait();
    EXPECT_EQ(SelectedName(), "delete");
    PressKey(SDL_SCANCODE_BACKSPACE);
    EXPECT_EQ(heard, "panel back ");
    EXPECT_FALSE(ActivityView::IsCovered(*panel));
}

TEST_F(PanelsTest, TheQuitBarAsksBeforeItQuits) {
    OpenAll();
    auto& bar = *canvas->Make("quit_bar").GetComponent<PCQuitNavBar>();
    bar.shouldDisplayLogout = [] { return true; };
    bar.onQuitPressed.AddForever([this] { heard += "quit "; });
    bar.Panel().Display();
    Wait();
    // Q opens the options with "quit" selected but doesn't quit yet: heard gets its single "quit "
    // from the Return at the end.
    PressKey(SDL_SCANCODE_Q);
    Wait();
    EXPECT_EQ(SelectedName(), "quit");
    PressKey(SDL_SCANCODE_ESCAPE);
    Wait();
    // Escape and a click beside the options must both give the keys back to the panel's layer, or
    // it would stay deaf after the question.
    EXPECT_EQ(keys->CurrentActiveLayer(), KeyListenerLayer::PulloutMenu);
    PressKey(SDL_SCANCODE_Q);
    Wait();
    ClickMouse({190, 400}); // beside the options
    Wait();
    EXPECT_EQ(keys->CurrentActiveLayer(), KeyListenerLayer::PulloutMenu);
    ClickMouse(MiddleOf(Child<Button>(bar, "quit_options")));
    Wait();
    EXPECT_EQ(SelectedName(), "nothing");
    // Opened by a click, the options have no selection, but Return still presses "quit".
    PressKey(SDL_SCANCODE_RETURN);
    EXPECT_EQ(heard, "quit ");
}

} // namespace
} // namespace warren
