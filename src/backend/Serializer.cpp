/*
 * Turns described records into a binary stream and rebuilds them from it. Both directions walk the
 * fields of a record and switch on the kind of each value, so PutValue and Make must agree on how
 * a kind is stored. The writer starts at the root and hands nested records, lists and maps to
 * PutLater, which gives each an id. For reading, the Reader first parses the stream into objects,
 * and RecordMaker then follows the references from the root and copies the values into the
 * caller's record. Whatever doesn't fit is thrown as a Failure, which Read() turns into a return
 * value.
 */
#include "backend/Serializer.h"

#include "engine/Json.h"
#include "engine/RecordStreamReader.h"
#include "engine/RecordStreamWriter.h"
#include "engine/RecordValues.h"

#include <algorithm>
#include <cstring>
#include <nlohmann/json.hpp>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace warren::Serializer {

namespace {

using namespace RecordStream;
using RecordJson::As;
using RecordJson::Kind;
using RecordJson::LoadInteger;

constexpr std::string_view LibraryName = "Warren";

class RecordWriter : Writer {
public:
    RecordWriter() : Writer(LibraryName) {}

    std::string Write(std::string_view className, const RecordFields& fields, const void* record) {
        // Only the root's name comes from the caller. It is registered first, so a type that
        // contains itself keeps this name instead of getting one derived from a field.
        _classNames[&fields] = className;
        PutRecord(RootId, fields, record);
        return Finish();
    }

private:
    void PutRecord(int32_t id, const RecordFields& fields, const void* record) {
        const std::string className = _classNames[&fields];
        std::vector<Member> members;
        // This pass must finish before the values are written: it collects the member names for
        // the header, and PutRecord looks up the names of nested records later. If the class
        // "Shop" has a list of records in its field "offers", their class is called "Shop.offers".
        // Every member is declared as Object, so each value has to state its own type.
        for (const Field& field : fields.Fields()) {
            members.push_back({field.name, MemberType::Object, {}});
            // The class name of a nested record is unknown here, so it is named after the first member that contains
            // it.
            if (const RecordFields* inner = RecordIn(field.type()))
                _classNames.try_emplace(inner, className + "." + field.name);
        }
        // The values follow in the order in which the members were declared, because nothing else
        // ties a value to its name.
        BeginInstance(id, className, members);
        for (const Field& field : fields.Fields())
            PutValue(field.type(), RecordJson::Member(field, record));
    }

    // Looks through any nesting of lists, maps and optionals: for a list of optional records, it
    // calls itself twice and returns the fields of the record. Returns null if the innermost type
    // isn't a record.
    static const RecordFields* RecordIn(const ValueType& type) {
        if (type.elements.type)
            return RecordIn(type.elements.type());
        return type.record ? &type.record() : nullptr;
    }

    // Small values are written in place. Each kind stored here needs its counterpart in
    // RecordMaker::Make.
    void PutValue(const ValueType& type, const void* value) {
        switch (type.kind) {
        case Kind::Bool:
            PutPrimitive(PrimitiveType::Boolean, As<bool>(value));
            break;
        case Kind::Integer:
            // Integers of every size are stored with 64 bits, so a field can change its size
            // without making older files unreadable. MakeInteger checks the range when reading.
            PutPrimitive(PrimitiveType::Int64, LoadInteger(type, value));
            break;
        case Kind::Float:
            PutPrimitive(PrimitiveType::Single, As<float>(value));
            break;
        case Kind::Double:
            PutPrimitive(PrimitiveType::Double, As<double>(value));
            break;
        case Kind::Text:
            PutText(As<std::string>(value));
            break;
        case Kind::Json:
            PutText(As<JsonText>(value).text);
            break;
        case Kind::Record:
            // The callback holds only a reference to the type and a pointer to the value, so both
            // must stay alive and unchanged until it has run.
            PutLater([this, &type, value](int32_t id) { PutRecord(id, type.record(), value); });
            break;
        case Kind::Maybe:
            // An optional leaves no trace of its own in the stream: it is either null or the bare
            // value.
            if (type.elements.count(value) == 0)
                Put(RecordType::Null);
            else
                PutValue(type.elements.type(), type.elements.at(value, 0));
            break;
        case Kind::List:
        case Kind::Map:
            PutLater([this, &type, value](int32_t id) { PutElements(id, type, value); });
            break;
        }
    }

