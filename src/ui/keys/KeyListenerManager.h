#pragma once

#include "engine/Component.h"
#include "engine/input/PlayerAction.h"

#include <functional>
#include <vector>

namespace warren {

class KeyListenerBase;

// What a text field takes for itself: nothing, the keys that write a line, or also those that lead from line to line.
enum class Typing { None, Line, Lines };

// Decides who hears the keyboard and the controllers. One layer of listeners does; what opens over the others
// activates its own, and what closes gives back to the one before. One press has one taker.
class KeyListenerManager final : public Component {
public:
    // Null when the scene has none: then nobody listens.
    static KeyListenerManager* Find(const Scene& scene);

    // To be called once the component exists; the devices must live longer.
    void ListenTo(const InputDevices& devices) { _devices = &devices; }

    const InputDevices* Devices() const { return _devices; }

    // Gives an action the keys that the player has chosen for it, and takes away those that he has chosen for others.
    // Set while something is played: it is done to all who listen on the lowest layer, beside that.
    std::function<void(PlayerAction&)> applyChosenKeys;

    // 0 when none was ever activated.
    int CurrentActiveLayer() const { return _layerHistory.empty() ? 0 : _layerHistory.back(); }
    bool IsActive(int layer) const { return !_isSilenced && layer == CurrentActiveLayer(); }

    // A new scene clears the history.
    void SetActiveKeyListenerLayer(int layer, bool clearHistory = false);

    // For who closes: the layer before this one listens again. When another has been opened over it, that one keeps the
    // keys, and will give them back past this layer.
    void RestoreLastActiveKeyListenerLayer(int closedLayer);

    // Nobody listens, whatever opens or closes meanwhile, until the current layer is restored.
    void DisableAllListeners();
    void RestoreCurrentlyActiveKeyListenerLayer();

    // As long as a text field has the keys that write, nobody here hears them.
    void SetTyping(Typing typing);

    // Whether the player used a key or a controller last, and no mouse or finger.
    bool AreKeysInUse() const { return _areKeysInUse; }

    void Update() override;

private:
    friend class KeyListenerBase;

    void Add(KeyListenerBase& listener);
    void ForgetWhatLedHere();
    void TakeFromOthers(const KeyListenerBase& taker, const PlayerAction& action);
    void Read(PlayerAction& action) const;
    void NoticeDevice();
    void ReadAfresh(const KeyListenerBase& listener) const;
    void ApplyLayer() const;

    const InputDevices* _devices = nullptr;
    std::vector<int> _layerHistory;
    bool _isSilenced = false;
    Typing _typing = Typing::None;
    bool _areKeysInUse = false;
    std::vector<Binding> _takenLast; // in this scene
    std::vector<Binding> _ledHere;   // taken last where he was before; not heard until it is forgotten
    float _secondsHere = 0;
    std::vector<Ref<KeyListenerBase>> _listeners; // topmost first; some may be silent by now
    std::vector<Ref<KeyListenerBase>> _told;      // in this frame
};

} // namespace warren
