/*
 * Queues success and failure messages as callbacks in a routine, which runs them once no
 * transition screen is loaded and the scene has a main notification panel.
 */
#include "app/Toast.h"

#include "app/App.h"
#include "ui/Label.h"
#include "ui/panels/NotificationPanel.h"

#include <functional>
#include <utility>

namespace warren::Toast {

namespace {

constexpr RealSeconds Duration = 3;

// `display` is taken by value so that the coroutine owns it across the frames it waits.
Routine OnceItIsSeen(SceneTransitioner& transitioner, std::function<void(NotificationPanel&)> display) {
    while (transitioner.IsTransitionScreenLoaded() || !NotificationPanel::FindMainPanel(transitioner.GetScene()))
        co_await NextFrame();
    display(*NotificationPanel::FindMainPanel(transitioner.GetScene()));
}

void Display(std::function<void(NotificationPanel&)> display) {
    SceneTransitioner& transitioner = App::Instance()->Transitioner();
    transitioner.StartRoutine(OnceItIsSeen(transitioner, std::move(display)));
}

} // namespace

void DisplaySuccess(std::string term, std::string value) {
    Display([term = std::move(term), value = std::move(value)](NotificationPanel& panel) {
        panel.Text().SetParam("0", value);
        panel.DisplaySuccessTerm(term, Duration);
    });
}

void DisplayFailure(const RequestFailureInfo& failure) {
    // Copies the message now, because the panel may show it many frames after the caller's
    // `failure` is gone. An empty message falls back to the term for unknown errors.
    const std::string words = failure.error ? failure.error->message : std::string();
    Display([words](NotificationPanel& panel) {
        if (words.empty())
            panel.DisplayErrorTerm("Errors/UNKNOWN", Duration);
        else
            panel.DisplayErrorText(words, Duration);
    });
}

} // namespace warren::Toast
