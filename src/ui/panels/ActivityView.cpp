/*
 * Keeps a cover over a busy object for as long as it has holds. Display reuses the cover among the
 * object's direct children or makes one, and adds a hold whose id the returned guard carries.
 * Ending the guard erases that hold; LateUpdate erases holds whose time is up, fades the cover and
 * destroys it once it is idle and transparent. A cover over the whole canvas also takes the
 * selection and the keys, and returns them when no hold is left.
 */
#include "ui/panels/ActivityView.h"

#include "core/Logger.h"
#include "engine/PerGame.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/KeyListenerManager.h"
#include "ui/panels/SkeletonActivityIndicator.h"
#include "ui/panels/Waiting.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

constexpr float FadeSeconds = 0.15f;
// Seconds before the busy animation appears. Most responses arrive earlier, and the animation would hide what the
// player has chosen.
constexpr float SecondsWithoutIndicator = 0.5f;

} // namespace

ActivityView::Guard::Guard(Guard&& other) noexcept
    : _view(std::exchange(other._view, nullptr)), _id(std::exchange(other._id, 0)) {}

ActivityView::Guard& ActivityView::Guard::operator=(Guard&& other) noexcept {
    // After the swap, `other` ends this guard's former hold. When a new guard replaces an old one
    // for the same object, the holds therefore overlap and the cover stays busy.
    std::swap(_view, other._view);
    std::swap(_id, other._id);
    return *this;
}

void ActivityView::Guard::End() {
    const Ref<ActivityView> view = std::exchange(_view, nullptr);
    if (!view)
        return;
    // Ids count up within a view, so a guard whose hold has already timed out erases nothing here,
    // rather than another guard's hold.
    std::erase_if(view->_holds, [this](const Hold& hold) { return hold.id == _id; });
    if (view->_holds.empty())
        view->FreeInputs();
}

Event<>& OnWaiting() {
    static PerGame<Event<>> event;
    return *event;
}

ActivityView* ActivityView::Find(const SceneObject& covered) {
    for (const auto& child : covered.Children()) {
        if (ActivityView* view = child->GetComponent<ActivityView>())
            return view;
    }
    return nullptr;
}

ActivityView::Guard ActivityView::Display(SceneObject& covered, RealSeconds longest) {
    // This also finds a cover that is still fading out; the new hold makes it fade in again from
    // its current alpha.
    ActivityView* view = Find(covered);
    if (!view) {
        Canvas& canvas = *covered.GetComponent<Element>()->GetCanvas();
        view = &canvas.Make<ActivityView>("activity_view", &covered);
        view->Owner().name = DefaultName;
    }
    return view->Add(longest);
}

ActivityView::Guard ActivityView::DisplayOverAll(Canvas& canvas, RealSeconds longest) {
    Guard guard = Display(canvas.Owner(), longest);
    guard._view->Owner().SetSiblingIndex(canvas.Owner().Children().size());
    guard._view->TakeInputs();
    return guard;
}

ActivityView::Guard ActivityView::Add(RealSeconds longest) {
    if (_holds.empty())
        Owner().ForEachComponent<SkeletonActivityIndicator>([](auto& indicator) { indicator.StartActivity(); });
    const auto time = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<float>(longest.seconds));
    _holds.push_back({++_lastId, Clock::now() + time});
    return {*this, _lastId};
}

bool ActivityView::IsCovered(const Component& component) {
    for (const SceneObject* object = &component.Owner(); object; object = object->Parent()) {
        // A cover without holds is only fading out and no longer blocks anything.
        if (const ActivityView* view = Find(*object); view && !view->_holds.empty())
            return true;
    }
    return false;
}

void ActivityView::OnCreate() {
    GetComponent<Element>()->tint.a = 0;
}

void ActivityView::LateUpdate() {
    const float seconds = GetScene().clock.unscaledDelta;
    if (std::erase_if(_holds, [now = Clock::now()](const Hold& hold) { return hold.end <= now; }) > 0)
        LogWarning(*this, "something was busy for too long");

    const bool isBusy = !_holds.empty();
    Element& element = *GetComponent<Element>();
    element.isTouchable = isBusy;
    if (!isBusy) {
        // Needed after a timeout, when no guard has freed the inputs; otherwise it does nothing.
        FreeInputs();
        Owner().ForEachComponent<SkeletonActivityIndicator>([](auto& indicator) { indicator.StopActivity(); });
    }
    _alpha = std::clamp(_alpha + (isBusy ? seconds : -seconds) / FadeSeconds, 0.f, 1.f);
    // Squared for a soft start: after 0.075 seconds `_alpha` is 0.5 and the tint 0.25.
    element.tint.a = _alpha * _alpha;
    _age += seconds;
    // The figures stay transparent for 0.5 seconds and are opaque at 0.65. Each child needs an
    // Element.
    for (const auto& figure : Owner().Children())
        figure->GetComponent<Element>()->tint.a = std::clamp((_age - SecondsWithoutIndicator) / FadeSeconds, 0.f, 1.f);
    if (!isBusy && _alpha == 0)
        GetScene().Destroy(Owner());
    if (isBusy)
        OnWaiting().Raise();
}

void ActivityView::TakeInputs() {
    // A second call must not save the selection again, because the first has already cleared it.
    if (std::exchange(_hasInputs, true))
        return;
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    _selectedBefore = canvas.Selected();
    LoggingSelector::SelectAnywhere(canvas, nullptr, "ActivityView.TakeInputs");
    if (KeyListenerManager* keys = KeyListenerManager::Find(GetScene()))
        keys->DisableAllListeners();
}

void ActivityView::FreeInputs() {
    if (!std::exchange(_hasInputs, false))
        return;
    if (KeyListenerManager* keys = KeyListenerManager::Find(GetScene()))
        keys->RestoreCurrentlyActiveKeyListenerLayer();
    Canvas* canvas = IsDestroyed() ? nullptr : GetComponent<Element>()->GetCanvas();
    // Keeps a selection that was made in the meantime, and doesn't return to an object that is now
    // hidden.
    if (canvas && !canvas->Selected() && _selectedBefore && _selectedBefore->IsActiveInHierarchy())
        LoggingSelector::SelectAnywhere(*canvas, _selectedBefore.Get(), "ActivityView.FreeInputs");
}

} // namespace warren
