/*
 * Builds a record stream in memory. Construction writes the header and the game library, callers
 * append records whose values they must supply in the announced order, and Finish() adds the
 * postponed objects and the end record. Ids come from one counter, so a reference can be written
 * before its object.
 */
#include "engine/RecordStreamWriter.h"

namespace warren::RecordStream {

Writer::Writer(std::string_view gameLibraryName) {
    Put(RecordType::Header);
    for (const int32_t number : {RootId, -1, 1, 0})
        Put(number);
    PutLibrary(GameLibrary, gameLibraryName);
}

std::string Writer::Finish() {
    // A write may postpone further objects, so this runs until the queue stays empty. Nested
    // objects thus come out level by level.
    while (!_waiting.empty()) {
        const auto write = std::move(_waiting.front());
        _waiting.pop_front();
        write();
    }
    Put(RecordType::End);
    return std::move(_bytes);
}

void Writer::BeginInstance(int32_t id, std::string_view className, const std::vector<Member>& members,
                           int32_t library) {
    // Only the class name and member count are compared, so instances that share both must also
    // share member names, types and order.
    const std::string key = std::to_string(members.size()) + std::string(className);
    const auto [known, isNew] = _describedBy.try_emplace(key, id);
    if (!isNew) {
        Put(RecordType::ClassWithId);
        Put(id);
        Put(known->second);
        return;
    }
    Put(library ? RecordType::Class : RecordType::SystemClass);
    Put(id);
    Put(className);
    Put(static_cast<int32_t>(members.size()));
    for (const Member& member : members)
        Put(member.name);
    for (const Member& member : members)
        Put(member.type);
    for (const Member& member : members) {
        if (member.type == MemberType::Primitive)
            Put(member.primitive);
        if (member.type == MemberType::SystemClass || member.type == MemberType::Class)
            Put(std::string_view(member.typeName));
        if (member.type == MemberType::Class)
            Put(member.library);
    }
    if (library)
        Put(library);
}

void Writer::BeginArray(int32_t id, size_t length, MemberType type) {
    Put(RecordType::Array);
    Put(id);
    Put(uint8_t(0)); // kind of array: single-dimensional
    Put(int32_t(1)); // number of dimensions
    Put(static_cast<int32_t>(length));
    Put(type);
}

void Writer::PutLibrary(int32_t id, std::string_view name) {
    Put(RecordType::Library);
    Put(id);
    Put(name);
}

void Writer::PutReference(int32_t id) {
    Put(RecordType::MemberReference);
    Put(id);
}

int32_t Writer::PutText(std::string_view text) {
    const int32_t id = TakeId();
    Put(RecordType::String);
    Put(id);
    Put(text);
    return id;
}

void Writer::Put(std::string_view text) {
    size_t rest = text.size();
    // The length in bytes goes first, seven bits at a time from the lowest, with the high bit set
    // while more follow: 300 becomes AC 02. Empty text is a single 0.
    for (; rest > 0x7f; rest >>= 7)
        Put(static_cast<uint8_t>(rest | 0x80));
    Put(static_cast<uint8_t>(rest));
    _bytes += text;
}

} // namespace warren::RecordStream
