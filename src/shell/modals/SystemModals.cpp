/*
 * Turns failures into blocking modals and repeats an attempt until it works. BlockingError chooses
 * the modal's template, and UntilItWorks() passes each error to its Message, then waits for a
 * press or for the time to run out. The Message reuses its modal while the template stays the
 * same. Because it is a local variable of the routine, its destructor dismisses the modal both
 * after a success and when the routine is destroyed early.
 */
#include "shell/modals/SystemModals.h"

#include "backend/AppConfig.h"
#include "backend/FileManager.h"
#include "backend/ServerContext.h"
#include "engine/Scene.h"
#include "shell/modals/MaintenanceCheck.h"
#include "shell/modals/ModalEvents.h"
#include "ui/Button.h"
#include "ui/Label.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/panels/ActivityView.h"

#include <utility>

namespace warren {

namespace {

constexpr std::string_view UpdateModal = "UpdateAppModal";

// Makes the button open the website with the new version, because the backend always refuses this version.
void LeadToUpdate(Modal& modal) {
    const std::string& website = AppConfig::Instance().url.website;
    // Without a website there is nothing to open, so the button is hidden.
    modal.ActionButton().Owner().SetActive(!website.empty());
    modal.onActionButtonPressed.AddForever([&modal, website] { MediaOf(modal).openAddress(website); });
}

// Empty fields leave the template's own text and parameters as they are.
void Describe(const Modal& modal, const BlockingError& error) {
    if (!error.description.empty())
        modal.DescriptionText().SetText(error.description);
    if (!error.place.empty())
        modal.DescriptionText().SetParam("PLACE", error.place);
}

} // namespace

BlockingError BlockingError::Of(const std::optional<RequestFailureInfo>& failure) {
    constexpr int ServerErrors = 500;
    // A missing failure is treated like a backend that can't be reached.
    if (!failure || failure->IsOutOfReach())
        return {"NoInternetModal"};
    // If the game's own backend fails, the reason may be a full disk, because the backend stores its data on this
    // device.
    if (failure->statusCode >= ServerErrors && ServerContext::Instance().folder.empty()) {
        // If there is enough space, the disk isn't the reason, and the ordinary error below is
        // returned.
        if (const std::optional<BlockingError> disk = OfDisk())
            return *disk;
    }
    return {failure->Is(RequestError::Code::ClientUnsupported) ? UpdateModal : "ErrorModal", failure->error->message};
}

BlockingError BlockingError::OfOldGame() {
    return {UpdateModal};
}

std::optional<BlockingError> BlockingError::OfDisk() {
    constexpr uint64_t BytesToPlayWith = 50'000'000;
    return FileManager::CheckDiskSpace(BytesToPlayWith) ? std::nullopt
                                                        : std::optional(BlockingError{"OutOfDiskSpaceModal"});
}

// The modal for the current error. It closes when this object is destroyed.
class SystemModals::Message {
public:
    Message(ModalDisplayer& displayer, std::function<void()> giveUp)
        : _displayer(&displayer), _giveUp(std::move(giveUp)) {}
    // Not copyable, because the button's handler captures `this` and a copy's destructor would
    // dismiss the same modal.
    Message(const Message&) = delete;
    Message& operator=(const Message&) = delete;
    ~Message() {
        if (_displayer && _modal)
            _displayer->Dismiss(*_modal);
    }

    void Show(const BlockingError& error) {
        // A new error means that the last attempt has ended, so the activity view goes away and
        // the button can be pressed for the next one.
        _busy.End();
        _isPressed = false;
        if (_modal && _shown == error.modal)
            return Describe(*_modal, error); // updates the text, because the cause may have changed
        // Only a view is kept, so the name must outlive this object. The names in this file are
        // constants.
        _shown = error.modal;
        Modal& modal = MakeMessage(*_displayer, error);
        _modal = &modal;
        // The button of the update modal only opens the website. It never sets `_isPressed`, so
        // with this modal only the elapsed time leads to another attempt.
        if (error.modal == UpdateModal) {
            LeadToUpdate(modal);
        } else {
            modal.onActionButtonPressed.AddForever([this] {
                _isPressed = true;
                _busy = ActivityView::Display(_modal->Owner());
            });
        }
        if (_giveUp) {
            modal.SetCloseButtonEnabled(true);
            modal.onCloseButtonPressed.AddForever(_giveUp);
        }
        _displayer->DisplayModal(modal);
    }

    bool IsPressed() const { return _isPressed; }

private:
    Ref<ModalDisplayer> _displayer;
    std::function<void()> _giveUp;
    Ref<Modal> _modal;
    std::string_view _shown;
    ActivityView::Guard _busy;
    bool _isPressed = false;
};

Modal& SystemModals::MakeMessage(ModalDisplayer& displayer, const BlockingError& error) {
    Modal& modal = displayer.Create(error.modal);
    // Only this modal can turn out to mean maintenance, so only it gets the check.
    if (error.modal == "NoInternetModal")
        modal.Owner().AddComponent<MaintenanceCheck>();
    Describe(modal, error);
    return modal;
}

SystemModals::SystemModals(Canvas& canvas)
    : _displayer(*canvas.Make("modal_displayer").GetComponent<ModalDisplayer>()) {
    _displayer.overrideKeyListenerLayer = KeyListenerLayer::SystemModal;
    ModalEvents::Record(_displayer);
}

// The callables are taken by value, so they live in the routine's own state while it is suspended.
Routine SystemModals::UntilItWorks(Attempt attempt, std::function<void()> giveUp) {
    Message message(_displayer, std::move(giveUp));
    // The first attempt runs before any modal exists, so nothing is displayed if it works
    // immediately.
    while (const std::optional<BlockingError> error = co_await attempt()) {
        message.Show(*error);
        float waited = 0;
        // Counts unscaled time, so the wait of 5 seconds doesn't depend on the game's time scale.
        // At 0.02 seconds per frame it takes about 250 frames, unless a press ends it sooner.
        while (!message.IsPressed() && waited < BetweenAttempts.seconds) {
            co_await NextFrame();
            waited += _displayer.GetScene().clock.unscaledDelta;
        }
    }
}

} // namespace warren
