/*
 * Moves modals through two animated steps, closing and appearing. DisplayModal() blocks input at
 * once, puts the new modal in `_displayed` and `_coming`, and sends a visible previous one to
 * `_leaving`. Update() finishes `_leaving` before it advances `_coming`, so two cards aren't
 * animated together. A modal set aside by DisplayOver() waits in `_covered` until nothing else is
 * displayed or moving. `_hasInput` pairs TakeInput() with GiveInputBack(), even if one of them is
 * called twice in a row.
 */
#include "ui/panels/ModalDisplayer.h"

#include "core/Logger.h"
#include "engine/PerGame.h"
#include "engine/Scene.h"
#include "ui/Child.h"
#include "ui/SelectionExtensions.h"
#include "ui/TextField.h"
#include "ui/keys/FormNavigation.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"
#include "ui/panels/TouchCatcher.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace warren {

namespace {

// The scale of a modal while it appears. It grows slightly too large, then settles.
float Pop(float progress) {
    constexpr float Overshoot = 1.4f;
    const float rest = progress - 1;
    // Gives 0 at progress 0, 1.05 at 0.5, a peak of about 1.07 near 0.61, and exactly 1 at the
    // end.
    return 1 + rest * rest * ((Overshoot + 1) * rest + Overshoot);
}

void SetScale(const Component& card, float scale) {
    card.Owner().scale = {scale, scale, 1};
}

float FullScale(const Element& card) {
    constexpr float Margin = 16;
    const float room = card.GetCanvas()->Root().Size().y - 2 * Margin;
    // On a canvas 400 high, a card of 460 gets (400 - 32) / 460 = 0.8. Smaller cards keep 1, and
    // the lower limit for the height avoids a division by zero.
    return std::min(1.f, room / std::max(card.Size().y, 1.f));
}

// The displayers that block input. Kept in a list, because a level checks this before each tick, and searching the
// scene would take too long.
std::vector<Ref<ModalDisplayer>>& DisplayersThatBlockInput() {
    static PerGame<std::vector<Ref<ModalDisplayer>>> displayers;
    return *displayers;
}

} // namespace

void ModalDisplayer::FitToScreen(const Element& card) {
    SetScale(card, FullScale(card));
}

int ModalDisplayer::GetKeyListenerLayer() const {
    return overrideKeyListenerLayer.value_or(KeyListenerLayer::Modal);
}

ModalDisplayer* ModalDisplayer::TopMostDisplayer(const Scene& scene) {
    const std::vector<ModalDisplayer*> displayers = scene.FindAll<ModalDisplayer>();
    return displayers.empty() ? nullptr : displayers.back();
}

bool ModalDisplayer::AnyModalDisplayed(const Scene& scene) {
    // The list is shared by all scenes of a game and may hold references to destroyed displayers,
    // so both are checked here.
    return std::ranges::any_of(DisplayersThatBlockInput(), [&scene](const Ref<ModalDisplayer>& displayer) {
        return displayer && displayer->IsActiveAndEnabled() && &displayer->GetScene() == &scene;
    });
}

void ModalDisplayer::OnCreate() {
    auto& catcher = Child<TouchCatcher>(*this, "dimmer");
    _dimmer = catcher.GetComponent<Element>();
    _dimmer->Owner().SetActive(false);
    // Close() raises the modal's close event, but refuses without a close button. A forced
    // dismissal therefore bypasses it, and that event isn't raised.
    catcher.onTouch.AddForever([this] {
        if (_displayed && _displayed->IsCloseButtonEnabled())
            _displayed->Close();
        else if (_displayed && _displayed->forceAllowDimmerDismiss)
            DismissModal();
    });
}

void ModalDisplayer::DisplayModal(Modal& modal, Completion completion) {
    // Update() drives the animation, so the modal would never finish appearing. It is destroyed,
    // and its completion is dropped.
    if (!IsActiveAndEnabled()) {
        LogError(*this, "is switched off, so nobody could close " + modal.Owner().name);
        GetScene().Destroy(modal.Owner());
        return;
    }
    // Comes before BeginToLeave(), which clears the selection of this canvas, so that the selected
    // control can still be remembered.
    TakeInput();
    BeginToLeave({});
    _displayed = &modal;
    modal._displayer = this;
    _coming = Change{&modal, {0, 1, animationDuration.seconds, EaseFunction::Linear}, std::move(completion)};
    // Otherwise the new modal stays inactive until AdvanceLeaving() has finished with the old one.
    if (!_leaving)
        BeginToShow();
}

