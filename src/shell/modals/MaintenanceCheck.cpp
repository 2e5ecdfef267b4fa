/*
 * Polls the backend's status and switches the modal between its messages for a missing connection
 * and for maintenance. Watch() sends the requests and DisplayStatus() shows each result, with
 * `_isMaintained` remembering which message is visible.
 */
#include "shell/modals/MaintenanceCheck.h"

#include "backend/AppConfig.h"
#include "backend/ServerContext.h"
#include "backend/WebTransport.h"
#include "backend/records/ServerStatus.h"
#include "engine/RecordJson.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/RigPicture.h"
#include "ui/panels/Modal.h"
#include "ui/panels/ModalDisplayer.h"

#include <string>
#include <utility>

namespace warren {

Routine MaintenanceCheck::Watch() {
    constexpr RealSeconds BetweenLooks = 5;
    const std::string url = ServerContext::Instance().AddressOf(AppConfig::Instance().url.serverStatus);
    // With an empty address the routine ends at once, and the modal keeps the texts of its
    // template.
    while (!url.empty()) {
        const WebResponse response = co_await WebTransport::Instance().Send({.url = url});
        const Result<ServerStatus> status = FromJson<ServerStatus>(response.text);
        // A failed request, an unreadable response and any other status all count as no
        // maintenance.
        const bool isMaintained =
            response.errorText.empty() && status && status->status == ServerStatus::UnderMaintenance;
        DisplayStatus(isMaintained ? &*status : nullptr);
        co_await BetweenLooks;
    }
}

void MaintenanceCheck::DisplayStatus(const ServerStatus* maintenance) {
    const Modal& modal = *GetComponent<Modal>();
    // Set before the early return below, so the minutes keep changing, for example from 30 to 25,
    // while the maintenance message stays.
    if (maintenance)
        modal.DescriptionText().SetParam("minutes", std::to_string(maintenance->downtimeMinutes));
    const bool isMaintained = maintenance != nullptr;
    // Stores the new state and compares the old one. The initial false means that a first result
    // without maintenance leaves the template untouched.
    if (std::exchange(_isMaintained, isMaintained) == isMaintained)
        return;
    modal.HeaderText().SetTerm(isMaintained ? "Errors/UNDER_MAINTENANCE" : "Modal/NO_INTERNET");
    modal.DescriptionText().SetTerm(isMaintained ? "Errors/BE_BACK_IN" : "Modal/NO_INTERNET_DESC");
    Child<RigPicture>(*this, "figure").Play(isMaintained ? "sleep_south" : "stun_south");
}

} // namespace warren
