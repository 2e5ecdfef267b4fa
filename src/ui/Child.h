#pragma once

#include "core/TransformExtensions.h"
#include "core/TypeName.h"
#include "engine/Scene.h"

#include <string>
#include <string_view>

namespace warren {

void ReportMissingChild(const Component& screen, std::string_view path, std::string_view what);

SceneObject& MakeStandIn(const Component& screen, std::string_view path);

// How a screen gets hold of its parts, once, when it is created:
//
//     void SettingsPage::OnCreate() {
//         _save = &Child<Button>(*this, "save");
//     }
//
// The first of that name counts; "footer/save" is the one directly inside the other.
//
// A part that the template lacks is reported with the names of both, and an unseen one stands in for it, so that the
// rest of the screen works.
template<class Part> Part& Child(const Component& screen, std::string_view path) {
    SceneObject* object = TransformExtensions::FindRecursive(screen.Owner(), path);
    if (object) {
        if (Part* part = object->GetComponent<Part>())
            return *part;
    }
    ReportMissingChild(screen, path, TypeName(typeid(Part)));
    SceneObject& standIn = object ? *object : MakeStandIn(screen, path);
    Part* part = standIn.GetComponent<Part>(); // every element has an Element
    return part ? *part : standIn.AddComponent<Part>();
}

} // namespace warren
