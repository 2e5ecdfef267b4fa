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

// Scene objects described as data. A file holds templates by name:
//
//     "wall": {"components": {"CollisionComponent": {"isSolid": true}}, "children": {"display": {}}},
//     "wall_wood": {"is": "wall", "components": {"BurnableComponent": {}}}
//
// What `is` names is taken first and the object's own values are laid over it, member by member; a null takes away what
// was inherited. Children are objects like any other: they have an `is` of their own, and whoever inherits them lays
// values over them by name. Besides `components` and `children` an object may have a `layer`, a `position` [x, y], an
// `isActive` and a `style`.
//
// A component may also stand beside `children`, without `components` around it: what begins with a capital is one.
//
// How things look stands apart from what they are. A style holds settings by component, which count where the template
// says nothing itself:
//
//     styles     "title": {"Label": {"size": 24}}, "small_title": {"is": "title", "Label": {"size": 18}}
//     templates  "greeting": {"style": "title", "Label": {"text": "Hello"}}
class ObjectTemplates {
public:
    // Every object has the component that `common` names, even where no template mentions it.
    explicit ObjectTemplates(const ComponentTypes& types, std::string common = {});
    ~ObjectTemplates();

    // Templates of a later file replace those of the same name.
    [[nodiscard]] std::optional<Failure> Read(std::string_view json);
    [[nodiscard]] std::optional<Failure> ReadStyles(std::string_view json);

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
