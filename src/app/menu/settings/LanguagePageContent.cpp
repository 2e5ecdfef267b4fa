#include "app/menu/settings/LanguagePageContent.h"

#include "app/App.h"
#include "core/LanguageHelper.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPage.h"

namespace warren {

void LanguagePageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    for (const std::string_view code : LanguageCode::All)
        rows.AddChoice(
            std::string(LanguageHelper::LanguageDisplayByCode(code)),
            [code] { return App::Instance()->LanguageCode() == code; }, [this, code] { OnLanguageCodePressed(code); });
}

void LanguagePageContent::Speak(std::string_view code) const {
    App::Instance()->SetLanguageCode(code);
    App::Instance()->Settings().Send();
    ShowAnew();
}

void LanguagePageContent::OnLanguageCodePressed(std::string_view code) {
    const std::string before(App::Instance()->LanguageCode());
    Speak(code);
    StartRoutine(FetchTexts(before));
}

// What the backend says comes in the new language too, or all stays as it was.
Routine LanguagePageContent::FetchTexts(std::string languageBefore) {
    GetPulloutMenu()->SetIsLoading(true, true);
    const auto result = co_await App::Instance()->GetServer().referenceDataManager.GetReferenceData(this);
    GetPulloutMenu()->SetIsLoading(false, false);
    if (result.success)
        co_return;
    Speak(languageBefore);
    GetPulloutPage()->Toast().DisplayErrorTerm("Errors/NO_INTERNET", PulloutPage::ToastDuration);
}

} // namespace warren
