/*
 * Decodes a binary stream of records into objects that are found by their ids. Read checks the
 * header, then ReadObjects takes one record after another up to the end mark, and ReadRecord
 * recurses into members and elements. Keep stores each finished object and returns a Reference,
 * which Find resolves. Class descriptions and libraries are remembered, because later records name
 * them by id. Fail records the first problem and empties the input, so all later reads yield zeros
 * and the loops stop.
 */
#include "engine/RecordStreamReader.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <utility>

namespace warren::RecordStream {

// Take copies bytes straight into numbers, without swapping them.
static_assert(std::endian::native == std::endian::little, "the numbers in a stream are little-endian");

namespace {

// Limits the memory, because a few bytes of the file can stand for any number of nulls.
constexpr size_t MostValues = size_t(1) << 20;

constexpr int MostDepth = 8; // nesting depth of records
constexpr int32_t MostMembers = 64;

} // namespace

Result<Reference> Reader::Read() {
    if (TakeType() != RecordType::Header)
        Fail("it is no stream of records");
    const Reference root{Take<int32_t>()};
    const auto header = Take<int32_t>();
    const auto majorVersion = Take<int32_t>();
    const auto minorVersion = Take<int32_t>();
    // A stream that is cut off within the header also gets here, with zeros, but keeps its earlier
    // error message.
    if (root.id != 1 || header != -1 || majorVersion != 1 || minorVersion != 0)
        Fail("its header is of another kind");
    ReadObjects();
    if (HasFailed())
        return Failure{_problem};
    return root;
}

// Returns null for an unknown id. Callers must expect that, because a reference in the stream is
// accepted without a check that its target exists. The object belongs to the reader, so the
// pointer must not outlive it.
const Object* Reader::Find(Reference reference) const {
    const auto found = _objects.find(reference.id);
    return found == _objects.end() ? nullptr : &found->second;
}

void Reader::ReadObjects() {
    while (!HasFailed()) {
        const RecordType type = TakeType();
        switch (type) {
        case RecordType::End:
            if (!_bytes.empty())
                Fail("there is something after its end");
            return;
        case RecordType::Library:
            ReadLibrary();
            break;
        case RecordType::ClassWithId:
        case RecordType::SystemClass:
        case RecordType::Class:
        case RecordType::String:
        case RecordType::Array:
        case RecordType::ObjectArray:
        case RecordType::StringArray:
            // The result can be dropped, because Keep has already stored the object under its id.
            ReadRecord(type);
            break;
        default:
            Fail("it has a record that doesn't belong there");
        }
    }
}

// Reads one value, which may be of any record type. Runs of nulls are allowed in arrays only, and ReadElements handles
// them.
Value Reader::ReadRecord(RecordType type) {
    // Libraries may stand directly before the value that needs them, also in the middle of an
    // object's members.
    while (type == RecordType::Library && !HasFailed()) {
        ReadLibrary();
        type = TakeType();
    }
    if (HasFailed())
        return {};
    switch (type) {
    case RecordType::ClassWithId: {
        const auto id = Take<int32_t>();
        // A class is known by the id of the object that introduced it: if object 5 came with a
        // description, a later object names 5 to share it.
        const auto known = _descriptions.find(Take<int32_t>());
        if (known == _descriptions.end())
            break;
        return ReadInstance(id, known->second);
    }
    case RecordType::SystemClass:
    case RecordType::Class: {
        const auto id = Take<int32_t>();
        const auto description = ReadDescription(type == RecordType::Class);
        // Stored before the members are read, since an object nested in this one may already refer
        // to the description. The key is the id from the stream, not the one that Keep may assign.
        _descriptions[id] = description;
        return ReadInstance(id, description);
    }
    case RecordType::String:
        return ReadString();
    case RecordType::Array:
        return ReadArray();
    case RecordType::ObjectArray:
    case RecordType::StringArray:
        return ReadPlainArray();
    case RecordType::TypedPrimitive:
        return ReadPrimitive(static_cast<PrimitiveType>(Take<uint8_t>()));
    case RecordType::MemberReference:
        return Reference{Take<int32_t>()};
    case RecordType::Null:
        return {};
    default:
        break;
    }
    Fail("it has an unknown record");
    return {};
}

// Never returns null, even on failure, so ReadInstance can use the result unchecked.
std::shared_ptr<const ClassDescription> Reader::ReadDescription(bool hasLibrary) {
    auto description = std::make_shared<ClassDescription>();
    description->name = TakeText();
    const auto count = Take<int32_t>();
    // Checked before the resize, so that a wrong count can't demand a huge allocation.
    if (count < 0 || count > MostMembers) {
        Fail("it has a class with too many members");
        return description;
    }
    description->members.resize(static_cast<size_t>(count));
    // The stream holds all names first, then all types, then the details of all types, so these
    // three loops can't be merged.
    for (auto& member : description->members)
        member.name = TakeText();
    for (auto& member : description->members)
        member.type = static_cast<MemberType>(Take<uint8_t>());
    for (auto& member : description->members)
        SkipTypeInfo(member.type, &member.primitive);
    // Only a class with a library has this id in the stream. The order of the operands matters,
    // because Take must not consume four bytes otherwise.
    if (hasLibrary && !_libraries.contains(Take<int32_t>()))
        Fail("it has a class of an unknown library");
    return description;
}

// Skips the details that follow a member's type in the stream. Returns only the number type of primitive members,
// because all other values describe themselves.
void Reader::SkipTypeInfo(MemberType type, PrimitiveType* primitive) {
    switch (type) {
    case MemberType::Primitive: {
        const auto found = static_cast<PrimitiveType>(Take<uint8_t>());
        // Without a pointer to store the type in, primitives are refused altogether.
        if (primitive && (found == PrimitiveType::Int32 || found == PrimitiveType::Single))
            *primitive = found;
        else
            Fail("it has numbers of an unknown type");
        break;
    }
    case MemberType::SystemClass:
        TakeText();
        break;
    case MemberType::Class:
        TakeText();
        if (!_libraries.contains(Take<int32_t>()))
            Fail("it has a member of an unknown library");
        break;
    case MemberType::String:
    case MemberType::Object:
    case MemberType::ObjectArray:
    case MemberType::StringArray:
        break;
    default:
        Fail("it has members of an unknown type");
    }
}

Value Reader::ReadInstance(int32_t id, std::shared_ptr<const ClassDescription> description) {
    // Limits the recursion. There is no early return, so the decrement below always matches; the
    // loop stops by itself after a failure.
    if (++_depth > MostDepth)
        Fail("its records are nested too deeply");
    Object instance{Object::Kind::Instance, {}, std::move(description), {}};
    for (const auto& member : instance.description->members) {
        if (HasFailed())
            break;
        // Primitive members are bare bytes, whose type is known only from the description. Other
        // members begin with a record type of their own.
        instance.values.push_back(member.type == MemberType::Primitive ? ReadPrimitive(member.primitive)
                                                                       : ReadRecord(TakeType()));
    }
    --_depth;
    return Keep(id, std::move(instance));
}

Value Reader::ReadPrimitive(PrimitiveType type) {
    switch (type) {
    case PrimitiveType::Boolean:
        return Take<uint8_t>() != 0;
    case PrimitiveType::Double:
        return Take<double>();
    case PrimitiveType::Int32:
        return Take<int32_t>();
    case PrimitiveType::Int64:
        return Take<int64_t>();
    case PrimitiveType::Single:
        return Take<float>();
    }
    // Reached by any byte that is none of the listed types, as the cast to the enum checks
    // nothing.
    Fail("it has a number of an unknown type");
    return {};
}

Value Reader::ReadString() {
    // Read in a statement of its own, because it precedes the text in the stream and the
    // evaluation order of function arguments isn't fixed.
    const auto id = Take<int32_t>();
    return Keep(id, {Object::Kind::Text, TakeText(), {}, {}});
}

Value Reader::ReadArray() {
    const auto id = Take<int32_t>();
    const auto shape = Take<uint8_t>();
    const auto rank = Take<int32_t>();
    if (shape != 0 || rank != 1)
        Fail("it has an array of an unknown shape");
    const auto length = Take<int32_t>();
    // The element type is checked but not kept, since each element states its own record type.
    SkipTypeInfo(static_cast<MemberType>(Take<uint8_t>()));
    Object array{Object::Kind::Array, {}, {}, {}};
    ReadElements(array, length);
    return Keep(id, std::move(array));
}

Value Reader::ReadPlainArray() {
    const auto id = Take<int32_t>();
    const auto length = Take<int32_t>();
    Object array{Object::Kind::Array, {}, {}, {}};
    ReadElements(array, length);
    return Keep(id, std::move(array));
}

void Reader::ReadElements(Object& array, int32_t length) {
    if (length < 0 || static_cast<size_t>(length) > MostValues)
        Fail("it has an array that is too long");
    if (++_depth > MostDepth)
        Fail("its records are nested too deeply");
    // After a negative length the function goes on to here, so it must not be cast to a huge size.
    const auto count = static_cast<size_t>(std::max(length, 0));
    while (array.values.size() < count && !HasFailed()) {
        const RecordType record = TakeType();
        size_t nullCount = 0;
        if (record == RecordType::NullMultiple256)
            nullCount = Take<uint8_t>();
        else if (record == RecordType::NullMultiple)
            nullCount = static_cast<size_t>(std::max(Take<int32_t>(), 0));
        else {
            // Takes at least one byte of input per element, so the size of the stream limits these
            // and they aren't added to _valueCount.
            array.values.push_back(ReadRecord(record));
            continue;
        }
        // Adds up over all arrays, so that many short runs can't get past the limit together.
        _valueCount += nullCount;
        // With a length of 5 and one value read, a run of 4 nulls fits and a run of 5 fails. The
        // subtraction can't wrap, because the loop runs only while the size is below count.
        if (nullCount == 0 || nullCount > count - array.values.size() || _valueCount > MostValues)
            Fail("it has an array with too many nulls");
        else
            array.values.resize(array.values.size() + nullCount);
    }
    --_depth;
}

void Reader::ReadLibrary() {
    // Only the id is kept; the name is read just to get past it.
    const auto id = Take<int32_t>();
    TakeText();
    _libraries.insert(id);
}

Value Reader::Keep(int32_t id, Object&& object) {
    // Objects that are stored inside their owner have negative ids, which may repeat. Gives each a unique id instead.
    if (id < 0)
        id = _nextInlineId++;
    // An id of 0 is refused, which is also what Take returns once the input is used up.
    if (id == 0 || !_objects.try_emplace(id, std::move(object)).second)
        Fail("it has two objects of one number");
    // May differ from the id in the stream, so callers must pass on this reference.
    return Reference{id};
}

// Returns zero on failure, so callers may go on and check later. Copying with memcpy is needed
// because the bytes may not be aligned for T.
template<class T> T Reader::Take() {
    T value{};
    if (_bytes.size() < sizeof value) {
        Fail("it is cut off");
        return value;
    }
    std::memcpy(&value, _bytes.data(), sizeof value);
    _bytes.remove_prefix(sizeof value);
    return value;
}

// The text's length comes first: seven bits per byte, lowest first. The eighth bit says that another byte follows.
std::string Reader::TakeText() {
    uint32_t length = 0;
    // The bytes 0x96 0x01 give 0x16 + (1 << 7) = 150.
    for (int shift = 0;; shift += 7) {
        const auto byte = Take<uint8_t>();
        // The fifth byte may add only three bits, which keeps the length below 2^31. Its eighth
        // bit is then clear too, so the loop ends here at the latest.
        if (shift == 28 && byte > 7) {
            Fail("it has a text that is too long");
            return {};
        }
        length |= uint32_t(byte & 0x7f) << shift;
        if (!(byte & 0x80))
            break;
    }
    // Must precede remove_prefix, which is undefined for more bytes than there are.
    if (length > _bytes.size()) {
        Fail("it is cut off");
        return {};
    }
    std::string text(_bytes.substr(0, length));
    _bytes.remove_prefix(length);
    return text;
}

void Reader::Fail(std::string_view problem) {
    // Later problems are mostly consequences of the first one, so they don't replace it.
    if (!HasFailed())
        _problem = problem;
    _bytes = {};
}

} // namespace warren::RecordStream
