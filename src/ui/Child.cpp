#include "ui/Child.h"

#include "core/Logger.h"

namespace warren {

SceneObject* FindChild(const SceneObject& owner, std::string_view path) {
    const size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    for (const auto& child : owner.Children()) {
        if (child->name == name) {
            if (slash == path.npos)
                return child.get();
            if (SceneObject* found = FindChild(*child, path.substr(slash + 1)))
                return found;
        }
        if (SceneObject* found = FindChild(*child, path))
            return found;
    }
    return nullptr;
}

void ReportMissingChild(const Component& screen, std::string_view path, std::string_view what) {
    LogError(screen, "the template \"" + screen.Owner().name + "\" has no " + std::string(what) + " named \"" +
                         std::string(path) + "\"");
}

} // namespace warren
