#pragma once

#include "engine/EnumNames.h"
#include "engine/Json.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace warren {

class RecordFields;

// The shared description of the records of type T (see Record.h).
template<class T> const Record<T>& RecordOf();

// Describes the type of a record's field at run time. So the code that reads, writes and compares fields is compiled
// only once, instead of for each type.
struct ValueType {
    enum class Kind : uint8_t { Bool, Integer, Float, Double, Text, Json, Record, Maybe, List, Map };

    // Access to the elements of a Maybe (an optional or shared_ptr with 0 or 1 elements), a List or a Map. Only a Map
    // has keys.
    struct Elements {
        const ValueType& (*type)() = nullptr;
        size_t (*count)(const void* container) = nullptr;
        const void* (*at)(const void* container, size_t index) = nullptr;
        const std::string& (*keyAt)(const void* map, size_t index) = nullptr;
        void (*clear)(void* container) = nullptr;
        void* (*append)(void* container, std::string_view key) = nullptr;
    };

    Kind kind;
    uint8_t integerSize = 0;
    bool isSigned = false;
    std::span<const EnumName> names = {};
    const RecordFields& (*record)() = nullptr;
    Elements elements = {};
};

namespace ValueTypes {

template<ValueType::Kind Plain> struct PlainMaker {
    static constexpr ValueType Make() { return {.kind = Plain}; }
};

// Makes the ValueType for integers, enumerations and described records. Other types have specialisations below.
template<class T> struct Maker {
    static constexpr ValueType Make() {
        if constexpr (std::is_enum_v<T>) {
            ValueType type = Maker<std::underlying_type_t<T>>::Make();
            type.names = NamesOf<T>;
            return type;
        } else if constexpr (std::integral<T>) {
            return {.kind = ValueType::Kind::Integer, .integerSize = sizeof(T), .isSigned = std::is_signed_v<T>};
        } else {
            return {.kind = ValueType::Kind::Record, .record = []() -> const RecordFields& { return RecordOf<T>(); }};
        }
    }
};

template<> struct Maker<bool> : PlainMaker<ValueType::Kind::Bool> {};
template<> struct Maker<float> : PlainMaker<ValueType::Kind::Float> {};
template<> struct Maker<double> : PlainMaker<ValueType::Kind::Double> {};
template<> struct Maker<std::string> : PlainMaker<ValueType::Kind::Text> {};
template<> struct Maker<JsonText> : PlainMaker<ValueType::Kind::Json> {};

} // namespace ValueTypes

template<class T> const ValueType& ValueTypeOf() {
    static constexpr ValueType Type = ValueTypes::Maker<T>::Make();
    return Type;
}

namespace ValueTypes {

template<class Holder, class T> struct MaybeMaker {
    static constexpr ValueType Make() {
        return {
            .kind = ValueType::Kind::Maybe,
            .elements = {
                .type = &ValueTypeOf<T>,
                .count = [](const void* holder) -> size_t { return *static_cast<const Holder*>(holder) ? 1 : 0; },
                .at = [](const void* holder, size_t) -> const void* { return &**static_cast<const Holder*>(holder); },
                .clear = [](void* holder) { static_cast<Holder*>(holder)->reset(); },
                .append = [](void* holder, std::string_view) { return Renew(*static_cast<Holder*>(holder)); },
            }};
    }

private:
    // Returns the existing value, so that fields missing in the JSON are kept. A shared value is copied first, because
    // it may have other owners.
    static void* Renew(std::optional<T>& holder) { return holder ? &*holder : &holder.emplace(); }
    static void* Renew(std::shared_ptr<T>& holder) {
        holder = holder ? std::make_shared<T>(*holder) : std::make_shared<T>();
        return holder.get();
    }
};

template<class T> struct Maker<std::optional<T>> : MaybeMaker<std::optional<T>, T> {};
template<class T> struct Maker<std::shared_ptr<T>> : MaybeMaker<std::shared_ptr<T>, T> {};

template<class T> struct Maker<std::vector<T>> {
    static_assert(!std::same_as<T, bool>, "the elements of a vector<bool> have no address");
    using List = std::vector<T>;

    static constexpr ValueType Make() {
        return {
            .kind = ValueType::Kind::List,
            .elements = {
                .type = &ValueTypeOf<T>,
                .count = [](const void* list) { return static_cast<const List*>(list)->size(); },
                .at = [](const void* list, size_t i) -> const void* { return &(*static_cast<const List*>(list))[i]; },
                .clear = [](void* list) { static_cast<List*>(list)->clear(); },
                .append = [](void* list, std::string_view) -> void* {
                    return &static_cast<List*>(list)->emplace_back();
                },
            }};
    }
};

template<class T> struct Maker<OrderedMap<T>> {
    using Map = OrderedMap<T>;

    static constexpr ValueType Make() {
        return {.kind = ValueType::Kind::Map,
                .elements = {
                    .type = &ValueTypeOf<T>,
                    .count = [](const void* map) { return static_cast<const Map*>(map)->Size(); },
                    .at = [](const void* map, size_t i) -> const void* { return &Entry(map, i).second; },
                    .keyAt = [](const void* map, size_t i) -> const std::string& { return Entry(map, i).first; },
                    .clear = [](void* map) { static_cast<Map*>(map)->Clear(); },
                    .append = [](void* map, std::string_view key) -> void* {
                        return &static_cast<Map*>(map)->Append(std::string(key));
                    },
                }};
    }

private:
    static const typename Map::Entry& Entry(const void* map, size_t i) {
        return *(static_cast<const Map*>(map)->begin() + static_cast<ptrdiff_t>(i));
    }
};

} // namespace ValueTypes

} // namespace warren
