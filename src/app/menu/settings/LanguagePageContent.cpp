/*
 * Lists the languages as choices and opens the list at the current one. A press applies the new
 * language and sends the settings at once, and only then does a routine fetch the backend's texts.
 * If the fetch fails, the same ApplyLanguage is called with the previous code, so both directions
 * update the app, the settings and the page alike.
 */
#include "app/menu/settings/LanguagePageContent.h"

#include "backend/kingdom/ZBPRemoteReferenceDataManager.h"
#include "core/LanguageHelper.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/session/SettingsSender.h"
#include "ui/Child.h"
#include "ui/keys/FormNavigation.h"
#include "ui/panels/ActivityView.h"
#include "ui/pullout/PulloutMenu.h"

#include <algorithm>

namespace warren {

void LanguagePageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    for (const std::string_view code : LanguageCode::All)
        rows.AddChoice(
            std::string(LanguageHelper::LanguageDisplayByCode(code)),
            [this, code] { return AppOf(*this).LanguageCode() == code; },
            [this, code] { OnLanguageCodePressed(code); });
}

void LanguagePageContent::OnStart() {
    SettingsPage::OnStart();
    constexpr float BelowTop = 0.3f;
    Child<ScrollList>(*this, "list").JumpTo(IndexOfChosen(), BelowTop);
    BeginAtChosen();
}

int LanguagePageContent::IndexOfChosen() const {
    const auto chosen = std::ranges::find(LanguageCode::All, AppOf(*this).LanguageCode());
    // Rows are added in the order of LanguageCode::All with no header before them, so a position
    // there is also the row's index: the third code is row 2. A code that isn't in the list gives
    // one past the last row.
    return static_cast<int>(chosen - LanguageCode::All.begin());
}

void LanguagePageContent::BeginAtChosen() const {
    // If the list has no cell for the row, the default selection stays as it was.
    if (const CellView* row = Child<ScrollList>(*this, "list").CellAt(IndexOfChosen()))
        GetFormNavigation()->defaultSelection = row->GetComponent<Control>();
}

void LanguagePageContent::ApplyLanguage(std::string_view code) const {
    AppOf(*this).SetLanguageCode(code);
    AppOf(*this).Settings().Send();
    BeginAtChosen();
    ShowAnew();
}

void LanguagePageContent::OnLanguageCodePressed(std::string_view code) {
    // Has to be read before ApplyLanguage replaces the code. FetchTexts takes it by value, because
    // the routine outlives this local string.
    const std::string before(AppOf(*this).LanguageCode());
    ApplyLanguage(code);
    StartRoutine(FetchTexts(before));
}

// Fetches the texts of the backend in the new language. If that fails, returns to the previous language.
Routine LanguagePageContent::FetchTexts(std::string languageBefore) {
    ActivityView::Guard busy = ActivityView::Display(GetPulloutMenu()->Owner());
    const auto result = co_await AppOf(*this).Client<ZBPRemoteReferenceDataManager>().GetReferenceData(this);
    busy.End();
    if (result.success)
        co_return;
    // Sends the settings a second time, because the new language was already sent before the
    // fetch.
    ApplyLanguage(languageBefore);
    // Shows the cause as a term, because the failure's own message isn't in the restored language.
    Toast::DisplayError(std::string(Toast::CauseOf(*result.failure)));
}

} // namespace warren
