/*
 * Loads news and lists them as rows on a page. OnStart hands Fetch to a PageLoader, which runs it.
 * A successful response goes to Show, and a failure goes back to the loader, which offers another
 * attempt.
 */
#include "app/menu/news/NewsPageContent.h"

#include "backend/social/RemoteNewsUpdateManager.h"
#include "core/TransformExtensions.h"
#include "engine/text/Terms.h"
#include "shell/App.h"
#include "shell/menu/PageLoader.h"
#include "ui/Child.h"
#include "ui/Label.h"

namespace warren {

void NewsPageContent::OnStart() {
    PulloutPageContent::OnStart();
    _loader = &Owner().AddComponent<PageLoader>();
    // Must be set before Begin, which starts the loading.
    _loader->fetch = [this] { return Fetch(); };
    _loader->Begin();
}

Routine NewsPageContent::Fetch() {
    const auto result = co_await AppOf(*this).Client<RemoteNewsUpdateManager>().GetNewsUpdates(this);
    if (result.success)
        Show(result.success->responseObject);
    else
        _loader->OfferAnotherAttempt(*result.failure);
}

void NewsPageContent::Show(const GetNewsUpdatesResponse& response) const {
    const Element& area = Child<Element>(*this, "news");
    // Removes the rows of an earlier response, so that loading again doesn't show news twice.
    TransformExtensions::DestroyChildren(area.Owner());
    // The hint that there is no news appears just for an empty list.
    Child<Element>(*this, "nothing").Owner().SetActive(response.newsUpdates.empty());
    for (const NewsUpdate& update : response.newsUpdates) {
        SceneObject& row = area.GetCanvas()->Make("news_row", &area.Owner());
        auto& text = Child<Label>(*row.GetComponent<Element>(), "text");
        // Translates news that ship with the game. Their text is a term.
        if (MediaOf(*this).terms.Has(update.text, "en"))
            text.SetTerm(update.text);
        else
            text.SetText(update.text);
    }
}

} // namespace warren
