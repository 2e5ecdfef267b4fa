/*
 * Turns JSON templates into scene objects in two stages. Reading stores the JSON by name. The
 * first request for a template merges its base into it and converts the result, with its style and
 * children, into an ObjectPlan that is kept, so later requests go straight to creating objects
 * from the plan. Complete and Inherit call each other along the chain of bases, and ReadPlan
 * enters such a chain for each child that has an `is`. Faults travel back as Failure values and
 * collect the names of places on the way.
 */
#include "engine/ObjectTemplates.h"

#include "engine/Console.h"

#include <algorithm>
#include <functional>
#include <nlohmann/json.hpp>

namespace warren {

namespace {

using Json = nlohmann::ordered_json;

Failure At(std::string_view place, const std::string& message) {
    return {std::string(place) + ": " + message};
}

} // namespace

// A template, or one of its children, after parsing. Component names are already looked up, so objects can be created
// from it quickly.
struct ObjectPlan {
    struct ComponentPlan {
        std::string name;
        const ComponentTypes::Type* type;
        Json settings;
    };

    std::string name;
    int layer = 0;
    bool isActive = true;
    Vector3 position;
    std::vector<ComponentPlan> components;
    std::vector<ObjectPlan> children;
};

namespace {

bool IsComponentName(const std::string& key) {
    return !key.empty() && key[0] >= 'A' && key[0] <= 'Z';
}

// Moves components that stand next to `children` into `components`, so that merging templates has to handle only one
// notation.
void GatherComponents(Json& object) {
    if (!object.is_object())
        return;
    Json gathered = Json::object();
    // {"Label": {"size": 24}, "layer": 2} becomes {"components": {"Label": {"size": 24}}, "layer":
    // 2}. If a component stands in both places, the later one replaces the earlier one as a whole.
    for (auto& [key, value] : object.items()) {
        if (IsComponentName(key))
            gathered["components"][key] = std::move(value);
        else if (key == "components" && value.is_object())
            gathered["components"].update(value);
        else
            gathered[key] = std::move(value);
    }
    object = std::move(gathered);
    if (const auto children = object.find("children"); children != object.end() && children->is_object()) {
        // A null child stays null, so that the merge can remove the inherited child.
        for (Json& child : *children)
            GatherComponents(child);
    }
}

std::optional<Failure> ReadAll(std::string_view text,
                               const std::function<void(const std::string& name, Json&& value)>& take) {
    Result<Json> json = ParseJson(text);
    if (!json)
        return Failure{json.Error()};
    if (!json->is_object())
        return Failure{"templates by name are expected"};
    // Entries are passed on one by one, so those before a faulty one are already stored when
    // reading fails.
    for (auto& [name, value] : json->items()) {
        if (!value.is_object())
            return At(name, "an object is expected");
        take(name, std::move(value));
    }
    return {};
}

Result<std::unique_ptr<SceneObject>> MakeObject(const ObjectPlan& plan) {
    auto object = std::make_unique<SceneObject>(plan.name);
    object->layer = plan.layer;
    object->SetActive(plan.isActive);
    object->SetLocalPosition(plan.position);
    // A fault in the Label of the child "display" of "wall" is reported as "wall: display.Label:
    // ...". The objects created so far are freed on return.
    for (const auto& [name, type, settings] : plan.components) {
        Component& component = object->AddComponent(type->make());
        if (settings.empty())
            continue;
        if (const auto failure = type->readSettings(settings, component))
            return At(plan.name + "." + name, failure->message);
    }
    for (const ObjectPlan& childPlan : plan.children) {
        auto child = MakeObject(childPlan);
        if (!child)
            return At(plan.name, child.Error());
        object->AddChild(std::move(*child));
    }
    return object;
}

bool IsPoint(const Json& json) {
    return json.is_array() && json.size() == 2 && json[0].is_number() && json[1].is_number();
}

// False if the key is unknown or the value has the wrong type. Components and children are read elsewhere.
bool ReadProperty(ObjectPlan& plan, const std::string& key, const Json& value) {
    if (key == "layer" && value.is_number_integer())
        plan.layer = value.get<int>();
    else if (key == "isActive" && value.is_boolean())
        plan.isActive = value.get<bool>();
    else if (key == "position" && IsPoint(value))
        plan.position = {value[0].get<float>(), value[1].get<float>(), 0};
    else
        return key == "is" || key == "style" || key == "components" || (key == "children" && value.is_object());
    return true;
}

// Adds the style's settings; the object's own settings override them.
std::optional<Failure> AddStyleDefaults(Json& components, const Json& style, const std::string& common) {
    // With {"size": 24} in the style and {"text": "Hello"} in the object, the component gets both.
    // A style may add the common component, which every object has, but no other that the object
    // lacks.
    for (const auto& [typeName, settings] : style.items()) {
        if (!components.contains(typeName) && typeName != common)
            return Failure{"is for a " + typeName};
        Json merged = settings;
        merged.merge_patch(components.value(typeName, Json::object()));
        components[typeName] = std::move(merged);
    }
    return {};
}

} // namespace

// Holds the JSON as read until Complete merges the base into it and sets `plan`. Styles use only
// `json`.
struct ObjectTemplates::Template {
    Json json;
    std::optional<ObjectPlan> plan;
    std::unique_ptr<SceneObject> example;
    bool isCompleting = false;
};

// `types` is kept by reference, and plans hold pointers that its Find returned, so it must outlive
// this object.
ObjectTemplates::ObjectTemplates(const ComponentTypes& types, std::string common)
    : _types(types), _common(std::move(common)) {}
// Defined here because destroying the maps needs the full definition of Template.
ObjectTemplates::~ObjectTemplates() = default;

std::optional<Failure> ObjectTemplates::Read(std::string_view text) {
    return ReadAll(text, [this](const std::string& name, Json&& value) {
        GatherComponents(value);
        // A new entry drops the old plan and example. Read all files before the first Make or
        // Example: templates that are already completed keep the values they took from a replaced
        // base, and pointers to its example become invalid.
        auto& entry = _templates[name] = std::make_unique<Template>();
        entry->json = std::move(value);
    });
}

std::optional<Failure> ObjectTemplates::ReadStyles(std::string_view text) {
    return ReadAll(text, [this](const std::string& name, Json&& value) {
        auto& entry = _styles[name] = std::make_unique<Template>();
        entry->json = std::move(value);
    });
}

std::optional<Failure> ObjectTemplates::Check() const {
    for (const std::string& name : Names()) {
        // Completing the templates wouldn't be enough, because component settings are read only
        // when MakeObject creates the components.
        if (const auto object = Build(name); !object)
            return Failure{object.Error()};
    }
    return {};
}

std::vector<std::string> ObjectTemplates::Names() const {
    std::vector<std::string> names;
    for (const auto& [name, entry] : _templates)
        names.push_back(name);
    // The hash map has no fixed order. Sorting makes Check report the same fault first each time.
    std::sort(names.begin(), names.end());
    return names;
}

std::unique_ptr<SceneObject> ObjectTemplates::Make(std::string_view name) const {
    auto object = Build(name);
    if (object)
        return std::move(*object);
    Console::Write(Console::Severity::Error, object.Error());
    return nullptr;
}

const SceneObject* ObjectTemplates::Example(std::string_view name) const {
    const auto entry = _templates.find(std::string(name));
    if (entry == _templates.end())
        return nullptr;
    // Created on first use and owned by the template. After a failure it stays null, so the next
    // call tries again and logs again.
    if (!entry->second->example)
        entry->second->example = Make(name);
    return entry->second->example.get();
}

Result<std::unique_ptr<SceneObject>> ObjectTemplates::Build(std::string_view name) const {
    const auto complete = Complete(name);
    if (!complete)
        return Failure{complete.Error()};
    return MakeObject(*(*complete)->plan);
}

// Parses the template when it is first needed.
Result<const ObjectTemplates::Template*> ObjectTemplates::Complete(std::string_view name) const {
    const auto found = _templates.find(std::string(name));
    if (found == _templates.end())
        return Failure{"There is no template named " + std::string(name)};

    Template& entry = *found->second;
    if (entry.plan)
        return &entry;
    // If "a" is based on "b" and "b" on "a", completing "a" leads back here while its flag is set.
    // Without this check the recursion wouldn't end. A child whose `is` names the template around
    // it is caught in the same way.
    if (entry.isCompleting)
        return At(name, "the template inherits from itself or holds itself");

    entry.isCompleting = true;
    // Merges in place, so templates derived from this one can copy JSON that already includes all
    // its bases.
    std::optional<Failure> failure = Inherit(entry.json);
    if (!failure) {
        Result<ObjectPlan> plan = ReadPlan(found->first, entry.json);
        if (plan)
            entry.plan = std::move(*plan);
        else
            failure = Failure{plan.Error()};
    }
    // Reset after a failure, too; otherwise the next request would wrongly report that the
    // template inherits from itself.
    entry.isCompleting = false;
    if (failure)
        return At(name, failure->message);
    return &entry;
}

// Merges the object with the template that its `is` names.
std::optional<Failure> ObjectTemplates::Inherit(Json& object) const {
    const auto base = object.find("is");
    if (base == object.end())
        return {};
    if (!base->is_string())
        return Failure{"\"is\" names a template"};
    const auto inherited = Complete(base->get<std::string>());
    if (!inherited)
        return Failure{inherited.Error()};
    // Works on a copy, so the base stays as it is. {"layer": 1, "isActive": false} patched with
    // {"is": "wall", "layer": null} gives {"isActive": false, "is": "wall"}.
    Json merged = (*inherited)->json;
    merged.merge_patch(object);
    object = std::move(merged);
    return {};
}

Result<Json> ObjectTemplates::StyleNamed(std::string_view name, int depth) const {
    constexpr int MostSteps = 16;
    const auto found = _styles.find(std::string(name));
    if (found == _styles.end())
        return Failure{"there is no style named " + std::string(name)};
    // Finds cycles by counting instead of a flag. Depths 0 to 16 pass, so a chain may have 17
    // styles; a longer one is refused even without a cycle.
    if (depth > MostSteps)
        return At(name, "the style inherits from itself");
    Json style = found->second->json;
    const auto base = style.find("is");
    if (base == style.end())
        return style;
    if (!base->is_string())
        return At(name, "\"is\" names a style");
    Result<Json> inherited = StyleNamed(base->get<std::string>(), depth + 1);
    if (!inherited)
        return At(name, inherited.Error());
    // The result must hold only components, because AddStyleDefaults would take a remaining `is`
    // for a component name.
    style.erase("is");
    inherited->merge_patch(style);
    return inherited;
}

std::optional<Failure> ObjectTemplates::ReadComponents(ObjectPlan& plan, const Json& object) const {
    // A copy, because the style is added to it. The template's JSON must stay free of style
    // defaults, since a derived template may name another style.
    Json components = object.value("components", Json::object());
    if (!components.is_object())
        return Failure{"\"components\" holds settings by name"};
    if (const auto styleName = object.find("style"); styleName != object.end()) {
        if (!styleName->is_string())
            return Failure{"\"style\" names a style"};
        const Result<Json> style = StyleNamed(styleName->get<std::string>());
        if (!style)
            return Failure{style.Error()};
        // The object is already merged with its base, so inherited settings override the style,
        // too: with size 10 from the base and 24 from the style, the size is 10.
        if (const auto failure = AddStyleDefaults(components, *style, _common))
            return Failure{"the style " + styleName->get<std::string>() + " " + failure->message};
    }
    // The common component is added first, with empty settings if the object doesn't mention it.
    // The loop below skips it so that it isn't added twice.
    if (!_common.empty())
        plan.components.push_back({_common, _types.Find(_common), components.value(_common, Json::object())});
    for (const auto& [typeName, settings] : components.items()) {
        if (typeName == _common)
            continue;
        const ComponentTypes::Type* type = _types.Find(typeName);
        if (!type)
            return Failure{"there is no component named " + typeName};
        plan.components.push_back({typeName, type, settings});
    }
    return {};
}

// Converts an object's JSON. The object must already be merged with its base template, but its children needn't be.
Result<ObjectPlan> ObjectTemplates::ReadPlan(const std::string& name, const Json& object) const {
    ObjectPlan plan;
    plan.name = name;
    if (const auto failure = ReadComponents(plan, object))
        return Failure{failure->message};
    // This must come before the children are read, because it also ensures that `children` is an
    // object.
    for (const auto& [key, value] : object.items()) {
        if (!ReadProperty(plan, key, value))
            return Failure{"\"" + key + "\" is unknown or of the wrong kind"};
    }
    const auto children = object.find("children");
    if (children == object.end())
        return plan;
    for (const auto& [childName, described] : children->items()) {
        // Merging a copy leaves the child's `is` open in the template's JSON. A derived template
        // can therefore replace "sign" by "lamp" there, and the child then takes nothing from
        // "sign".
        Json child = described;
        if (const auto failure = Inherit(child))
            return At(childName, failure->message);
        Result<ObjectPlan> childPlan = ReadPlan(childName, child);
        if (!childPlan)
            return At(childName, childPlan.Error());
        plan.children.push_back(std::move(*childPlan));
    }
    return plan;
}

} // namespace warren
