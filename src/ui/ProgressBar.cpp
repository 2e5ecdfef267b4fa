/*
 * Shows progress by moving anchors: the right one of the fill and both horizontal ones of the
 * runner. SetProgress() jumps to a value, while SetProgressAnimated() only prepares an easing that
 * Update() advances and shows.
 */
#include "ui/ProgressBar.h"

#include "core/TransformExtensions.h"
#include "engine/Record.h"
#include "engine/Scene.h"
#include "ui/Child.h"
#include "ui/Element.h"

#include <algorithm>

namespace warren {

const Record<ProgressBar>& ProgressBar::Settings() {
    static const Record<ProgressBar> Fields = {Component::Settings(), {"progress", &ProgressBar::_firstProgress}};
    return Fields;
}

void ProgressBar::OnCreate() {
    _fill = &Child<Element>(*this, "fill");
    if (const SceneObject* runner = TransformExtensions::FindRecursive(Owner(), "runner"))
        _runner = runner->GetComponent<Element>();
    // Must follow the lookup of the children, because Show() does nothing without `_fill`.
    SetProgress(_firstProgress);
}

void ProgressBar::SetProgress(float progress) {
    // Drops a running animation, so that Update() doesn't move the bar away from the new value.
    _progress = {};
    _progress.current = std::clamp(progress, 0.f, 1.f);
    Show();
}

void ProgressBar::SetProgressAnimated(float progress, RealSeconds duration) {
    if (duration.seconds <= 0)
        return SetProgress(progress);
    // A call during an animation continues from the displayed value: a bar at 0.4 on its way to
    // 0.8 starts towards 1 from 0.4.
    _progress = {Progress(), std::clamp(progress, 0.f, 1.f), duration.seconds, EaseFunction::QuadraticOut};
}

void ProgressBar::Update() {
    if (_progress.tickDuration <= 0 || _progress.IsComplete())
        return;
    _progress.Update(GetScene().clock.unscaledDelta);
    Show();
}

void ProgressBar::Show() const {
    if (!_fill)
        return; // OnCreate() hasn't run yet
    const float progress = Progress();
    _fill->EditPlace().anchorMax.x = progress;
    // With equal anchors the runner moves but isn't stretched.
    if (_runner)
        _runner->EditPlace().anchorMin.x = _runner->EditPlace().anchorMax.x = progress;
}

} // namespace warren
