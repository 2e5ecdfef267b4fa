#include "app/menu/news/NewsPageContent.h"

#include "app/menu/PageLoader.h"
#include "backend/social/RemoteNewsUpdateManager.h"
#include "engine/text/Terms.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "ui/Child.h"
#include "ui/Label.h"

namespace warren {

void NewsPageContent::OnStart() {
    PulloutPageContent::OnStart();
    auto& loader = Owner().AddComponent<PageLoader>();
    loader.fetch = [this] { return Fetch(); };
    loader.Begin();
}

Routine NewsPageContent::Fetch() {
    const auto result = co_await App::Instance()->Client<RemoteNewsUpdateManager>().GetNewsUpdates(this);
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