    // Writes a map as an array that alternates keys and values.
    void PutElements(int32_t id, const ValueType& type, const void* value) {
        const size_t count = type.elements.count(value);
        Put(RecordType::ObjectArray);
        Put(id);
        // The length counts array slots rather than entries: a map with 3 entries announces 6 and
        // is followed by key, value, key, value and so on.
        Put(static_cast<int32_t>(type.kind == Kind::Map ? 2 * count : count));
        for (size_t i = 0; i < count; ++i) {
            if (type.kind == Kind::Map)
                PutText(type.elements.keyAt(value, i));
            PutValue(type.elements.type(), type.elements.at(value, i));
        }
    }

    // The type of `number` decides how many bytes are written, so it must match the tag before it.
    template<class Number> void PutPrimitive(PrimitiveType type, Number number) {
        Put(RecordType::TypedPrimitive);
        Put(type);
        Put(number);
    }

    // Keyed by the address of the description, so all records of one type share one class name in
    // the stream.
    std::unordered_map<const RecordFields*, std::string> _classNames;
};

// Creates records from a stream. Throws a Failure if the stream doesn't fit the description of the record.
class RecordMaker {
public:
    explicit RecordMaker(const Reader& reader) : _reader(reader) {}

    // Requires exactly the class name that was given when writing. Renaming a record type
    // therefore makes its existing files unreadable.
    void MakeRoot(Reference root, std::string_view className, const RecordFields& fields, void* record) {
        const RecordStream::Object& object = Take(root, RecordStream::Object::Kind::Instance);
        if (object.description->name != className)
            throw Failure{"it has a record of another class: " + object.description->name};
        MakeRecord(object, fields, record, 0);
    }

private:
    // Fields that are missing in files of older versions keep their default values.
    void MakeRecord(const RecordStream::Object& object, const RecordFields& fields, void* record, int depth) {
        const auto& members = object.description->members;
        for (const Field& field : fields.Fields()) {
            // Members are found by name, so fields may be reordered freely, and members that no
            // field asks for are ignored. The position of a member is also the index of its value.
            const auto member = std::ranges::find(members, field.name, &ClassDescription::Member::name);
            if (member != members.end())
                Make(object.values[static_cast<size_t>(member - members.begin())], field.type(),
                     RecordJson::Member(field, record), depth);
            else if (field.options & Field::Required)
                throw Failure{"it has a record without " + std::string(field.name)};
        }
    }

    // Every container, optional and record on the way down adds a level: a list in the root is at
    // depth 1, a record in it at 2, and that record's fields at 3. The limit keeps a long chain of
    // distinct objects from exhausting the stack, which Take() alone wouldn't prevent.
    void Make(const Value& value, const ValueType& type, void* target, int depth) {
        constexpr int MostDepth = 64;
        if (++depth > MostDepth)
            throw Failure{"its records are nested too deeply"};
        switch (type.kind) {
        case Kind::Bool:
            As<bool>(target) = Primitive<bool>(value);
            break;
        case Kind::Integer:
            MakeInteger(Primitive<int64_t>(value), type, target);
            break;
        case Kind::Float:
            As<float>(target) = Primitive<float>(value);
            break;
        case Kind::Double:
            As<double>(target) = Primitive<double>(value);
            break;
        case Kind::Text:
            As<std::string>(target) = Take(value, RecordStream::Object::Kind::Text).text;
            break;
        case Kind::Json:
            As<JsonText>(target).text = Take(value, RecordStream::Object::Kind::Text).text;
            // The JSON is parsed only to check it, and stays text. Empty text is allowed, since a
            // field without JSON is written that way.
            if (!As<JsonText>(target).text.empty() && !ParseJson(As<JsonText>(target).text))
                throw Failure{"it has damaged JSON"};
            break;
        case Kind::Record:
            MakeRecord(Take(value, RecordStream::Object::Kind::Instance), type.record(), target, depth);
            break;
        case Kind::Maybe:
            if (IsNull(value))
                type.elements.clear(target);
            else
                Make(value, type.elements.type(), type.elements.append(target, {}), depth);
            break;
        case Kind::List:
            // Removes default elements first, so that the stream replaces them instead of adding
            // to them.
            type.elements.clear(target);
            for (const Value& element : Take(value, RecordStream::Object::Kind::Array).values)
                MakeElement(element, type, target, {}, depth);
            break;
        case Kind::Map:
            MakeMap(Take(value, RecordStream::Object::Kind::Array).values, type, target, depth);
            break;
        }
    }