void ModalDisplayer::DisplayOver(Modal& modal) {
    // Only one modal can be covered. If there is one already, the displayed modal closes as usual.
    // Emptying `_displayed` keeps BeginToLeave() from closing the covered modal, which is hidden
    // without events.
    if (_displayed && !_covered) {
        _covered = std::exchange(_displayed, nullptr);
        _coming.reset();
        _covered->Owner().SetActive(false);
    }
    DisplayModal(modal);
}

void ModalDisplayer::UncoverModal() {
    Modal& modal = *std::exchange(_covered, nullptr);
    DisplayModal(modal);
    // Must follow DisplayModal(), which clears the selection.
    modal.Form().BeginSelection();
}

void ModalDisplayer::TakeInput() {
    LeaveSelection();
    if (!std::exchange(_hasInput, true))
        DisplayersThatBlockInput().emplace_back(this);
    _dimmer->isTouchable = true;
    if (KeyListenerManager* keys = KeyListenerManager::Find(GetScene()))
        keys->SetActiveKeyListenerLayer(GetKeyListenerLayer());
}

// Deselects the selected control. Includes text fields on other canvases, which would otherwise keep receiving text.
void ModalDisplayer::LeaveSelection() {
    const Canvas* own = GetComponent<Element>()->GetCanvas();
    for (Canvas* canvas : GetScene().FindAll<Canvas>()) {
        SceneObject* selected = canvas->Selected();
        if (!selected || (canvas != own && !SceneObjectExtensions::IsInputField(selected)))
            continue;
        // Remembers a control only before the first modal of a series. Later ones would overwrite
        // it with a control of the previous modal.
        if (!_hasInput)
            _selectedBefore = selected;
        LoggingSelector::SelectAnywhere(*canvas, nullptr, "ModalDisplayer.LeaveSelection");
    }
}

void ModalDisplayer::BeginToShow() {
    Modal& modal = *_coming->modal;
    // Set before activation, so that the card doesn't flash at full size.
    SetScale(modal, 0);
    KeyListenerExtensions::SetKeyListenerLayerRecursive(modal, GetKeyListenerLayer(), GetKeyListenerLayer());
    modal.Owner().SetActive(true);
    _dimmer->Owner().SetActive(true);
    if (const auto& play = MediaOf(*this).playSound)
        play("ui_open");
    onModalWillDisplay.Raise(modal);
}

void ModalDisplayer::Dismiss(const Modal& modal) {
    // Ignores a modal that is covered or already closing.
    if (_displayed == &modal)
        DismissModal();
}

// Closes the modal. The keys and the selection are restored while the modal is still closing, unless a completion will
// show something else.
void ModalDisplayer::DismissModal(Completion completion) {
    const bool isLast = _displayed && !completion;
    BeginToLeave(std::move(completion));
    // A listener of onModalWillDismiss may have displayed another modal, which then needs the
    // input.
    if (isLast && !_displayed)
        GiveInputBack();
}

void ModalDisplayer::BeginToLeave(Completion completion) {
    const Ref<Modal> modal = std::exchange(_displayed, nullptr);
    const bool wasShown = modal && modal->Owner().IsActive();
    _coming.reset();
    // A modal that is still waiting for its turn was never visible, so it goes without animation
    // or events. If A is closing and B waits, displaying C destroys B, and C follows A.
    if (!wasShown) {
        if (modal)
            GetScene().Destroy(modal->Owner());
        if (completion)
            completion();
        return;
    }
    // The buttons of a closing modal can't be pressed, but its card still catches the second click of a double click.
    LoggingSelector::SelectAnywhere(*GetComponent<Element>()->GetCanvas(), nullptr, "ModalDisplayer.BeginToLeave");
    KeyListenerExtensions::SetKeyListenerLayerRecursive(*modal, 0, GetKeyListenerLayer());
    modal->GetComponent<Element>()->ForEachChild([](Element& part) { part.isTouchable = false; });
    if (const auto& play = MediaOf(*this).playSound)
        play("ui_close");
    onModalWillDismiss.Raise(*modal);
    // Starts from the current scale, so a modal dismissed while it is still growing shrinks from
    // there without a jump.
    const float scale = modal->Owner().scale.x;
    _leaving = Change{modal, {scale, 0, animationDuration.seconds, EaseFunction::QuadraticIn}, std::move(completion)};
}

