#include "ui/keys/FormNavigation.h"

#include "core/Ancestors.h"
#include "core/BehaviourExtensions.h"
#include "core/PlayerActionExtensions.h"
#include "engine/Record.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/SelectionExtensions.h"
#include "ui/Toggle.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"
#include "ui/panels/ActivityView.h"

#include <algorithm>
#include <set>
#include <utility>
#include <vector>

namespace warren {

namespace {

bool IsTab(const Control& control) {
    const Toggle* toggle = control.GetComponent<Toggle>();
    return toggle && toggle->Group();
}

Nav Opposite(Nav direction) {
    return static_cast<Nav>((static_cast<int>(direction) + 2) % 4);
}

// False if the control is scrolled out of sight, unless `from` is in the same scrolled area.
bool IsInSightFrom(const Control& from, const Control& control) {
    const Element& element = *control.GetComponent<Element>();
    for (const Element* around = element.Parent(); around; around = around->Parent()) {
        if (around->clips && !Ancestors::Contain(&from.Owner(), around->Owner()) &&
            !around->RectOnCanvas().Contains(element.MiddleOnCanvas()))
            return false;
    }
    return true;
}

// Controls outside of any listener belong to the scene, which has the lowest layer.
int LayerOf(const Control& control) {
    const IKeyListener* listener = Ancestors::Find<IKeyListener>(&control.Owner());
    return listener ? listener->keyListenerLayer : KeyListenerLayer::Base;
}

// Whether the form asks a question, like a modal. Then Return presses the default button even if nothing is selected,
// for example after a click.
bool LiesOverTheMenu(const FormNavigation& form) {
    return form.keyListenerLayer > KeyListenerLayer::PulloutMenu;
}

bool ShareRow(const Control& one, const Control& other) {
    const Rect a = one.GetComponent<Element>()->RectOnCanvas();
    const Rect b = other.GetComponent<Element>()->RectOnCanvas();
    return a.y < b.YMax() && b.y < a.YMax();
}

} // namespace

const Record<FormNavigation>& FormNavigation::Settings() {
    static const Record<FormNavigation> Fields = {Component::Settings(),
                                                  {"isRing", &FormNavigation::isRing},
                                                  {"defaultSelection", &FormNavigation::_defaultSelectionName},
                                                  {"sliderSpeed", &FormNavigation::sliderSpeed}};
    return Fields;
}

void FormNavigation::OnCreate() {
    if (!_defaultSelectionName.empty() && !defaultSelection)
        defaultSelection = &Child<Control>(*this, _defaultSelectionName);
}

void FormNavigation::SetBackKey(Key key) {
    _backKey = key;
    if (!actionSet)
        return;
    std::vector<Binding>& bindings = actionSet->back.bindings;
    std::erase_if(bindings, [](const Binding& binding) { return std::holds_alternative<Key>(binding); });
    if (key != Key::None)
        bindings.insert(bindings.begin(), key);
    // The start button of controllers corresponds to Escape, so it leads back only if that key does.
    const auto isStart = [](const Binding& binding) {
        const auto* control = std::get_if<ControllerControl>(&binding);
        return control && std::ranges::count(PlayerActionExtensions::StartControls, *control) > 0;
    };
    std::erase_if(bindings, isStart);
    if (key == Key::Escape)
        PlayerActionExtensions::AddControllerStartBinding(actionSet->back);
}

Canvas& FormNavigation::GetCanvas() const {
    return *GetComponent<Element>()->GetCanvas();
}

// Returns the selected control, but null if a modal or a sheet covers it, because keys must not reach it then.
Control* FormNavigation::Selected() const {
    const SceneObject* object = GetCanvas().Selected();
    Control* control = object ? object->GetComponent<Control>() : nullptr;
    if (!control || !control->IsActiveAndEnabled())
        return nullptr;
    return LayerOf(*control) == keyListenerLayer ? control : nullptr;
}

bool FormNavigation::IsResponsibleFor(const Control& control) const {
    const FormNavigation* form = Ancestors::Find<FormNavigation>(&control.Owner());
    return !form || form == this;
}

bool FormNavigation::IsValidSelectable(const Control& candidate, const Control& current) const {
    if (!SelectableExtensions::IsReachable(candidate))
        return false;
    if (SelectableExtensions::GetExplicitNavigation(current))
        return true;
    const bool isFree = !Ancestors::Find<IKeyListener>(&candidate.Owner());
    return LayerOf(candidate) == keyListenerLayer && !(isFree && Ancestors::Find<FormNavigation>(&current.Owner()));
}

Control* FormNavigation::FindDefault() const {
    Control* control = defaultSelection.Get();
    return control && SelectableExtensions::IsReachable(*control)
               ? control
               : SelectableExtensions::FindHighestSelectable(Owner());
}

void FormNavigation::SelectDefault() {
    if (const Control* control = FindDefault())
        LoggingSelector::Select(GetCanvas(), &control->Owner(), "FormNavigation.SelectDefault");
}

void FormNavigation::BeginSelection() {
    const KeyListenerManager* keys = KeyListenerManager::Find(GetScene());
    if (keys && keys->AreKeysInUse())
        SelectDefault();
    else
        LoggingSelector::DeselectCurrent(GetCanvas(), "FormNavigation.BeginSelection");
}

void FormNavigation::BeginSelectionAt(Control* first) {
    const Ref<Control> usual = std::exchange(defaultSelection, first);
    BeginSelection();
    defaultSelection = usual;
}

void FormNavigation::UpdateActions(FormNavigationActionSet& actions) {
    KeyListener::UpdateActions(actions);
    Control* selected = Selected();
    if (!selected && LiesOverTheMenu(*this) && actions.select.WasReleased())
        selected = FindDefault();
    if (selected && !IsResponsibleFor(*selected))
        selected = nullptr;
    // If nothing listens for the submission of the form, the submit key toggles the selected check box.
    PlayerAction& press =
        selected && selected->GetComponent<Toggle>() && !onFormSubmit.HasListeners() && actions.submit.WasReleased()
            ? actions.submit
            : actions.select;
    if (selected && SelectableExtensions::IsReachable(*selected) && TakeRelease(press))
        Submit(selected->Owner());
    else if (onFormSubmit.HasListeners() && !ActivityView::IsCovered(*this) && TakeRelease(actions.submit))
        onFormSubmit.Raise();
    else if (onBackPressed.HasListeners() && TakeRelease(actions.back))
        onBackPressed.Raise();
    else
        Navigate(actions, selected);
    if (selected && selected->ChangesSideways())
        ChangeSideways(actions, *selected);
}

void FormNavigation::Submit(SceneObject& selected) const {
    LastPress& last = GetCanvas().lastPress;
    const double time = GetScene().clock.realTime;
    const bool isMeant = !last.IsFollowedBy(&selected, time);
    last.Note(isMeant ? &selected : nullptr, time);
    if (isMeant)
        TellListeners(&selected, [](InputListener& listener) { listener.OnSubmit(); });
}

void FormNavigation::ChangeSideways(FormNavigationActionSet& actions, Control& slider) {
    if (actions.navRight.IsHeld() || actions.navLeft.IsHeld()) {
        const float amount = sliderSpeed * GetScene().clock.unscaledDelta;
        slider.ChangeSideways(actions.navRight.IsHeld() ? amount : -amount);
    } else if (TakeRelease(actions.navRight) || TakeRelease(actions.navLeft)) {
        slider.EndChangeSideways();
        onSliderValueChanged.Raise(slider);
    }
}

void FormNavigation::Navigate(FormNavigationActionSet& actions, const Control* selected) {
    if (!selected && Selected())
        return; // the selected control belongs to another form
    PlayerAction* const moves[] = {&actions.navPrevious, &actions.navNext,  &actions.navUp,
                                   &actions.navDown,     &actions.navRight, &actions.navLeft};
    const auto move = std::ranges::find_if(moves, &PlayerAction::WasPressed);
    const bool isAsked = move != std::end(moves) || (!selected && actions.select.WasReleased());
    if (!isAsked || (!selected && !FindDefault()))
        return; // a form without controls leaves the keys to the listeners below it
    (void)(move != std::end(moves) ? TakePress(**move) : TakeRelease(actions.select));
    if (!selected)
        return SelectDefault();
    if (*move == &actions.navPrevious)
        NavigateTo(NextInReadingOrder(*selected, Nav::Left, Nav::Up));
    else if (*move == &actions.navNext)
        NavigateTo(NextInReadingOrder(*selected, Nav::Right, Nav::Down));
    else if (*move == &actions.navUp || *move == &actions.navDown)
        NavigateTo(NextRow(*selected, *move == &actions.navUp));
    else if (!selected->ChangesSideways()) {
        const Nav side = *move == &actions.navRight ? Nav::Right : Nav::Left;
        NavigateTo(isRing || IsTab(*selected) ? NextOrWrapAround(*selected, side) : Neighbour(*selected, side));
    }
}

Control* FormNavigation::Neighbour(const Control& from, Nav direction) const {
    if (const ExplicitNavigation* navigation = SelectableExtensions::GetExplicitNavigation(from))
        return navigation->links[static_cast<size_t>(direction)].Get();
    const auto isValid = [&](const Control& candidate) {
        return IsValidSelectable(candidate, from) && IsInSightFrom(from, candidate);
    };
    const SceneObject& all = GetCanvas().Owner();
    const bool isSideways = direction == Nav::Left || direction == Nav::Right;
    Control* inRow = isSideways
                         ? SelectableExtensions::FindNearest(from, all, direction,
                                                             [&](const Control& candidate) {
                                                                 return ShareRow(from, candidate) && isValid(candidate);
                                                             })
                         : nullptr;
    return inRow ? inRow : SelectableExtensions::FindNearest(from, all, direction, isValid);
}

// The next control in this direction that can be selected. Explicit links may lead through disabled controls, and may
// form a circle.
Control* FormNavigation::NextValidSelectable(const Control& from, Nav direction) const {
    std::vector<const Control*> visited = {&from};
    for (Control* next = Neighbour(from, direction); next; next = Neighbour(*next, direction)) {
        if (IsValidSelectable(*next, from))
            return next;
        if (std::ranges::find(visited, next) != visited.end())
            return nullptr;
        visited.push_back(next);
    }
    return nullptr;
}

// The last control in that direction. Calls the base class's Neighbour(), because that of ScrollerFormNavigation stops
// at rows of a list that aren't visible yet.
Control* FormNavigation::LastValidSelectable(const Control& from, Nav direction) const {
    std::set<const Control*> visited = {&from};
    Control* last = nullptr;
    const Control* at = &from;
    while (Control* next = FormNavigation::Neighbour(*at, direction)) {
        if (!visited.insert(next).second)
            break;
        if (IsValidSelectable(*next, *at))
            last = next;
        at = next;
    }
    return last;
}

Control* FormNavigation::NextOrWrapAround(const Control& from, Nav direction) const {
    Control* next = NextValidSelectable(from, direction);
    return next ? next : LastValidSelectable(from, Opposite(direction));
}

// In a row of text fields, up and down move sideways, because left and right move the caret.
Control* FormNavigation::NextRow(const Control& from, bool isUp) const {
    Control* beside = NeighbourInRow(from, isUp ? Nav::Left : Nav::Right);
    if (beside && SceneObjectExtensions::IsInputField(&from.Owner()) &&
        SceneObjectExtensions::IsInputField(&beside->Owner()))
        return beside;
    return NextOrWrapAround(from, isUp ? Nav::Up : Nav::Down);
}

Control* FormNavigation::NeighbourInRow(const Control& from, Nav side) const {
    Control* next = Neighbour(from, side);
    return next && IsValidSelectable(*next, from) && ShareRow(from, *next) ? next : nullptr;
}

// The next control in reading order, for Tab: along the row, then at the beginning of the next row.
Control* FormNavigation::NextInReadingOrder(const Control& from, Nav along, Nav onwards) const {
    if (Control* next = NeighbourInRow(from, along))
        return next;
    Control* next = NextOrWrapAround(from, onwards);
    std::set<const Control*> visited; // links may lead in a circle
    for (Control* each = next; each && !ShareRow(*each, from) && visited.insert(each).second;
         each = NeighbourInRow(*each, Opposite(along)))
        next = each;
    return next;
}

// Selects the control at the end of the frame, so that all listeners of this frame see the same selection.
void FormNavigation::NavigateTo(Control* next) {
    if (!next)
        return;
    BehaviourExtensions::OnEndOfFrame(*this, [this, target = Ref(next)] {
        if (!target || !SelectableExtensions::IsReachable(*target))
            return;
        LoggingSelector::Select(GetCanvas(), &target->Owner(), "FormNavigation.NavigateTo");
        GetCanvas().lastPress = {}; // allows a quick second press, because the player sees the new selection
        onNavigate.Raise(*target);
    });
}

} // namespace warren
