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

// To where the new version is to be had. Another attempt of the old one would be refused as well.
void LeadToUpdate(Modal& modal) {
    const std::string& website = AppConfig::Instance().url.website;
    modal.ActionButton().Owner().SetActive(!website.empty());
    modal.onActionButtonPressed.AddForever([&modal, website] { MediaOf(modal).openAddress(website); });
}

void Describe(const Modal& modal, const Trouble& trouble) {
    if (!trouble.description.empty())
        modal.DescriptionText().SetText(trouble.description);
    if (!trouble.place.empty())
        modal.DescriptionText().SetParam("PLACE", trouble.place);
}

} // namespace

Trouble Trouble::Of(const std::optional<RequestFailureInfo>& failure) {
    constexpr int ServerErrors = 500;
    if (!failure || failure->IsOutOfReach())
        return {"NoInternetModal"};
    // The player's own backend keeps its data on the same disk.
    if (failure->statusCode >= ServerErrors && ServerContext::Instance().folder.empty()) {
        if (const std::optional<Trouble> disk = OfDisk())
            return *disk;
    }
    return {failure->Is(RequestError::Code::ClientUnsupported) ? UpdateModal : "ErrorModal", failure->error->message};
}

Trouble Trouble::OfOldGame() {
    return {UpdateModal};
}

std::optional<Trouble> Trouble::OfDisk() {
    constexpr uint64_t BytesToPlayWith = 50'000'000;
    return FileManager::CheckDiskSpace(BytesToPlayWith) ? std::nullopt : std::optional(Trouble{"OutOfDiskSpaceModal"});
}

// Goes with whatever it was shown for.
class SystemModals::Message {
public:
    Message(ModalDisplayer& displayer, std::function<void()> giveUp)
        : _displayer(&displayer), _giveUp(std::move(giveUp)) {}
    Message(const Message&) = delete;
    Message& operator=(const Message&) = delete;
    ~Message() {
        if (_displayer && _modal)
            _displayer->Dismiss(*_modal);
    }

    void Show(const Trouble& trouble) {
        _busy.End();
        _isPressed = false;
        if (_modal && _shown == trouble.modal)
            return Describe(*_modal, trouble); // there may be another cause by now
        _shown = trouble.modal;
        Modal& modal = MakeMessage(*_displayer, trouble);
        _modal = &modal;
        if (trouble.modal == UpdateModal) {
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

Modal& SystemModals::MakeMessage(ModalDisplayer& displayer, const Trouble& trouble) {
    Modal& modal = displayer.Create(trouble.modal);
    if (trouble.modal == "NoInternetModal")
        modal.Owner().AddComponent<MaintenanceCheck>();
    Describe(modal, trouble);
    return modal;
}

SystemModals::SystemModals(Canvas& canvas)
    : _displayer(*canvas.Make("modal_displayer").GetComponent<ModalDisplayer>()) {
    _displayer.overrideKeyListenerLayer = KeyListenerLayer::SystemModal;
    ModalEvents::Record(_displayer);
}

Routine SystemModals::UntilItWorks(Attempt attempt, std::function<void()> giveUp) {
    Message message(_displayer, std::move(giveUp));
    while (const std::optional<Trouble> trouble = co_await attempt()) {
        message.Show(*trouble);
        float waited = 0;
        while (!message.IsPressed() && waited < BetweenAttempts.seconds) {
            co_await NextFrame();
            waited += _displayer.GetScene().clock.unscaledDelta;
        }
    }
}

} // namespace warren
