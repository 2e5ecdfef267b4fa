#pragma once

#include "engine/RecordStream.h"
#include "engine/Result.h"

#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <variant>
#include <vector>

namespace warren::RecordStream {

struct Reference {
    int32_t id = 0;
};

using Value = std::variant<std::monostate, int32_t, float, Reference, bool, int64_t, double>; // monostate means null

struct ClassDescription {
    struct Member {
        std::string name;
        MemberType type{};
        PrimitiveType primitive{};
    };

    std::string name;
    std::vector<Member> members;
};

// A string, an array or an instance of a class.
struct Object {
    enum class Kind { Text, Array, Instance };

    Kind kind = Kind::Text;
    std::string text;
    std::shared_ptr<const ClassDescription> description; // only for instances
    std::vector<Value> values; // array elements, or an instance's members in the order of the description
};

// Parses a stream into objects. The file is untrusted: every count is checked against its size, and record types that
// the game never writes are refused.
class Reader {
public:
    explicit Reader(std::string_view bytes) : _bytes(bytes) {}

    // Returns the root object. Find() returns the others by their references.
    Result<Reference> Read();

    // Null if there is no such object.
    const Object* Find(Reference reference) const;

private:
    void ReadObjects();
    Value ReadRecord(RecordType type);
    Value ReadInstance(int32_t id, std::shared_ptr<const ClassDescription> description);
    std::shared_ptr<const ClassDescription> ReadDescription(bool hasLibrary);
    Value ReadString();
    Value ReadArray();
    Value ReadPlainArray();
    void ReadElements(Object& array, int32_t length);
    void SkipTypeInfo(MemberType type, PrimitiveType* primitive = nullptr);
    Value ReadPrimitive(PrimitiveType type);
    void ReadLibrary();
    Value Keep(int32_t id, Object&& object);

    template<class T> T Take();
    RecordType TakeType() { return static_cast<RecordType>(Take<uint8_t>()); }
    std::string TakeText();
    void Fail(std::string_view problem);
    bool HasFailed() const { return !_problem.empty(); }

    std::string_view _bytes;
    std::string _problem;
    int _depth = 0;
    size_t _valueCount = 0;
    int32_t _nextInlineId = std::numeric_limits<int32_t>::min();
    std::unordered_map<int32_t, Object> _objects;
    std::unordered_map<int32_t, std::shared_ptr<const ClassDescription>> _descriptions; // by id of the first instance
    std::unordered_set<int32_t> _libraries;
};

} // namespace warren::RecordStream
