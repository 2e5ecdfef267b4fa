#pragma once

namespace warren {

class Component;

// A component that hears the keys while its layer is the active one.
class IKeyListener {
public:
    int keyListenerLayer = 0;

    virtual ~IKeyListener() = default;
    virtual void SetKeyListeningEnabled(bool isEnabled) = 0;
};

namespace KeyListenerExtensions {

// Every listener on the component's object and below it moves to the layer, and listens if that is the active one.
void SetKeyListenerLayerRecursive(const Component& component, int layer, int activeLayer);

} // namespace KeyListenerExtensions

} // namespace warren
