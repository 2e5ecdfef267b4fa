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

// Shows one modal at a time over a dimmed screen. The one before leaves first.
//
//     Modal& modal = displayer.Create("delete_account_modal");
//     modal.onActionButtonPressed.AddForever([this] { DeleteAccount(); });
//     displayer.DisplayModal(modal);
//
// From the moment a modal is displayed until it leaves, nobody else hears keys or touches. Who wants to be told once it
// has gone has something else to show: then that is so until it has gone.
class ModalDisplayer final : public Component {
public:
    using Completion = std::function<void()>;

    RealSeconds animationDuration = 0.15f;
    std::optional<int> overrideKeyListenerLayer;

    Event<Modal&> onModalWillDisplay;
    Event<Modal&> onModalDisplayed;
    Event<Modal&> onModalWillDismiss;
    Event<Modal&> onModalDismissed;

    // Not shown yet, so that it can be configured.
    template<class T = Modal> T& Create(std::string_view templateName) {
        T& modal = GetComponent<Element>()->GetCanvas()->Make<T>(templateName, &Owner());
        modal.Owner().SetActive(false);
        return modal;
    }

    // A completion is told once the modal has come or gone; at once when there is none to go.
    void DisplayModal(Modal& modal, Completion completion = {});
    void DismissModal(Completion completion = {});
    // Over the one that is displayed: its question is still open, and comes back once nothing else is shown.
    void DisplayOver(Modal& modal);
    // Only if it is this one that is displayed.
    void Dismiss(const Modal& modal);

    // At once, without animation, sound or event. The completions don't run.
    void DestroyModal();

    // Null when there is none, or when it leaves.
    Modal* DisplayedModal() const { return _displayed.Get(); }

    // The one that lies over the others; null when the scene has none.
    static ModalDisplayer* TopMostDisplayer(const Scene& scene);
    // Also while one makes way for what comes next.
    static bool AnyModalDisplayed(const Scene& scene);

    // A card that is higher than the screen is shown smaller.
    static void FitToScreen(const Element& card);

    void OnCreate() override;
    void Update() override;
    void OnDisable() override { DestroyModal(); } // nobody could close it any more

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
