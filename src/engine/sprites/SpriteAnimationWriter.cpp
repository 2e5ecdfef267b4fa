#include "engine/sprites/RecordStream.h"
#include "engine/sprites/SpriteAnimationFile.h"

#include <deque>
#include <functional>
#include <unordered_map>

namespace warren {

namespace {

using namespace RecordStream;

constexpr int32_t RootId = 1;
constexpr int32_t GameLibrary = 2;
constexpr int32_t CoreLibrary = 3;
constexpr std::string_view GameLibraryName = "Pellmont.DAReru, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null";
constexpr std::string_view CoreLibraryName = "Pellmont.Core, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null";
constexpr std::string_view SystemLibraryName =
    "mscorlib, Version=4.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089";

std::string Joined(std::initializer_list<std::string_view> parts) {
    std::string text;
    for (const std::string_view part : parts)
        text += part;
    return text;
}

// How the format names the types of what dictionaries hold.
template<class T> struct TypeName;
template<> struct TypeName<std::string> {
    static std::string Short() { return "System.String"; }
};
template<> struct TypeName<int32_t> {
    static std::string Short() { return "System.Int32"; }
};
template<> struct TypeName<std::vector<std::string>> {
    static std::string Short() { return "System.String[]"; }
};
template<> struct TypeName<Vector2> {
    static std::string Short() { return std::string(VectorClass); }
};
template<class T> std::string FullName() {
    constexpr bool IsOurs = std::is_same_v<T, Vector2>;
    return Joined({"[", TypeName<T>::Short(), ", ", IsOurs ? CoreLibraryName : SystemLibraryName, "]"});
}
template<class Key, class Mapped> std::string Arguments() {
    return Joined({"[", FullName<Key>(), ",", FullName<Mapped>(), "]"});
}
template<class Key, class Mapped, class Less> struct TypeName<std::map<Key, Mapped, Less>> {
    static std::string Short() { return Joined({DictionaryClass, Arguments<Key, Mapped>()}); }
};

struct Member {
    std::string_view name;
    MemberType type;
    std::string typeName;
    PrimitiveType primitive = PrimitiveType::Int32;
    int32_t library = GameLibrary;
};

constexpr Member Int32(std::string_view name) {
    return {name, MemberType::Primitive, {}};
}
constexpr Member Single(std::string_view name) {
    return {name, MemberType::Primitive, {}, PrimitiveType::Single};
}

// The type under which a member holds that.
template<class T> Member MemberOf(std::string_view name) {
    if constexpr (std::is_same_v<T, int32_t>)
        return Int32(name);
    else if constexpr (std::is_same_v<T, std::string>)
        return {name, MemberType::String, {}};
    else if constexpr (std::is_same_v<T, std::vector<std::string>>)
        return {name, MemberType::StringArray, {}};
    else if constexpr (std::is_same_v<T, Vector2>)
        return {name, MemberType::Class, std::string(VectorClass), PrimitiveType::Int32, CoreLibrary};
    else
        return {name, MemberType::SystemClass, TypeName<T>::Short()};
}

// An object names those it holds by number; they follow after it. Only texts and plain values stand in their place.
class Writer {
public:
    std::string Write(const SpriteAnimationConfig& config) {
        Put(RecordType::Header);
        for (const int32_t number : {RootId, -1, 1, 0})
            Put(number);
        PutLibrary(GameLibrary, GameLibraryName);
        PutConfig(config);
        while (!_waiting.empty()) {
            const auto write = std::move(_waiting.front());
            _waiting.pop_front();
            write();
        }
        Put(RecordType::End);
        return std::move(_bytes);
    }

private:
    void PutConfig(const SpriteAnimationConfig& config) {
        BeginInstance(RootId, ConfigClass,
                      {MemberOf<std::string>("entityName"),
                       {"animationLayers", MemberType::Class, Joined({LayerClass, "[]"})},
                       {"animations", MemberType::Class, Joined({AnimationClass, "[]"})},
                       MemberOf<decltype(config.spriteSheetResourcePathsBySkin)>("spriteSheetResourcePathsBySkin")});
        PutValue(config.entityName);
        PutArray(config.animationLayers, LayerClass);
        PutArray(config.animations, AnimationClass);
        PutValue(config.spriteSheetResourcePathsBySkin);
    }

    void PutObject(int32_t id, const SpriteAnimationLayer& layer) {
        BeginInstance(id, LayerClass, {Int32("sortingLayerID")});
        Put(layer.sortingLayerID);
    }

    void PutObject(int32_t id, const SpriteAnimation& animation) {
        BeginInstance(id, AnimationClass,
                      {MemberOf<std::string>("name"), Single("duration"), Int32("framesCount"),
                       MemberOf<decltype(animation.frameSpriteNamesByLayerIndex)>("frameSpriteNamesByLayerIndex"),
                       MemberOf<decltype(animation.offsetBySpriteNameBySkinName)>("offsetBySpriteNameBySkinName"),
                       MemberOf<decltype(animation.offsetBySpriteName)>("offsetBySpriteName"), Single("timePerFrame")});
        PutValue(animation.name);
        Put(animation.duration);
        Put(animation.framesCount);
        PutValue(animation.frameSpriteNamesByLayerIndex);
        PutValue(animation.offsetBySpriteNameBySkinName);
        PutValue(animation.offsetBySpriteName);
        Put(animation.timePerFrame);
    }

