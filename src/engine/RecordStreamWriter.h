#pragma once

#include "engine/RecordStream.h"

#include <cstdint>
#include <deque>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

namespace warren::RecordStream {

inline constexpr int32_t RootId = 1;
inline constexpr int32_t GameLibrary = 2;

struct Member {
    std::string_view name;
    MemberType type;
    std::string typeName;
    PrimitiveType primitive = PrimitiveType::Int32;
    int32_t library = GameLibrary;
};

// Writes a stream record by record. Arrays and objects inside an object are written after it, and referred to by id.
class Writer {
public:
    explicit Writer(std::string_view gameLibraryName);

    // Writes the objects that PutLater() has postponed, and the end record. Returns the whole stream.
    std::string Finish();

    int32_t TakeId() { return _nextId++; }

    // Writes the class description with the first instance only; later instances refer to it. The caller then writes
    // the members' values.
    void BeginInstance(int32_t id, std::string_view className, const std::vector<Member>& members,
                       int32_t library = GameLibrary);
    void BeginArray(int32_t id, size_t length, MemberType type);
    void PutLibrary(int32_t id, std::string_view name);
    void PutReference(int32_t id);
    int32_t PutText(std::string_view text); // writes a string object and returns its id

    // Writes a reference now. Finish() calls write(id) to write the object itself.
    template<class Function> void PutLater(Function write) {
        const int32_t id = TakeId();
        PutReference(id);
        _waiting.push_back([write = std::move(write), id] { write(id); });
    }

    template<class Number> void Put(Number number) {
        static_assert(std::is_arithmetic_v<Number> || std::is_enum_v<Number>);
        _bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
    }
    void Put(std::string_view text);

private:
    std::string _bytes;
    int32_t _nextId = GameLibrary + 1;
    std::deque<std::function<void()>> _waiting;
    std::unordered_map<std::string, int32_t> _describedBy;
};

} // namespace warren::RecordStream
