/*
 * Joins the toggles of an object into one ToggleGroup and reports which of them is on. OnEnable
 * subscribes to each toggle, and one that goes on leads through Tell to the event. OnDisable
 * undoes both steps, so the two calls must alternate.
 */
#include "ui/EventToggleGroup.h"

#include "core/Logger.h"
#include "core/SceneObjectExtensions.h"

#include <algorithm>

namespace warren {

void EventToggleGroup::OnEnable() {
    if (_toggles.empty())
        Owner().ForEachComponent<Toggle>([this](Toggle& toggle) { _toggles.emplace_back(&toggle); }, true);
    // Erasing a destroyed toggle moves up those behind it: without toggle 1, toggle 2 gets index
    // 1.
    std::erase_if(_toggles, [](const Ref<Toggle>& toggle) { return !toggle; });
    ToggleGroup& group = SceneObjectExtensions::AddComponentIfMissing<ToggleGroup>(Owner());
    for (const Ref<Toggle>& toggle : _toggles) {
        if (toggle->Group() && toggle->Group() != &group)
            LogError(*this, "EventToggleGroup is trying to register a Toggle that is a member of another group.");
        toggle->SetGroup(&group);
        _subscriptions.push_back(toggle->onValueChanged.Add([this](bool isOn) {
            if (isOn)
                Tell();
        }));
    }
}

void EventToggleGroup::OnDisable() {
    // Goes first, so that a change caused by leaving the group isn't reported.
    _subscriptions.clear();
    for (const Ref<Toggle>& toggle : _toggles) {
        if (toggle)
            toggle->SetGroup(nullptr);
    }
}

void EventToggleGroup::Tell() {
    ToggleGroup* group = GetComponent<ToggleGroup>();
    Toggle* active = group ? group->Active() : nullptr;
    if (!active)
        return;
    const auto place = std::ranges::find(_toggles, Ref<Toggle>(active));
    onActiveTogglesChanged.Raise(*group, *active,
                                 place == _toggles.end() ? -1 : static_cast<int>(place - _toggles.begin()));
}

void EventToggleGroup::ActivateToggleIndex(int index) {
    if (index < 0 || index >= static_cast<int>(_toggles.size()))
        return;
    const Ref<Toggle> toggle = _toggles[static_cast<size_t>(index)];
    // A toggle that is off reports through its subscription, so calling Tell for it as well would
    // report twice.
    if (toggle && toggle->IsOn())
        Tell();
    else if (toggle)
        toggle->SetIsOn(true);
}

} // namespace warren
