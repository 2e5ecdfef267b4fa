#pragma once

#include "engine/ComponentTypes.h"
#include "engine/SceneObject.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace warren {

// Scene objects described as data. A file holds templates by name:
//
//     "wall": {"components": {"CollisionComponent": {"isSolid": true}}, "children": {"display": {}}},
//     "wall_wood": {"is": "wall", "components": {"BurnableComponent": {}}}
//
// What `is` names is taken first and the template's own values are laid over it, member by member; a null takes away
// what was inherited. Besides `components` and `children` an object may have a `layer`, a `position` [x, y] and an
// `isActive`.
class ObjectTemplates {
public:
    explicit ObjectTemplates(const ComponentTypes& types);
    ~ObjectTemplates();

    // Templates of a later file replace those of the same name.
    [[nodiscard]] std::optional<Failure> Read(std::string_view json);

    // Makes every template once, which finds misspelt components and settings.
    [[nodiscard]] std::optional<Failure> Check() const;

    std::vector<std::string> Names() const;

    // An object of that kind that is in no scene yet; null when there is no such template or it is faulty, which is
    // reported.
    std::unique_ptr<SceneObject> Make(std::string_view name) const;

    // An object of that kind that never enters a scene: for questions about the kind.
    const SceneObject* Example(std::string_view name) const;

private:
    struct Template;

    Result<std::unique_ptr<SceneObject>> Build(std::string_view name) const;
    Result<const Template*> Complete(std::string_view name) const;

    const ComponentTypes& _types;
    mutable std::unordered_map<std::string, std::unique_ptr<Template>> _templates;
};

} // namespace warren
