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

struct ObjectPlan;

// Scene objects described as JSON. A file holds templates by name:
//
//     "wall": {"components": {"CollisionComponent": {"isSolid": true}}, "children": {"display": {}}},
//     "wall_wood": {"is": "wall", "components": {"BurnableComponent": {}}}
//
// `is` names the base template. The object's own values override inherited ones member by member, and null removes an
// inherited value. Children are objects, too: they may have an `is`, and a derived template overrides them by name.
// Besides `components` and `children` an object may have a `layer`, a `position` [x, y], an `isActive` and a `style`.
//
// A component may also stand next to `children`, without `components` around it: any key with a capital initial is one.
//
// A style holds settings for the look, by component. They are defaults: the template's own settings override them.
//
//     styles     "title": {"Label": {"size": 24}}, "small_title": {"is": "title", "Label": {"size": 18}}
//     templates  "greeting": {"style": "title", "Label": {"text": "Hello"}}
class ObjectTemplates {
public:
    // `common` names a component that every object gets, even if its template doesn't mention it.
    explicit ObjectTemplates(const ComponentTypes& types, std::string common = {});
    ~ObjectTemplates();

    // Adds all templates or styles of a file. They replace those that have the same name in files read earlier.
    [[nodiscard]] std::optional<Failure> Read(std::string_view json);
    [[nodiscard]] std::optional<Failure> ReadStyles(std::string_view json);

    // Builds every template once, to find misspelt components and settings.
    [[nodiscard]] std::optional<Failure> Check() const;

    std::vector<std::string> Names() const;

    // Creates an object that isn't in a scene yet. Null if the template is missing or faulty, which is logged.
    std::unique_ptr<SceneObject> Make(std::string_view name) const;

    // A shared object of this template that never enters a scene, for reading its settings. Null if there is no such
    // template.
    const SceneObject* Example(std::string_view name) const;

private:
    struct Template;
    using TemplateByName = std::unordered_map<std::string, std::unique_ptr<Template>>;

    Result<std::unique_ptr<SceneObject>> Build(std::string_view name) const;
    Result<const Template*> Complete(std::string_view name) const;
    std::optional<Failure> Inherit(nlohmann::ordered_json& object) const;
    Result<nlohmann::ordered_json> StyleNamed(std::string_view name, int depth = 0) const;
    std::optional<Failure> ReadComponents(ObjectPlan& plan, const nlohmann::ordered_json& object) const;
    Result<ObjectPlan> ReadPlan(const std::string& name, const nlohmann::ordered_json& object) const;

    const ComponentTypes& _types;
    std::string _common;
    mutable TemplateByName _templates;
    TemplateByName _styles;
};

} // namespace warren
