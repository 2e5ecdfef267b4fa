/*
 * Turns the bytes of a sprite animation file into a SpriteAnimationConfig. A Reader first parses
 * the records into objects; then a Maker starts at the root object, follows the references and
 * fills the config, with the overload of Make() chosen by the type to fill. Only the first problem
 * is kept. From then on Take() returns null, so the walk soon ends and Read() returns the problem
 * as a Failure.
 */
#include "engine/RecordStreamReader.h"
#include "engine/sprites/SpriteAnimationClasses.h"
#include "engine/sprites/SpriteAnimationFile.h"

#include <algorithm>
#include <cmath>
#include <type_traits>

namespace warren {

namespace {

using namespace RecordStream;

// A small file can refer to the same object many times, so the number and size of copies are limited.
constexpr size_t MostBytes = size_t(4) << 20;
// Counts each use of an object, and each null in an array: a list with 1000 references to the same
// text counts as 1001, including the list itself.
constexpr size_t MostCopies = size_t(1) << 20;
// In bytes, summed over all uses: a text of 1 MiB may be used 16 times, but not 17 times.
constexpr size_t MostCopiedText = size_t(16) << 20;

// Converts the objects of a stream to sprite animations.
class Maker {
public:
    // Keeps a reference to the reader, which has to outlive the Maker.
    explicit Maker(const Reader& reader) : _reader(reader) {}

    // Empty if everything went well. Otherwise the config may be only partly filled, so check this
    // before using it.
    const std::string& Problem() const { return _problem; }

    void Make(const Value& value, int32_t& number) { MakeNumber(value, number); }
    void Make(const Value& value, float& number) {
        MakeNumber(value, number);
        if (!std::isfinite(number))
            Fail("it has a number that isn't finite");
    }
    void Make(const Value& value, std::string& text) {
        if (const Object* object = Take(value, Object::Kind::Text)) {
            text = object->text;
            _copiedText += text.size();
            // The check follows the copy, so the total can exceed the limit by one text. After
            // that, Take() prevents further copies.
            if (_copiedText > MostCopiedText)
                Fail("its texts are too long");
        }
    }
    // Converts the elements of an array. A null becomes a frame without a sprite in a list of frames, is skipped in a
    // list of animations, and becomes a default value in other lists.
    template<class Element> void Make(const Value& value, std::vector<Element>& elements) {
        const Object* object = Take(value, Object::Kind::Array);
        for (size_t i = 0; object && i < object->values.size() && _problem.empty(); ++i) {
            const Value& element = object->values[i];
            if (!std::holds_alternative<std::monostate>(element)) {
                // Fills the new element in place. The nested call doesn't touch this vector, so
                // the reference to the element stays valid.
                Make(element, elements.emplace_back());
                continue;
            }
            // Other elements are counted in Take(), which nulls don't reach. A single short record
            // can stand for many nulls, so they have to count too.
            CountCopy();
            if constexpr (std::is_same_v<Element, std::string>)
                elements.emplace_back(SpriteAnimation::EmptyFrameSpriteName);
            else if constexpr (!std::is_same_v<Element, SpriteAnimation>)
                elements.emplace_back();
        }
    }
    template<class Key, class Mapped, class Less> void Make(const Value& value, std::map<Key, Mapped, Less>& entries) {
        const Object* dictionary = TakeInstance(value, DictionaryClass);
        int32_t hashSize = 0;
        MakeMember(dictionary, "HashSize", hashSize);
        // An empty dictionary is stored without KeyValuePairs, so looking for them would be
        // reported as a problem. The size is also still 0 here if the dictionary itself couldn't
        // be read.
        if (hashSize == 0)
            return;
        const Value* pairs = FindMember(dictionary, "KeyValuePairs");
        const Object* array = pairs ? Take(*pairs, Object::Kind::Array) : nullptr;
        if (!array)
            return;
        // The array alone determines the number of entries; HashSize isn't compared with it.
        for (const Value& element : array->values) {
            const Object* pair = TakeInstance(element, KeyValuePairClass);
            Key key{};
            MakeMember(pair, "key", key);
            // Adds the entry first, so that its value can be filled in place. For a repeated key
            // this finds the earlier entry, and going on would append to the list that it already
            // has.
            const auto [entry, isNew] = entries.try_emplace(std::move(key));
            if (!isNew)
                Fail("it has a dictionary with a key that is there twice");
            // Also ends the loop if the pair or its key couldn't be read, in which case the entry
            // may have a default key.
            if (!_problem.empty())
                return;
            MakeMember(pair, "value", entry->second);
        }
    }
    void Make(const Value& value, Vector2& vector) {
        const Object* object = TakeInstance(value, VectorClass);
        MakeMember(object, "x", vector.x);
        MakeMember(object, "y", vector.y);
    }
    void Make(const Value& value, SpriteAnimationLayer& layer) {
        MakeMember(TakeInstance(value, LayerClass), "sortingLayerID", layer.sortingLayerID);
    }
    void Make(const Value& value, SpriteAnimation& animation) {
        const Object* object = TakeInstance(value, AnimationClass);
        MakeMember(object, "name", animation.name);
        MakeMember(object, "duration", animation.duration);
        MakeMember(object, "framesCount", animation.framesCount);
        MakeMember(object, "frameSpriteNamesByLayerIndex", animation.frameSpriteNamesByLayerIndex);
        MakeMember(object, "offsetBySpriteNameBySkinName", animation.offsetBySpriteNameBySkinName);
        MakeMember(object, "offsetBySpriteName", animation.offsetBySpriteName);
        MakeMember(object, "timePerFrame", animation.timePerFrame);
        // One layer with frames is enough, whatever framesCount says: layers with 0 and 3 names
        // pass.
        if (animation.GetMaxLayerFramesCount() == 0)
            Fail("it has an animation without frames");
    }
    void Make(const Value& value, SpriteAnimationConfig& config) {
        const Object* object = TakeInstance(value, ConfigClass);
        MakeMember(object, "entityName", config.entityName);
        MakeMember(object, "animationLayers", config.animationLayers);
        MakeMember(object, "animations", config.animations);
        MakeMember(object, "spriteSheetResourcePathsBySkin", config.spriteSheetResourcePathsBySkin);
        // Nulls in these lists have become the name for empty frames, which isn't a path, so they
        // are removed again.
        for (auto& [skin, paths] : config.spriteSheetResourcePathsBySkin)
            std::erase(paths, SpriteAnimation::EmptyFrameSpriteName);
    }

private:
    void CountCopy() {
        if (++_copyCount > MostCopies)
            Fail("it has too many copies");
    }

