#pragma once

#include "core/TransformExtensions.h"
#include "core/TypeName.h"
#include "engine/Scene.h"

#include <string>
#include <string_view>

namespace warren {

void ReportMissingChild(const Component& screen, std::string_view path, std::string_view what);

SceneObject& MakeStandIn(const Component& screen, std::string_view path);

// Finds a part of a screen. Call it once, when the screen is created:
//
//     void SettingsPage::OnCreate() {
//         _save = &Child<Button>(*this, "save");
//     }
//
// Returns the first descendant of that name. The path "footer/save" means a "save" directly inside a "footer".
//
// If the template lacks the part, logs an error and returns an invisible stand-in, so that the rest of the screen
// works.
template<class Part> Part& Child(const Component& screen, std::string_view path) {
    SceneObject* object = TransformExtensions::FindRecursive(screen.Owner(), path);
    if (object) {
        if (Part* part = object->GetComponent<Part>())
            return *part;
    }
    ReportMissingChild(screen, path, TypeName(typeid(Part)));
    SceneObject& standIn = object ? *object : MakeStandIn(screen, path);
    Part* part = standIn.GetComponent<Part>(); // exists already if `Part` is Element
    return part ? *part : standIn.AddComponent<Part>();
}

} // namespace warren
