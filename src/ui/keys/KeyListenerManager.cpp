#include "ui/keys/KeyListenerManager.h"

#include "core/InputExtensions.h"
#include "engine/Scene.h"
#include "ui/keys/KeyListener.h"
#include "ui/keys/KeyListenerLayer.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// This controller button closes a menu, but restarts the round in a level. On a keyboard, two different keys do that.
constexpr Binding BackButton = ControllerControl::Action2;

// Whether a text field needs this key. Up, down and Return leave a single-line field; Tab leaves any.
bool IsNeededForTyping(const Binding& binding, Typing typing) {
    const Key* key = std::get_if<Key>(&binding);
    if (!key || typing == Typing::None)
        return false;
    if (typing == Typing::Lines && (*key == Key::Up || *key == Key::Down || *key == Key::Return))
        return true;
    return (*key >= Key::A && *key <= Key::Digit0) || *key == Key::Backspace ||
           (*key >= Key::Space && *key <= Key::RightBracket) || *key == Key::Delete || *key == Key::Left ||
           *key == Key::Right;
}

bool HaveCommonBinding(const PlayerAction& a, const PlayerAction& b) {
    return std::ranges::find_first_of(a.bindings, b.bindings) != a.bindings.end();
}

bool IsSilent(const Ref<KeyListenerBase>& listener) {
    return !listener || !listener->IsListening();
}

} // namespace

KeyListenerManager* KeyListenerManager::Find(const Scene& scene) {
    return scene.Find<KeyListenerManager>();
}

void KeyListenerManager::SetActiveKeyListenerLayer(int layer, bool clearHistory) {
    if (clearHistory) {
        _layerHistory.clear();
        _isSilenced = false;
        _secondsSinceTransition = 0;
        // A transition clears the history twice. The second time, keeps the keys that are already ignored.
        if (!_lastHandledBindings.empty())
            _ignoredBindings = std::exchange(_lastHandledBindings, {});
    }
    // Removes an earlier entry of the same layer. Otherwise the layer would become active again after its window has
    // closed.
    if (!_layerHistory.empty())
        _layerHistory.erase(std::remove(_layerHistory.begin() + 1, _layerHistory.end(), layer), _layerHistory.end());
    if (layer != CurrentActiveLayer())
        _layerHistory.push_back(layer);
    if (layer != KeyListenerLayer::Base)
        std::erase(_ignoredBindings, BackButton);
    ApplyLayer();
}

void KeyListenerManager::RestoreLastActiveKeyListenerLayer(int closedLayer) {
    const std::vector<Binding> closedBy = std::exchange(_lastHandledBindings, {});
    const bool isCurrent = closedLayer == CurrentActiveLayer();
    const auto closed = std::ranges::find(_layerHistory.rbegin(), _layerHistory.rend(), closedLayer);
    if (_layerHistory.size() > 1 && closed < _layerHistory.rend() - 1)
        _layerHistory.erase(closed.base() - 1);
    // If the closed layer was between two entries of the same layer, keeps only one of them.
    const auto [repeated, end] = std::ranges::unique(_layerHistory);
    _layerHistory.erase(repeated, end);
    if (!isCurrent)
        return;
    if (CurrentActiveLayer() == KeyListenerLayer::Base && std::ranges::count(closedBy, BackButton) > 0) {
        _ignoredBindings.push_back(BackButton);
        _secondsSinceTransition = 0;
    }
    ApplyLayer();
}

void KeyListenerManager::DisableAllListeners() {
    _isSilenced = true;
    ApplyLayer();
}

void KeyListenerManager::RestoreCurrentlyActiveKeyListenerLayer() {
    _isSilenced = false;
    ApplyLayer();
}

void KeyListenerManager::ApplyLayer() const {
    for (IKeyListener* listener : GetScene().FindAll<IKeyListener>())
        listener->SetKeyListeningEnabled(IsActive(listener->keyListenerLayer));
}

void KeyListenerManager::SetTyping(Typing typing) {
    if (typing == _typing)
        return;
    _typing = typing;
    for (const Ref<KeyListenerBase>& listener : _listeners) {
        if (!IsSilent(listener))
            IgnoreHeldKeys(*listener);
    }
}

// Ignores keys that are already held, because they were meant for something else.
void KeyListenerManager::IgnoreHeldKeys(const KeyListenerBase& listener) const {
    for (PlayerAction* action : listener._actions) {
        Read(*action);
        action->Ignore();
    }
}

void KeyListenerManager::Add(KeyListenerBase& listener) {
    if (applyChosenKeys && listener.keyListenerLayer == KeyListenerLayer::Base) {
        for (PlayerAction* action : listener._actions)
            applyChosenKeys(*action);
    }
    std::erase_if(_listeners, [&](const Ref<KeyListenerBase>& each) { return IsSilent(each) || each == &listener; });
    const auto below = std::ranges::find_if(
        _listeners, [&](const Ref<KeyListenerBase>& each) { return each->_enabledOrder < listener._enabledOrder; });
    _listeners.insert(below, &listener);
}

void KeyListenerManager::Read(PlayerAction& action) const {
    if (_devices)
        action.ReadFrom(*_devices, [this](const Binding& binding) {
            return !IsNeededForTyping(binding, _typing) &&
                   std::ranges::find(_ignoredBindings, binding) == _ignoredBindings.end();
        });
}

void KeyListenerManager::DetectDevice() {
    if (!_devices)
        return;
    const Controller* controller = _devices->ActiveController();
    if (InputExtensions::IsMouseActive(*_devices) || !_devices->Touches().empty())
        _areKeysInUse = false;
    else if (_devices->Keys().IsAnyDown() || (controller && controller->IsInUse()))
        _areKeysInUse = true;
}

void KeyListenerManager::Update() {
    DetectDevice();
    ListenToIgnoredBindingsAgain();
    std::erase_if(_listeners, IsSilent);
    _updatedListeners = _listeners; // a copy, because listeners may be added during the update
    for (const Ref<KeyListenerBase>& listener : _updatedListeners) {
        for (PlayerAction* action : listener->_actions) {
            Read(*action);
            action->Update();
        }
    }
    for (const Ref<KeyListenerBase>& listener : _updatedListeners) {
        if (!IsSilent(listener))
            listener->HearActionSet();
    }
}

// Stops ignoring the keys that led to this scene: 0.8 seconds after the transition, and only once they are released.
// Players often press such a key again, because changing scenes takes a moment, but in the new scene it may do
// something else.
void KeyListenerManager::ListenToIgnoredBindingsAgain() {
    constexpr float SecondsToLookAround = 0.8f;
    if (!_isSilenced)
        _secondsSinceTransition += GetScene().clock.unscaledDelta;
    if (_secondsSinceTransition > SecondsToLookAround)
        std::erase_if(_ignoredBindings,
                      [this](const Binding& binding) { return !_devices || !IsDown(binding, *_devices); });
}

void KeyListenerManager::TakeFromOthers(const KeyListenerBase& taker, const PlayerAction& action) {
    _lastHandledBindings = action.bindings;
    for (const Ref<KeyListenerBase>& listener : _listeners) {
        if (IsSilent(listener) || listener == &taker)
            continue;
        for (PlayerAction* other : listener->_actions) {
            if (HaveCommonBinding(*other, action))
                other->Ignore();
        }
    }
}

} // namespace warren