    // The stored type has to match exactly; an integer isn't converted to a float.
    template<class Number> void MakeNumber(const Value& value, Number& number) {
        if (const auto* found = std::get_if<Number>(&value))
            number = *found;
        else
            Fail("it has something else in place of a number");
    }

    // Follows a reference to an object of the given kind. Returns null after any problem, even an
    // earlier one, so callers can pass the result on without a check.
    const Object* Take(const Value& value, Object::Kind kind) {
        const auto* reference = std::get_if<Reference>(&value);
        const Object* object = reference ? _reader.Find(*reference) : nullptr;
        CountCopy();
        if (!object || object->kind != kind)
            Fail("it lacks something or has something else in its place");
        return _problem.empty() ? object : nullptr;
    }

    // Ignores the type arguments in the names of generic classes, because each value is checked when it is read.
    const Object* TakeInstance(const Value& value, std::string_view className) {
        const Object* object = Take(value, Object::Kind::Instance);
        // For a name without type arguments, find() returns npos and substr() keeps the whole
        // name.
        if (object && object->description->name.substr(0, object->description->name.find('[')) != className) {
            Fail("it has an object of another class");
            return nullptr;
        }
        return object;
    }

    const Value* FindMember(const Object* object, std::string_view name) {
        if (!object)
            return nullptr;
        const auto& members = object->description->members;
        // Members are found by name, so their order in the file doesn't matter and additional ones
        // are ignored.
        const auto member = std::ranges::find(members, name, &ClassDescription::Member::name);
        if (member == members.end()) {
            Fail("it has an object without " + std::string(name));
            return nullptr;
        }
        // Values are in the same order as the members in the class description, so a member's
        // position is also that of its value.
        return &object->values[static_cast<size_t>(member - members.begin())];
    }

    // Leaves the member as it was if the object is null or has no such member.
    template<class T> void MakeMember(const Object* object, std::string_view name, T& member) {
        if (const Value* value = FindMember(object, name))
            Make(*value, member);
    }

    void Fail(std::string_view problem) {
        if (_problem.empty())
            _problem = problem;
    }

    const Reader& _reader;
    std::string _problem;
    size_t _copyCount = 0;
    size_t _copiedText = 0;
};

} // namespace

Result<SpriteAnimationConfig> SpriteAnimationFile::Read(std::string_view bytes) {
    // Limits the work of the Reader, which runs before the limits in Maker apply.
    if (bytes.size() > MostBytes)
        return Failure{"it is too large"};
    Reader reader(bytes);
    const Result<Reference> root = reader.Read();
    if (!root)
        return Failure{root.Error()};
    Maker maker(reader);
    SpriteAnimationConfig config;
    maker.Make(*root, config);
    if (!maker.Problem().empty())
        return Failure{maker.Problem()};
    return config;
}

} // namespace warren
