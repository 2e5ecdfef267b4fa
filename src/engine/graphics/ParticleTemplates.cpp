/*
 * Turns JSON texts into particle effects and finds them by name. Load hands each file to Add,
 * where ReadTemplate and ReadEmitter take the known keys out of a Settings object and then reject
 * whatever is left. Below Add, errors are reported as exceptions; Add converts them to a Failure,
 * and Load gives up at the first one.
 */
#include "engine/graphics/ParticleTemplates.h"

#include "engine/Json.h"
#include "engine/Resources.h"
#include "engine/graphics/SpriteCache.h"

#include <filesystem>
#include <nlohmann/json.hpp>
#include <optional>
#include <stdexcept>

namespace warren {

namespace {

using Json = nlohmann::ordered_json;

constexpr float MostParticles = 10'000; // upper limit for `maximum`, bursts and rates

// Reads settings from JSON, and removes those that were read. Whatever is left at the end is misspelt.
class Settings {
public:
    // Works on its own copy, so taking settings out doesn't alter the caller's JSON.
    explicit Settings(Json json) : _json(std::move(json)) {}

    std::optional<Json> Take(const char* key) {
        if (!_json.contains(key))
            return std::nullopt;
        Json value = _json[key];
        _json.erase(key);
        return value;
    }
    template<class T> void Take(const char* key, T& value) {
        // A missing key leaves the value as it is, so the defaults in ParticleEmitter and
        // ParticleTemplate apply.
        if (const auto json = Take(key))
            value = json->get<T>();
    }
    // Reads a number of particles. Checks its limit, because a typo could use up all memory.
    template<class T> void TakeCount(const char* key, T& value) {
        // Read as a float so that the limit is checked before the conversion, which would be
        // undefined for a number too large for T. For integers the fraction is dropped: 2.5
        // becomes 2.
        float count = static_cast<float>(value);
        Take(key, count);
        // Written as a negation so that NaN fails too.
        if (!(count >= 0 && count <= MostParticles))
            throw std::runtime_error(std::string(key) + " is no number of particles");
        value = static_cast<T>(count);
    }
    void Take(const char* key, Vector2& value) {
        if (const auto json = Take(key))
            value = {json->at(0).get<float>(), json->at(1).get<float>()};
    }
    // Returns whether the key was present. A single number sets both ends, so 2 becomes the range
    // from 2 to 2.
    bool Take(const char* key, ParticleRange& value) {
        const auto json = Take(key);
        if (json && json->is_array())
            value = {json->at(0).get<float>(), json->at(1).get<float>()};
        else if (json)
            value = {json->get<float>(), json->get<float>()};
        return json.has_value();
    }
    void CheckEmpty() const {
        if (!_json.empty())
            throw std::runtime_error("there is no setting " + _json.begin().key());
    }

private:
    Json _json;
};

Color ReadColor(const Json& json) {
    const std::optional<Color> color = ColorFromHex(json.get<std::string>());
    return color ? *color : throw std::runtime_error("a colour like \"#ffcc00\" is expected, not " + json.dump());
}

void TakeShape(Settings& settings, ParticleEmitter& emitter) {
    using Shape = ParticleEmitter::Shape;
    // All three keys are taken. If an emitter has several, the last in this order wins, so "box"
    // beats "rim".
    for (const auto& [key, shape] : {std::pair{"ellipse", Shape::Ellipse}, {"rim", Shape::Rim}, {"box", Shape::Box}}) {
        if (const auto extent = settings.Take(key)) {
            emitter.shape = shape;
            emitter.extent = {extent->at(0).get<float>(), extent->at(1).get<float>()};
        }
    }
}

ParticleEmitter ReadEmitter(const Json& json, const SpriteCache& sprites) {
    Settings settings(json);
    ParticleEmitter emitter;
    // value_or returns a new array, which the loop keeps alive until its end.
    for (const Json& name : settings.Take("sprites").value_or(Json::array())) {
        // emplace_back returns the pointer just added, so a missing picture is noticed at once.
        // Draw dereferences these pointers without a check, and the sprites must outlive the
        // template.
        if (!emitter.sprites.emplace_back(sprites.Find("particles", name.get<std::string>())))
            throw std::runtime_error("there is no picture " + name.dump());
    }
    if (emitter.sprites.empty())
        throw std::runtime_error("an emitter has no sprites");
    for (const Json& tint : settings.Take("tints").value_or(Json::array({"#ffffff"})))
        emitter.tints.push_back(ReadColor(tint));
    // Reached only by an explicitly empty list, as a missing one defaults to white. MakeParticle
    // picks from the tints without checking for any.
    if (emitter.tints.empty())
        throw std::runtime_error("an emitter has no tints");
    // Each key is a pair of time and colour. The order is kept as written, and ValueAt relies on
    // ascending times.
    for (const Json& key : settings.Take("colors").value_or(Json::array()))
        emitter.colors.push_back({key.at(0).get<float>(), ReadColor(key.at(1))});
    for (const Json& key : settings.Take("sizes").value_or(Json::array()))
        emitter.sizes.push_back({key.at(0).get<float>(), key.at(1).get<float>()});

    TakeShape(settings, emitter);
    // There is no setting for this: giving a direction is what turns radial movement off, just as
    // giving a floor turns bouncing on.
    emitter.isRadial = !settings.Take("direction", emitter.direction);
    emitter.hasFloor = settings.Take("floor", emitter.floor);
    settings.Take("delay", emitter.delay);
    settings.Take("duration", emitter.duration);
    settings.TakeCount("burst", emitter.burst);
    settings.TakeCount("rate", emitter.rate);
    settings.TakeCount("trail", emitter.trail);
    settings.Take("loop", emitter.isLooping);
    settings.Take("offset", emitter.offset);
    settings.Take("life", emitter.lifetime);
    settings.Take("speed", emitter.speed);
    settings.Take("size", emitter.size);
    settings.Take("rotation", emitter.rotation);
    settings.Take("spin", emitter.spin);
    settings.Take("force", emitter.force);
    settings.Take("drag", emitter.drag);
    settings.Take("additive", emitter.isAdditive);
    settings.Take("local", emitter.isLocal);
    settings.Take("aligned", emitter.isAligned);
    // Has to follow the last Take, or valid settings would be reported as unknown.
    settings.CheckEmpty();
    return emitter;
}

ParticleTemplate ReadTemplate(const std::string& name, std::string_view text, const SpriteCache& sprites) {
    const Result<Json> json = ParseJson(text);
    if (!json)
        throw std::runtime_error(json.Error());
    Settings settings(*json);
    ParticleTemplate effect;
    effect.name = name;
    settings.TakeCount("maximum", effect.maximum);
    for (const Json& emitter : settings.Take("emitters").value_or(Json::array()))
        effect.emitters.push_back(ReadEmitter(emitter, sprites));
    settings.CheckEmpty();
    return effect;
}

} // namespace

Result<ParticleTemplates> ParticleTemplates::Load(const SpriteCache& sprites) {
    ParticleTemplates templates;
    for (const std::string& file : Resources::List("particles", ".json")) {
        std::string text;
        if (const std::error_code error = Resources::Read(file, text))
            return Failure{file + ": " + error.message()};
        // The file name without its extension becomes the effect's name: "smoke.json" is found as
        // "smoke".
        if (const auto failure = templates.Add(std::filesystem::path(file).stem().string(), text, sprites))
            return Failure{file + ": " + failure->message};
    }
    return templates;
}

std::optional<Failure> ParticleTemplates::Add(const std::string& name, std::string_view json,
                                              const SpriteCache& sprites) {
    try {
        // The template is read before the name is looked up, so faulty JSON is a failure even if
        // the name is already taken.
        _templates.try_emplace(name, ReadTemplate(name, json, sprites));
        return std::nullopt;
    } catch (const std::exception& error) {
        return Failure{error.what()};
    }
}

const ParticleTemplate* ParticleTemplates::Find(std::string_view name) const {
    // The map's transparent comparison accepts a string_view without building a string. Its
    // entries stay in place when others are added, which keeps returned pointers valid.
    const auto found = _templates.find(name);
    return found == _templates.end() ? nullptr : &found->second;
}

} // namespace warren
