#include "app/menu/news/NewsPageContent.h"

#include "app/App.h"
#include "app/Toast.h"
#include "engine/text/Terms.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPage.h"

namespace warren {

void NewsPageContent::OnStart() {
    PulloutPageContent::OnStart();
    StartRoutine(Fetch());
}

Routine NewsPageContent::Fetch() {
    GetPulloutMenu()->SetIsLoading(true, true);
    const auto result = co_await App::Instance()->GetServer().newsUpdateManager.GetNewsUpdates(this);
    GetPulloutMenu()->SetIsLoading(false, false);
    if (result.success)
        Show(result.success->responseObject);
    else
        Toast::DisplayFailure(*result.failure);
}

void NewsPageContent::Show(const GetNewsUpdatesResponse& response) const {
    const Element& area = Child<Element>(*this, "news");
    Child<Element>(*this, "nothing").Owner().SetActive(response.newsUpdates.empty());
    for (const NewsUpdate& update : response.newsUpdates) {
        SceneObject& row = area.GetCanvas()->Make("news_row", &area.Owner());
        auto& text = Child<Label>(*row.GetComponent<Element>(), "text");
        // What comes with the game is written in every language.
        if (MediaOf(*this).terms.Has(update.text, "en"))
            text.SetTerm(update.text);
        else
            text.SetText(update.text);
    }
}

} // namespace warren