    void MakeMap(const std::vector<Value>& keysAndValues, const ValueType& type, void* map, int depth) {
        type.elements.clear(map);
        // Holds views of texts that belong to the reader's objects, which outlive this call.
        std::unordered_set<std::string_view> keys;
        for (size_t i = 0; i < keysAndValues.size(); i += 2) {
            const std::string& key = Take(keysAndValues[i], RecordStream::Object::Kind::Text).text;
            // With 3 values, the third is a key at index 2 without a partner, so the map is
            // refused. So is a map with a repeated key, even if the two texts are separate
            // objects.
            if (i + 1 == keysAndValues.size() || !keys.insert(key).second)
                throw Failure{"it has a damaged map"};
            MakeElement(keysAndValues[i + 1], type, map, key, depth);
        }
    }

    // Leaves out null elements, as the JSON parser does.
    void MakeElement(const Value& element, const ValueType& type, void* container, std::string_view key, int depth) {
        // Only optional elements may be null. For other types, a null goes on to Make(), which
        // throws.
        const ValueType& elementType = type.elements.type();
        if (elementType.kind != Kind::Maybe || !IsNull(element))
            Make(element, elementType, type.elements.append(container, key), depth);
    }

    static void MakeInteger(int64_t number, const ValueType& type, void* target) {
        // Copies the low bytes and reads them back to see whether anything was lost. For a
        // one-byte integer, 300 is stored as 44, which differs from 300, so the reading fails.
        std::memcpy(target, &number, type.integerSize); // the reader requires a little-endian machine
        if (LoadInteger(type, target) != number)
            throw Failure{"it has a number that is out of range"};
    }

    static bool IsNull(const Value& value) { return std::holds_alternative<std::monostate>(value); }

    // Doesn't convert between types: a field that was written as Single can't be read as Double.
    template<class T> static T Primitive(const Value& value) {
        const T* found = std::get_if<T>(&value);
        if (!found)
            throw Failure{"it has a value of another type"};
        return *found;
    }

    // Each object may be referenced only once. Otherwise a small damaged file could expand to an endless record.
    const RecordStream::Object& Take(const Value& value, RecordStream::Object::Kind kind) {
        // The id is marked as taken only after the object was found and has the right kind. This
        // also stops cycles, because an object that contains itself would be taken a second time.
        const auto reference = Primitive<Reference>(value);
        const RecordStream::Object* object = _reader.Find(reference);
        if (!object || object->kind != kind || !_taken.insert(reference.id).second)
            throw Failure{"it lacks an object or has another one in its place"};
        return *object;
    }

    const Reader& _reader;
    // Covers the whole stream, so a RecordMaker can make only one record from it.
    std::unordered_set<int32_t> _taken;
};

} // namespace

std::string Write(std::string_view className, const RecordFields& fields, const void* record) {
    return RecordWriter().Write(className, fields, record);
}

// After a failure, `record` may be partly filled, so the caller should discard it.
std::optional<Failure> Read(std::string_view bytes, std::string_view className, const RecordFields& fields,
                            void* record) {
    Reader reader(bytes);
    const Result<Reference> root = reader.Read();
    if (!root)
        return Failure{root.Error()};
    // Only Failures become a return value. Other exceptions, such as a lack of memory, pass
    // through to the caller.
    try {
        RecordMaker(reader).MakeRoot(*root, className, fields, record);
        return {};
    } catch (Failure& failure) {
        return std::move(failure);
    }
}

} // namespace warren::Serializer