void ModalDisplayer::Update() {
    const float seconds = GetScene().clock.unscaledDelta;
    if (_leaving)
        AdvanceLeaving(seconds);
    else if (_coming)
        AdvanceComing(seconds);
    else if (_displayed)
        FitToScreen(*_displayed->GetComponent<Element>()); // needed again if the device was rotated
    else if (_covered)
        UncoverModal();
    else if (_dimness == 0 && _dimmer->Owner().IsActive())
        EndDisplay(); // the modal was destroyed by other code

    const float change = seconds / animationDuration.seconds;
    // Follows `_displayed`, so the screen brightens while the last modal closes, but stays dark
    // when another one is waiting. With 0.15 seconds and frames of 0.03, each frame changes it by
    // 0.2. Clamping makes it reach exactly 0, which the test above needs.
    _dimness = std::clamp(_dimness + (_displayed ? change : -change), 0.f, 1.f);
    _dimmer->tint.a = _dimness;
}

void ModalDisplayer::AdvanceComing(float seconds) {
    // Other code destroyed the modal while it appeared. Its completion is dropped.
    if (!_coming->modal) {
        _coming.reset();
        return;
    }
    SetScale(*_coming->modal,
             Pop(_coming->progress.Update(seconds)) * FullScale(*_coming->modal->GetComponent<Element>()));
    if (!_coming->progress.IsComplete())
        return;
    // Emptied before the callbacks, because one of them may display another modal and fill
    // `_coming` again.
    const Change come = *std::exchange(_coming, std::nullopt);
    FitToScreen(*come.modal->GetComponent<Element>());
    if (const auto& play = MediaOf(*this).playImpact)
        play(Impact::Light);
    onModalDisplayed.Raise(*come.modal);
    if (come.completion)
        come.completion();
}

void ModalDisplayer::AdvanceLeaving(float seconds) {
    // If other code destroyed the closing modal, the rest runs at once, including the completion.
    if (_leaving->modal) {
        SetScale(*_leaving->modal, _leaving->progress.Update(seconds));
        if (!_leaving->progress.IsComplete())
            return;
    }
    const Change left = *std::exchange(_leaving, std::nullopt);
    // Comes before the event and the completion, so that a modal displayed by either takes the
    // input anew.
    if (!_displayed)
        EndDisplay();
    if (left.modal) {
        onModalDismissed.Raise(*left.modal);
        GetScene().Destroy(left.modal->Owner());
    }
    if (left.completion)
        left.completion();
    // A modal displayed by the callbacks above is already active, because `_leaving` was empty.
    // This starts only one that was still waiting.
    if (_coming && _coming->modal && !_coming->modal->Owner().IsActive())
        BeginToShow();
}

void ModalDisplayer::DestroyModal() {
    if (!_displayed && !_leaving && !_covered)
        return;
    // `_coming` needs no entry, because its modal is also in `_displayed`.
    for (const Ref<Modal>& modal : {_displayed, _covered, _leaving ? _leaving->modal : nullptr}) {
        if (modal)
            GetScene().Destroy(modal->Owner());
    }
    _displayed = _covered = nullptr;
    _coming.reset();
    _leaving.reset();
    _dimness = 0;
    EndDisplay();
}

void ModalDisplayer::EndDisplay() {
    _dimmer->Owner().SetActive(false);
    GiveInputBack();
}

// Restores the previous key layer. Also restores the selection, unless another control is selected now.
void ModalDisplayer::GiveInputBack() {
    // DismissModal() gives the input back early, and EndDisplay() calls this again after the
    // animation. The second call must not restore the key layer twice.
    if (!std::exchange(_hasInput, false))
        return;
    std::erase_if(DisplayersThatBlockInput(),
                  [this](const Ref<ModalDisplayer>& other) { return !other || other == this; });
    _dimmer->isTouchable = false;
    if (KeyListenerManager* keys = KeyListenerManager::Find(GetScene()))
        keys->RestoreLastActiveKeyListenerLayer(GetKeyListenerLayer());
    const Ref<SceneObject> selected = std::exchange(_selectedBefore, nullptr);
    Canvas* canvas = IsDestroyed() || !selected ? nullptr : selected->GetComponent<Element>()->GetCanvas();
    if (!canvas || canvas->Selected() || !selected->IsActiveInHierarchy())
        return;
    LoggingSelector::SelectAnywhere(*canvas, selected.Get(), "ModalDisplayer.GiveInputBack");
    if (auto* field = selected->GetComponent<TextField>())
        field->ContinueEditing();
}

} // namespace warren
