/*
 * Turns a SpriteAnimationConfig into a stream of records. For each object, ConfigWriter describes
 * the members with BeginInstance() and then puts their values in the same order. Arrays and
 * dictionaries go to PutLater() as functions that receive an id and write the object, while texts,
 * vectors and key-value pairs are written in place. Finish() completes the stream.
 */
#include "engine/RecordStreamWriter.h"
#include "engine/sprites/SpriteAnimationClasses.h"
#include "engine/sprites/SpriteAnimationFile.h"

#include <string>
#include <unordered_map>
#include <utility>

namespace warren {

namespace {

using namespace RecordStream;

// The id of the library with the vector class. Libraries and objects share one sequence of ids, so
// no object may get this one.
constexpr int32_t CoreLibrary = 3;
constexpr std::string_view GameLibraryName = "Pellmont.DAReru, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null";
constexpr std::string_view CoreLibraryName = "Pellmont.Core, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null";
constexpr std::string_view SystemLibraryName =
    "mscorlib, Version=4.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089";

// The parts are only views, but temporary strings among the arguments live until the call has
// returned.
std::string Joined(std::initializer_list<std::string_view> parts) {
    std::string text;
    for (const std::string_view part : parts)
        text += part;
    return text;
}

// The format's names for the types of dictionary keys and values.
template<class T> struct TypeName;
// The general template has no definition, so a key or value type without a name here fails to
// compile.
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
// Adds the library to the type's name: an int32_t becomes "[System.Int32, mscorlib, ...]". Only
// the vector belongs to CoreLibraryName.
template<class T> std::string FullName() {
    constexpr bool IsOurs = std::is_same_v<T, Vector2>;
    return Joined({"[", TypeName<T>::Short(), ", ", IsOurs ? CoreLibraryName : SystemLibraryName, "]"});
}
// For keys of int32_t and lists of texts as values, this gives "[[System.Int32,
// ...],[System.String[], ...]]".
template<class Key, class Mapped> std::string Arguments() {
    return Joined({"[", FullName<Key>(), ",", FullName<Mapped>(), "]"});
}
// Works for nested maps too: the name of the outer dictionary then contains the full name of the
// inner one.
template<class Key, class Mapped, class Less> struct TypeName<std::map<Key, Mapped, Less>> {
    static std::string Short() { return Joined({DictionaryClass, Arguments<Key, Mapped>()}); }
};

constexpr Member Int32(std::string_view name) {
    return {name, MemberType::Primitive, {}};
}
// The primitive type is given here, while Int32() relies on the default in Member.
constexpr Member Single(std::string_view name) {
    return {name, MemberType::Primitive, {}, PrimitiveType::Single};
}

// Describes a member of type T.
template<class T> Member MemberOf(std::string_view name) {
    // Dictionaries end up in the last branch, which needs a TypeName for T. In the branch for
    // vectors, the primitive type only fills the place before the library id.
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

// Use an object for one Write() only, because the known texts and _hasCoreLibrary are kept
// afterwards and would refer to records of the earlier stream.
class ConfigWriter : Writer {
public:
    ConfigWriter() : Writer(GameLibraryName) {
        TakeId(); // skips the id 3, which is that of CoreLibrary
    }

    // Functions passed to PutLater() hold references into the config, so it must stay alive and
    // unchanged until Finish() has returned.
    std::string Write(const SpriteAnimationConfig& config) {
        PutConfig(config);
        return Finish();
    }

private:
    void PutConfig(const SpriteAnimationConfig& config) {
        BeginInstance(RootId, ConfigClass,
                      {MemberOf<std::string>("entityName"),
                       {"animationLayers", MemberType::Class, Joined({LayerClass, "[]"})},
                       {"animations", MemberType::Class, Joined({AnimationClass, "[]"})},
                       MemberOf<decltype(config.spriteSheetResourcePathsBySkin)>("spriteSheetResourcePathsBySkin")});
        // The values carry no names, so their order has to match the members above. The same goes
        // for the other objects.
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

    // The function keeps className as a view, so it must refer to text that lasts, such as the
    // constants for class names.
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

    // Stores each distinct text once: a sprite name that is used in 20 frames is written the first
    // time and becomes a reference the other 19 times.
    void PutValue(const std::string& text) {
        const auto [known, isNew] = _idByText.try_emplace(text);
        if (isNew)
            known->second = PutText(text);
        else
            PutReference(known->second);
    }

    // A frame without a sprite is stored as the text "-", like any other name, and not as a null.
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
        // The vector is written in place and nothing refers to it. Its id is negative, but its
        // number still comes from the common sequence, so it is unique.
        BeginInstance(-TakeId(), VectorClass, {Single("x"), Single("y")}, CoreLibrary);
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
        // Without entries, the member is left out of the description as well as the values.
        // Reading recognizes this case by a HashSize of 0.
        if (!entries.empty())
            members.push_back({"KeyValuePairs", MemberType::SystemClass, Joined({KeyValuePairClass, arguments, "[]"})});
        // The 0 stands in the place of the library id, because dictionaries, comparers and pairs
        // are system classes.
        BeginInstance(id, Joined({DictionaryClass, arguments}), members, 0);
        const auto size = static_cast<int32_t>(entries.size());
        Put(size); // the dictionary's version: the number of its changes, here one for each added entry
        // The comparer has no members, so no values follow. Its name is captured by value, because
        // this local variable may be gone when the function runs.
        PutLater([this, comparer](int32_t comparerId) { BeginInstance(comparerId, comparer, {}, 0); });
        // This is HashSize, of which reading only checks whether it is 0.
        Put(size);
        if (entries.empty())
            return;
        PutLater([this, &entries, arguments](int32_t arrayId) {
            const std::string pair = Joined({KeyValuePairClass, arguments});
            // The library has to be in the stream before the first pair that refers to its id, and
            // only once. The exchange returns false for the first dictionary of vectors and true
            // for later ones; other dictionaries don't reach it and leave the flag alone.
            if (std::is_same_v<Mapped, Vector2> && !std::exchange(_hasCoreLibrary, true))
                PutLibrary(CoreLibrary, CoreLibraryName);
            BeginArray(arrayId, entries.size(), MemberType::SystemClass);
            // An array of a system class has only the class name here, while PutArray() adds a
            // library id.
            Put(std::string_view(pair));
            for (const auto& [key, value] : entries) {
                // Pairs are written directly into the array, with negative ids like vectors. The
                // key has to come before the value, as in the description.
                BeginInstance(-TakeId(), pair, {MemberOf<Key>("key"), MemberOf<Mapped>("value")}, 0);
                PutValue(key);
                PutValue(value);
            }
        });
    }

    bool _hasCoreLibrary = false;
    // The ids of the texts that are already in the stream, for PutValue() to refer to.
    std::unordered_map<std::string, int32_t> _idByText;
};

} // namespace

// Each call uses a new ConfigWriter, so it starts without known texts and without the library.
std::string SpriteAnimationFile::Write(const SpriteAnimationConfig& config) {
    return ConfigWriter().Write(config);
}

} // namespace warren
