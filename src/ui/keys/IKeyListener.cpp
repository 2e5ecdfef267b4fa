/*
 * Puts a whole subtree of listeners on one layer, storing the number before switching because
 * KeyListenerManager::Add() reads it when a listener starts.
 */
#include "ui/keys/IKeyListener.h"

#include "engine/SceneObject.h"

namespace warren {

void KeyListenerExtensions::SetKeyListenerLayerRecursive(const Component& component, int layer, int activeLayer) {
    for (IKeyListener* listener : component.Owner().GetComponentsInChildren<IKeyListener>(true)) {
        listener->keyListenerLayer = layer;
        listener->SetKeyListeningEnabled(layer == activeLayer);
    }
}

} // namespace warren
