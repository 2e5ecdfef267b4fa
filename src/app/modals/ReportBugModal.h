#pragma once

#include "ui/panels/Modal.h"
#include "ui/panels/ModalDisplayer.h"

namespace warren {

class LocalizedStatusText;
class TextField;
struct BugReport;

// Lets the player report a problem. The report includes the scene, the level and the last lines of the log.
//
//     ReportBugModal::Display(Modals());
class ReportBugModal final : public Modal {
public:
    static void Display(ModalDisplayer& displayer);

    void OnCreate() override;
    void OnStart() override;

private:
    Routine ActionButtonPressed();
    BugReport GenerateBugReport() const;

    TextField* _descriptionField = nullptr;
    LocalizedStatusText* _errorText = nullptr;
};

} // namespace warren
