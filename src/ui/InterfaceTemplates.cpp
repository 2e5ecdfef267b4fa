#include "ui/InterfaceTemplates.h"

#include "engine/Resources.h"
#include "ui/Button.h"
#include "ui/FPSDisplay.h"
#include "ui/Label.h"
#include "ui/Layout.h"
#include "ui/Picture.h"
#include "ui/RigPicture.h"
#include "ui/keys/FormNavigation.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/SelectableUI.h"
#include "ui/panels/ModalDisplayer.h"
#include "ui/panels/NotificationBadge.h"
#include "ui/panels/NotificationPanel.h"
#include "ui/panels/PCQuitNavBar.h"
#include "ui/panels/PulloutActionSheet.h"
#include "ui/panels/TouchCatcher.h"

namespace warren {

void AddInterfaceTypes(ComponentTypes& types) {
    types.Add<Element>("Element");
    types.Add<Row>("Row");
    types.Add<Column>("Column");
    types.Add<Grid>("Grid");
    types.Add<Picture>("Picture");
    types.Add<Label>("Label");
    types.Add<Button>("Button");
    types.Add<FormNavigation>("FormNavigation");
    types.Add<SelectableUI>("SelectableUI");
    types.Add<SelectableUIManager>("SelectableUIManager");
    types.Add<KeyBadge>("KeyBadge");
    types.Add<RigPicture>("RigPicture");
    types.Add<FPSDisplay>("FPSDisplay");
    types.Add<TouchCatcher>("TouchCatcher");
    types.Add<DisplayPanel>("DisplayPanel");
    types.Add<NotificationPanel>("NotificationPanel");
    types.Add<NotificationBadge>("NotificationBadge");
    types.Add<ModalDisplayer>("ModalDisplayer");
    types.Add<PulloutActionSheet>("PulloutActionSheet");
    types.Add<PCQuitNavBar>("PCQuitNavBar");
}

std::optional<Failure> ReadInterfaceTemplates(ObjectTemplates& templates) {
    for (const std::string& name : Resources::List("ui", ".json")) {
        if (name == "ui/palette.json")
            continue;
        std::string json;
        if (const auto error = Resources::Read(name, json))
            return Failure{name + ": " + error.message()};
        const auto failure = name == "ui/styles.json" ? templates.ReadStyles(json) : templates.Read(json);
        if (failure)
            return Failure{name + ": " + failure->message};
    }
    return {};
}

} // namespace warren
