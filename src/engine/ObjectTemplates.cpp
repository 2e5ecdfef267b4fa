#include "engine/ObjectTemplates.h"

#include "engine/Console.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace warren {

namespace {

using Json = nlohmann::ordered_json;

Failure At(std::string_view place, const std::string& message) {
    return {std::string(place) + ": " + message};
}

// Part of a template, ready to be made again and again: names are looked up once.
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

Result<ObjectPlan> ReadPlan(const std::string& name, const Json& json, const ComponentTypes& types) {
    ObjectPlan plan;
    plan.name = name;
    for (const auto& [key, value] : json.items()) {
        if (key == "layer" && value.is_number_integer()) {
            plan.layer = value.get<int>();
        } else if (key == "isActive" && value.is_boolean()) {
            plan.isActive = value.get<bool>();
        } else if (key == "position" && value.is_array() && value.size() == 2 && value[0].is_number() &&
                   value[1].is_number()) {
            plan.position = {value[0].get<float>(), value[1].get<float>(), 0};
        } else if (key == "components" && value.is_object()) {
            for (const auto& [typeName, settings] : value.items()) {
                const ComponentTypes::Type* type = types.Find(typeName);
                if (!type)
                    return At(name, "there is no component named " + typeName);
                plan.components.push_back({typeName, type, settings});
            }
        } else if (key == "children" && value.is_object()) {
            for (const auto& [childName, child] : value.items()) {
                Result<ObjectPlan> childPlan = ReadPlan(childName, child, types);
                if (!childPlan)
                    return At(name, childPlan.Error());
                plan.children.push_back(std::move(*childPlan));
            }
        } else if (key != "is") {
            return At(name, "\"" + key + "\" is unknown or of the wrong kind");
        }
    }
    return plan;
}

Result<std::unique_ptr<SceneObject>> MakeObject(const ObjectPlan& plan) {
    auto object = std::make_unique<SceneObject>(plan.name);
    object->layer = plan.layer;
    object->SetActive(plan.isActive);
    object->SetLocalPosition(plan.position);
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

} // namespace

struct ObjectTemplates::Template {
    Json json;
    std::optional<ObjectPlan> plan;
    std::unique_ptr<SceneObject> example;
    bool isCompleting = false;
};

ObjectTemplates::ObjectTemplates(const ComponentTypes& types) : _types(types) {}
ObjectTemplates::~ObjectTemplates() = default;

std::optional<Failure> ObjectTemplates::Read(std::string_view text) {
    Result<Json> json = ParseJson(text);
    if (!json)
        return Failure{json.Error()};
    if (!json->is_object())
        return Failure{"templates by name are expected"};
    for (auto& [name, value] : json->items()) {
        if (!value.is_object())
            return At(name, "an object is expected");
        auto& entry = _templates[name] = std::make_unique<Template>();
        entry->json = std::move(value);
    }
    return {};
}

std::optional<Failure> ObjectTemplates::Check() const {
    for (const std::string& name : Names()) {
        if (const auto object = Build(name); !object)
            return Failure{object.Error()};
    }
    return {};
}

std::vector<std::string> ObjectTemplates::Names() const {
    std::vector<std::string> names;
    for (const auto& [name, entry] : _templates)
        names.push_back(name);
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

// Lays the template over what it inherits and looks its names up, when it is first needed.
Result<const ObjectTemplates::Template*> ObjectTemplates::Complete(std::string_view name) const {
    const auto found = _templates.find(std::string(name));
    if (found == _templates.end())
        return Failure{"There is no template named " + std::string(name)};

    Template& entry = *found->second;
    if (entry.plan)
        return &entry;
    if (entry.isCompleting)
        return At(name, "the template inherits from itself");

    if (const auto base = entry.json.find("is"); base != entry.json.end()) {
        if (!base->is_string())
            return At(name, "\"is\" names a template");
        entry.isCompleting = true;
        const auto inherited = Complete(base->get<std::string>());
        entry.isCompleting = false;
        if (!inherited)
            return At(name, inherited.Error());
        Json merged = (*inherited)->json;
        merged.merge_patch(entry.json);
        entry.json = std::move(merged);
    }

    Result<ObjectPlan> plan = ReadPlan(found->first, entry.json, _types);
    if (!plan)
        return Failure{plan.Error()};
    entry.plan = std::move(*plan);
    return &entry;
}

} // namespace warren
