/*
 * Takes a component through its life: Create registers it with the scene, UpdateLive turns changes
 * of state into OnEnable and OnDisable, and RunDestroyHooks ends it. Flags record how far it has
 * come, so repeated calls don't repeat hooks.
 */
#include "engine/Component.h"

#include "engine/Console.h"
#include "engine/Record.h"
#include "engine/Scene.h"

namespace warren {

const Record<Component>& Component::Settings() {
    static const Record<Component> Fields = {{"isEnabled", &Component::_isEnabled}};
    return Fields;
}

Scene& Component::GetScene() const {
    return _owner->GetScene();
}

void Component::SetEnabled(bool isEnabled) {
    _isEnabled = isEnabled;
    UpdateLive();
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (!_isLive || IsDestroyed()) {
        Console::Write(Console::Severity::Error, "A routine needs an active owner: " + _owner->name);
        return {};
    }
    _hasRoutines = true;
    return GetScene().Routines().Start(*this, std::move(routine));
}

void Component::StopRoutines() {
    if (std::exchange(_hasRoutines, false))
        GetScene().Routines().StopAll(*this);
}

void Component::Create() {
    if (std::exchange(_isCreated, true))
        return;
    GetScene().Register(*this);
    OnCreate();
}

void Component::UpdateLive() {
    const bool isLive = _isCreated && _isEnabled && _owner->_isLive;
    if (isLive == _isLive || IsDestroyed())
        return;

    // Stored before the hooks run, so that a hook that calls SetEnabled is compared with the new
    // state.
    _isLive = isLive;
    if (!isLive) {
        OnDisable();
        return;
    }
    if (!_hasStarted && (_hooks & Start))
        GetScene().AwaitStart(*this);
    OnEnable();
}

void Component::RunDestroyHooks() {
    // A component that isn't live gets no OnDisable here, and one that Create never reached gets
    // no OnDestroy.
    if (std::exchange(_isLive, false))
        OnDisable();
    if (std::exchange(_isCreated, false))
        OnDestroy();
}

} // namespace warren
