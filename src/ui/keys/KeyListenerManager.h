#pragma once

#include "engine/Component.h"
#include "engine/input/PlayerAction.h"

#include <functional>
#include <vector>

namespace warren {

class KeyListenerBase;

// The keys that a text field needs: none, those for a single line, or also those that move between lines.
enum class Typing { None, Line, Lines };

// Decides which listeners get the keyboard and the controllers: those of the active layer. A window that opens
// activates its own layer, and restores the previous one when it closes. Each press is handled by one listener only.
class KeyListenerManager final : public Component {
public:
    // Null if the scene has none. Then no listener gets any keys.
    static KeyListenerManager* Find(const Scene& scene);

    // Call this after the component is created. The devices must outlive it.
    void ListenTo(const InputDevices& devices) { _devices = &devices; }

    const InputDevices* Devices() const { return _devices; }

    // Replaces an action's default keys by those that the player has chosen, and removes keys that are chosen for other
    // actions. Set while a level is played. Applied to all listeners of the lowest layer.
    std::function<void(PlayerAction&)> applyChosenKeys;

    // The layer whose listeners get the keys; 0 if none has been activated.
    int CurrentActiveLayer() const { return _layerHistory.empty() ? 0 : _layerHistory.back(); }
    bool IsActive(int layer) const { return !_isSilenced && layer == CurrentActiveLayer(); }

    // Lets only the listeners of this layer get keys. When a new scene begins, set `clearHistory` to forget all other
    // layers.
    void SetActiveKeyListenerLayer(int layer, bool clearHistory = false);

    // Call this when a window closes: activates the layer below it. If a newer window is open, it keeps the keys. When
    // the newer window closes, the layer closed here isn't activated again.
    void RestoreLastActiveKeyListenerLayer(int closedLayer);

    // Disables the listeners of all layers, even of layers that are activated later. Lasts until the next function is
    // called or a new scene begins.
    void DisableAllListeners();
    void RestoreCurrentlyActiveKeyListenerLayer();

    // While a text field is edited, no listener gets the keys that the field needs.
    void SetTyping(Typing typing);

    // Whether the player's last input came from a keyboard or controller, not from a mouse or finger.
    bool AreKeysInUse() const { return _areKeysInUse; }

    void Update() override;

private:
    friend class KeyListenerBase;

    void Add(KeyListenerBase& listener);
    void ListenToIgnoredBindingsAgain();
    void TakeFromOthers(const KeyListenerBase& taker, const PlayerAction& action);
    void Read(PlayerAction& action) const;
    void DetectDevice();
    void IgnoreHeldKeys(const KeyListenerBase& listener) const;
    void ApplyLayer() const;

    const InputDevices* _devices = nullptr;
    std::vector<int> _layerHistory;
    bool _isSilenced = false;
    Typing _typing = Typing::None;
    bool _areKeysInUse = false;
    std::vector<Binding> _lastHandledBindings; // keys and buttons of the last handled press in this scene
    std::vector<Binding> _ignoredBindings;     // keys and buttons that led to this scene; ignored for a moment
    float _secondsSinceTransition = 0;
    std::vector<Ref<KeyListenerBase>> _listeners;        // topmost first; may include listeners that have been disabled
    std::vector<Ref<KeyListenerBase>> _updatedListeners; // updated in this frame
};

} // namespace warren