    template<class Element> void PutArray(const std::vector<Element>& elements, std::string_view className) {
        PutLater([this, &elements, className](int32_t id) {
            BeginArray(id, elements.size(), MemberType::Class);
            Put(className);
            Put(GameLibrary);
            for (const Element& element : elements)
                PutLater([this, &element](int32_t elementId) { PutObject(elementId, element); });
        });
    }

    void PutValue(int32_t number) { Put(number); }

    void PutValue(const std::string& text) {
        const auto [known, isNew] = _idByText.try_emplace(text, _nextId);
        if (!isNew) {
            PutReference(known->second);
            return;
        }
        ++_nextId;
        Put(RecordType::String);
        Put(known->second);
        Put(std::string_view(text));
    }

    void PutValue(const std::vector<std::string>& texts) {
        PutLater([this, &texts](int32_t id) {
            Put(RecordType::StringArray);
            Put(id);
            Put(static_cast<int32_t>(texts.size()));
            for (const std::string& text : texts)
                PutValue(text);
        });
    }

    void PutValue(Vector2 vector) {
        BeginInstance(-_nextId++, VectorClass, {Single("x"), Single("y")}, CoreLibrary);
        Put(vector.x);
        Put(vector.y);
    }

    template<class Key, class Mapped, class Less> void PutValue(const std::map<Key, Mapped, Less>& entries) {
        PutLater([this, &entries](int32_t id) { PutObject(id, entries); });
    }

    template<class Key, class Mapped, class Less>
    void PutObject(int32_t id, const std::map<Key, Mapped, Less>& entries) {
        const std::string arguments = Arguments<Key, Mapped>();
        const std::string comparer =
            Joined({"System.Collections.Generic.GenericEqualityComparer`1[", FullName<Key>(), "]"});
        std::vector<Member> members = {
            Int32("Version"), {"Comparer", MemberType::SystemClass, comparer}, Int32("HashSize")};
        if (!entries.empty())
            members.push_back({"KeyValuePairs", MemberType::SystemClass, Joined({KeyValuePairClass, arguments, "[]"})});
        BeginInstance(id, Joined({DictionaryClass, arguments}), members, 0);
        const auto size = static_cast<int32_t>(entries.size());
        Put(size); // one change for each entry
        PutLater([this, comparer](int32_t comparerId) { BeginInstance(comparerId, comparer, {}, 0); });
        Put(size);
        if (entries.empty())
            return;
        PutLater([this, &entries, arguments](int32_t arrayId) {
            const std::string pair = Joined({KeyValuePairClass, arguments});
            if (std::is_same_v<Mapped, Vector2> && !std::exchange(_hasCoreLibrary, true))
                PutLibrary(CoreLibrary, CoreLibraryName);
            BeginArray(arrayId, entries.size(), MemberType::SystemClass);
            Put(std::string_view(pair));
            for (const auto& [key, value] : entries) {
                BeginInstance(-_nextId++, pair, {MemberOf<Key>("key"), MemberOf<Mapped>("value")}, 0);
                PutValue(key);
                PutValue(value);
            }
        });
    }

    // A class is described with its first instance; the others refer to that.
    void BeginInstance(int32_t id, std::string_view className, const std::vector<Member>& members,
                       int32_t library = GameLibrary) {
        const std::string key = Joined({std::to_string(members.size()), className});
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

    void BeginArray(int32_t id, size_t length, MemberType type) {
        Put(RecordType::Array);
        Put(id);
        Put(uint8_t(0)); // a plain one
        Put(int32_t(1)); // of one dimension
        Put(static_cast<int32_t>(length));
        Put(type);
    }

    void PutLibrary(int32_t id, std::string_view name) {
        Put(RecordType::Library);
        Put(id);
        Put(name);
    }

    void PutReference(int32_t id) {
        Put(RecordType::MemberReference);
        Put(id);
    }

    template<class Function> void PutLater(Function write) {
        const int32_t id = _nextId++;
        PutReference(id);
        _waiting.push_back([write = std::move(write), id] { write(id); });
    }

    template<class Number> void Put(Number number) {
        static_assert(std::is_arithmetic_v<Number> || std::is_enum_v<Number>);
        _bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
    }

    void Put(std::string_view text) {
        size_t rest = text.size();
        for (; rest > 0x7f; rest >>= 7)
            Put(static_cast<uint8_t>(rest | 0x80));
        Put(static_cast<uint8_t>(rest));
        _bytes += text;
    }

    std::string _bytes;
    int32_t _nextId = CoreLibrary + 1;
    bool _hasCoreLibrary = false;
    std::deque<std::function<void()>> _waiting;
    std::unordered_map<std::string, int32_t> _idByText;
    std::unordered_map<std::string, int32_t> _describedBy;
};

} // namespace

std::string SpriteAnimationFile::Write(const SpriteAnimationConfig& config) {
    return Writer().Write(config);
}

} // namespace warren
