/*
 * Prefers the message that came with the failure, shown as it is, and falls back to a translated
 * term when it is absent or empty.
 */
#include "app/menu/FailureText.h"

#include "backend/RequestFailureInfo.h"
#include "ui/pullout/PulloutPage.h"

namespace warren {

void FailureText::Display(const PulloutPage& page, const RequestFailureInfo& failure) {
    if (failure.error && !failure.error->message.empty())
        page.Toast().DisplayErrorText(failure.error->message, PulloutPage::ToastDuration);
    else
        page.Toast().DisplayErrorTerm("Errors/NO_INTERNET", PulloutPage::ToastDuration);
}

} // namespace warren
