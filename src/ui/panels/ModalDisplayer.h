#pragma once

#include "core/Easer.h"
#include "engine/Component.h"
#include "engine/Duration.h"
#include "engine/Event.h"
#include "ui/Canvas.h"
#include "ui/panels/Modal.h"

#include <functional>
#include <optional>
#include <string_view>

namespace warren {

class TouchCatcher;

// Shows one modal at a time over a dimmed screen. The previous one closes first.
//
//     Modal& modal = displayer.Create("delete_account_modal");
//     modal.onActionButtonPressed.AddForever([this] { DeleteAccount(); });
//     displayer.DisplayModal(modal);
//
// While a modal is displayed, only it gets keys and touches. If DismissModal() is given a completion, input stays
// blocked until the closing animation is over, because the completion usually shows something else.
class ModalDisplayer final : public Component {
public:
    using Completion = std::function<void()>;

    RealSeconds animationDuration = 0.15f;
    std::optional<int> overrideKeyListenerLayer;

    Event<Modal&> onModalWillDisplay;
    Event<Modal&> onModalDisplayed;
    Event<Modal&> onModalWillDismiss;
    Event<Modal&> onModalDismissed;

    // Creates a hidden modal, so that it can be configured first.
    template<class T = Modal> T& Create(std::string_view templateName) {
        T& modal = GetComponent<Element>()->GetCanvas()->Make<T>(templateName, &Owner());
        modal.Owner().SetActive(false);
        return modal;
    }

    // `completion` runs after the animation, or immediately if there is nothing to dismiss.
    void DisplayModal(Modal& modal, Completion completion = {});
    void DismissModal(Completion completion = {});
    // Displays a modal over the current one. When the new modal closes, the current one returns.
    void DisplayOver(Modal& modal);
    // Closes the modal if it is the displayed one.
    void Dismiss(const Modal& modal);

    // Removes the modal immediately, without animation, sound, events or completions.
    void DestroyModal();

    // The modal that is open now; null if there is none, or if it is closing.
    Modal* DisplayedModal() const { return _displayed.Get(); }

    // The frontmost displayer; null if the scene has none.
    static ModalDisplayer* TopMostDisplayer(const Scene& scene);
    // Whether a modal is displayed. Also true while one modal is replaced by the next.
    static bool AnyModalDisplayed(const Scene& scene);

    // Scales a card down if it is higher than the screen.
    static void FitToScreen(const Element& card);

    void OnCreate() override;
    void Update() override;
    void OnDisable() override { DestroyModal(); } // the player couldn't close a disabled modal

private:
    struct Change {
        Ref<Modal> modal;
        FloatEaser progress;
        Completion completion;
    };

    int GetKeyListenerLayer() const;
    void TakeInput();
    void LeaveSelection();
    void BeginToLeave(Completion completion);
    void BeginToShow();
    void UncoverModal();
    void AdvanceLeaving(float seconds);
    void AdvanceComing(float seconds);
    void EndDisplay();
    void GiveInputBack();

    Ref<Modal> _displayed;
    Ref<Modal> _covered;
    std::optional<Change> _coming;
    std::optional<Change> _leaving;
    Element* _dimmer = nullptr;
    float _dimness = 0;
    bool _hasInput = false;
    Ref<SceneObject> _selectedBefore;
};

} // namespace warren
