/*
 * Handles a part that a template lacks: one function logs which screen misses what, the other adds
 * an inactive object to the scene, below the screen's owner, for Child() to put the part on.
 */
#include "ui/Child.h"

#include "core/Logger.h"
#include "engine/Scene.h"
#include "ui/Element.h"

namespace warren {

void ReportMissingChild(const Component& screen, std::string_view path, std::string_view what) {
    LogError(screen, "the template \"" + screen.Owner().name + "\" has no " + std::string(what) + " named \"" +
                         std::string(path) + "\"");
}

SceneObject& MakeStandIn(const Component& screen, std::string_view path) {
    auto object = std::make_unique<SceneObject>(std::string(path));
    object->SetActive(false);
    object->AddComponent<Element>();
    return screen.GetScene().Add(std::move(object), &screen.Owner());
}

} // namespace warren
