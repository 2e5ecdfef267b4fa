#pragma once

#include "ui/panels/Modal.h"
#include "ui/panels/ModalDisplayer.h"

namespace warren {

class LocalizedStatusText;
class TextField;
struct BugReport;

// Lets the player tell what went wrong. The report says by itself where he was, and has the last lines of the log.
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
