#pragma once

namespace warren {

class Component;

// A component that receives keys while its layer is the active one.
class IKeyListener {
public:
    int keyListenerLayer = 0;

    virtual ~IKeyListener() = default;
    virtual void SetKeyListeningEnabled(bool isEnabled) = 0;
};

namespace KeyListenerExtensions {

// Moves all listeners on the component's object and below it to the layer, and enables them if that layer is active.
void SetKeyListenerLayerRecursive(const Component& component, int layer, int activeLayer);

} // namespace KeyListenerExtensions

} // namespace warren
