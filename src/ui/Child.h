#pragma once

#include "core/TypeName.h"
#include "engine/Scene.h"
#include "engine/SceneObject.h"

#include <string>
#include <string_view>

namespace warren {

// The first object of that name below `owner`, in the order of the hierarchy; null when there is none. "footer/save"
// looks for one inside the other.
SceneObject* FindChild(const SceneObject& owner, std::string_view path);

void ReportMissingChild(const Component& screen, std::string_view path, std::string_view what);

// How a screen gets hold of its parts, once, when it is created:
//
//     void SettingsPage::OnCreate() {
//         _save = &Child<Button>(*this, "save");
//     }
//
// A part that the template lacks is reported with the names of both, and an unseen one stands in for it, so that the
// rest of the screen works.
template<class Part> Part& Child(const Component& screen, std::string_view path) {
    SceneObject* object = FindChild(screen.Owner(), path);
    if (object) {
        if (Part* part = object->GetComponent<Part>())
            return *part;
    }
    ReportMissingChild(screen, path, TypeName(typeid(Part)));
    SceneObject& standIn = object ? *object : screen.GetScene().Create(std::string(path), &screen.Owner());
    if (!object)
        standIn.SetActive(false);
    return standIn.AddComponent<Part>();
}

} // namespace warren
