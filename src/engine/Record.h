#pragma once

#include "engine/RecordFwd.h"
#include "engine/ValueType.h"

#include <algorithm>
#include <bit>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <string_view>
#include <type_traits>
#include <vector>

// Describes the fields of a struct once, for JSON in both directions, partial updates, comparing, and the settings that
// templates give to components (see RecordJson.h).
//
//     struct Tile {
//         Coordinate coordinate;
//         std::vector<std::shared_ptr<TileObject>> objects;
//     };
//     template<> Record<Tile> Describe(); // RecordFwd.h is enough for this
//
//     template<> Record<Tile> Describe() {
//         return {
//             {"coordinate", &Tile::coordinate, Field::Required},
//             {"objects", &Tile::objects},
//         };
//     }
//
// To inherit the fields of a described base class, list RecordOf<Base>() like a field. A member may be a bool, a
// number, an enumeration, a string, a JsonText, a described record, or an optional, shared_ptr, vector or OrderedMap of
// these.
//
// Empty optionals, pointers and strings aren't written, nor are empty optionals and pointers in a list or map. Reading
// a null gives an empty value.
namespace warren {

struct Field {
    enum Option : unsigned {
        Required = 1,   // reading fails if the field is missing
        OmitEmpty = 2,  // not written if it is 0, false or an empty list or map
        ReadOnly = 4,   // read if present, never written
        Updatable = 8,  // included in partial updates
        Rounded = 16,   // an integer that may also be read from a fraction or a string
        Inherited = 32, // set automatically for fields of a base class; partial updates always include them
    };

    // Limits the length of a string in untrusted JSON, or of each string in a list. The default limit is 1 KB. JSON
    // that the program has written itself isn't limited.
    static constexpr unsigned UpTo(unsigned kilobytes) { return kilobytes << 8; }
    static constexpr size_t MostBytes(unsigned options) { return std::max(options >> 8, 1u) * size_t(1024); }
    static constexpr unsigned Length = ~0u << 8; // the bits of `options` that hold the maximum length

    // Decides whether a record writes the field at all. Example: Field::When<&TileObject::HasPositionalMovement>.
    using Condition = bool (*)(const void* record);
    template<auto Test> static bool When(const void* record) { return Ask(Test, record); }

    const char* name = nullptr;
    const ValueType& (*type)() = nullptr;
    size_t offset = 0;
    unsigned options = 0;
    Condition condition = nullptr;
    size_t conditionOffset = 0;

private:
    template<class T> static bool Ask(bool (T::*test)() const, const void* record) {
        return (static_cast<const T*>(record)->*test)();
    }
};

class RecordFields {
public:
    // In the order in which they are written to JSON.
    const std::vector<Field>& Fields() const { return _fields; }

    std::vector<std::string_view> RemoteUpdatableProperties() const {
        std::vector<std::string_view> names;
        for (const Field& field : _fields) {
            if (field.options & Field::Updatable)
                names.emplace_back(field.name);
        }
        return names;
    }

protected:
    std::vector<Field> _fields;
};

template<class T> class Record : public RecordFields {
public:
    struct Entry {
        template<class Owner, class Member>
            requires std::derived_from<T, Owner>
        Entry(const char* name, Member Owner::* member, unsigned options = 0, Field::Condition condition = nullptr)
            : fields{{name, &ValueTypeOf<Member>, OffsetOf<Member>(member), options, condition}} {}

        template<class Owner, class Member>
        Entry(const char* name, Member Owner::* member, Field::Condition condition)
            : Entry(name, member, 0, condition) {}

        template<class Base>
            requires std::derived_from<T, Base>
        Entry(const Record<Base>& base) : fields(base.Fields()) {
            for (Field& field : fields) {
                field.options |= Field::Inherited;
                field.offset += OffsetOfBase<Base>();
                field.conditionOffset += OffsetOfBase<Base>();
            }
        }

        // Includes the fields of a member record as if they were the record's own.
        template<class Owner, class Member>
            requires std::derived_from<T, Owner>
        Entry(Member Owner::* member, const Record<Member>& inner) : fields(inner.Fields()) {
            for (Field& field : fields) {
                field.offset += OffsetOf<Member>(member);
                field.conditionOffset += OffsetOf<Member>(member);
            }
        }

        std::vector<Field> fields;
    };

    Record(std::initializer_list<Entry> entries) {
        for (const Entry& entry : entries)
            _fields.insert(_fields.end(), entry.fields.begin(), entry.fields.end());
    }

private:
    // On all supported platforms, a pointer to a data member is stored as the member's offset in the object.
    template<class Member> static size_t OffsetOf(Member T::* member) {
        using Distance = std::conditional_t<sizeof(member) == sizeof(int32_t), int32_t, ptrdiff_t>;
        return static_cast<size_t>(std::bit_cast<Distance>(member));
    }

    template<class Base> static size_t OffsetOfBase() {
        const uintptr_t address = alignof(T) * 4096;
        const Base* base = reinterpret_cast<const T*>(address);
        return reinterpret_cast<uintptr_t>(base) - address;
    }
};

template<class T> const Record<T>& RecordOf() {
    static const Record<T> Shared = Describe<T>();
    return Shared;
}

} // namespace warren
