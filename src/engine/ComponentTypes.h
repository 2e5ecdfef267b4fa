#pragma once

#include "engine/Component.h"
#include "engine/RecordJson.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

namespace warren {

// The component classes that templates can name, with the settings of each.
//
// A class describes its settings in a static function, or inherits that of its base:
//
//     const Record<DoorComponent>& DoorComponent::Settings() {
//         static const Record<DoorComponent> Fields = {LockComponent::Settings(), {"isOpen", &DoorComponent::isOpen}};
//         return Fields;
//     }
class ComponentTypes {
public:
    struct Type {
        std::unique_ptr<Component> (*make)();
        std::optional<Failure> (*readSettings)(const nlohmann::ordered_json& json, Component& component);
    };

    template<class T> void Add(std::string name) {
        _types[std::move(name)] = {
            []() -> std::unique_ptr<Component> { return MakeComponent<T>(); },
            [](const nlohmann::ordered_json& json, Component& component) {
                return ReadSettings(json, static_cast<T&>(component), T::Settings());
            },
        };
    }

    // Null if no class was added under this name.
    const Type* Find(std::string_view name) const {
        const auto type = _types.find(std::string(name));
        return type == _types.end() ? nullptr : &type->second;
    }

private:
    template<class Owner>
    static std::optional<Failure> ReadSettings(const nlohmann::ordered_json& json, Owner& component,
                                               const Record<Owner>& settings) {
        return ReadOver(json, component, settings, UnknownKeys::Refuse);
    }
    template<class T, class Owner>
        requires(!std::same_as<T, Owner>)
    static std::optional<Failure> ReadSettings(const nlohmann::ordered_json& json, T& component,
                                               const Record<Owner>& settings) {
        return ReadOver(json, static_cast<Owner&>(component), settings, UnknownKeys::Refuse);
    }

    std::unordered_map<std::string, Type> _types;
};

} // namespace warren
