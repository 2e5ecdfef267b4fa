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

namespace warren {

Routine MaintenanceCheck::Look() {
    const std::string url = ServerContext::Instance().AddressOf(AppConfig::Instance().url.serverStatus);
    if (url.empty())
        co_return;
    const WebResponse response = co_await WebTransport::Instance().Send({.url = url});
    const Result<ServerStatus> status = FromJson<ServerStatus>(response.text);
    if (!response.errorText.empty() || !status || status->status != ServerStatus::UnderMaintenance)
        co_return;
    const Modal& modal = *GetComponent<Modal>();
    modal.HeaderText().SetTerm("Errors/UNDER_MAINTENANCE");
    modal.DescriptionText().SetTerm("Errors/BE_BACK_IN");
    modal.DescriptionText().SetParam("minutes", std::to_string(status->downtimeMinutes));
    Child<RigPicture>(*this, "figure").Play("sleep_south");
}

} // namespace warren
