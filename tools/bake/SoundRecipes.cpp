#include "SoundRecipes.h"

#include "engine/Files.h"
#include "engine/Json.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <sstream>
#include <stdexcept>

namespace warren {

namespace {

using Json = nlohmann::ordered_json;

double ReadPitch(const Json& json) {
    const double pitch = json.is_string() ? PitchOfNote(json.get<std::string>()) : json.get<double>();
    return pitch > 0 ? pitch : throw std::runtime_error("there is no pitch " + json.dump());
}

// One value, or the first and the last.
SoundLayer::Range ReadRange(const Json& json) {
    return json.is_array() ? SoundLayer::Range{ReadPitch(json.at(0)), ReadPitch(json.at(1))}
                           : SoundLayer::Range{ReadPitch(json), ReadPitch(json)};
}

// A misspelled setting must not just be silent.
SoundLayer ReadLayer(const Json& json) {
    SoundLayer layer;
    for (const auto& [key, value] : json.items()) {
        if (key == "wave") {
            const auto wave = value.get<std::string>();
            if (wave != "sine" && wave != "triangle" && wave != "noise")
                throw std::runtime_error("there is no wave " + wave);
            layer.wave = wave == "noise"      ? SoundLayer::Wave::Noise
                         : wave == "triangle" ? SoundLayer::Wave::Triangle
                                              : SoundLayer::Wave::Sine;
        } else if (key == "pitch") {
            layer.pitch = ReadRange(value);
        } else if (key == "partials") {
            layer.partials.clear();
            for (const Json& partial : value)
                layer.partials.push_back({partial.at(0), partial.at(1), partial.at(2)});
        } else if (key == "volume") {
            layer.volume = value;
        } else if (key == "at") {
            layer.at = value;
        } else if (key == "attack") {
            layer.attack = value;
        } else if (key == "hold") {
            layer.hold = value;
        } else if (key == "decay") {
            layer.decay = value;
        } else if (key == "drone") {
            layer.isDrone = value;
        } else if (key == "held") {
            layer.isHeld = value;
        } else if (key == "vibrato") {
            layer.vibrato = {value.at(0), value.at(1)};
        } else if (key == "tremolo") {
            layer.tremolo = {value.at(0), value.at(1)};
        } else if (key == "low") {
            layer.low = ReadRange(value);
        } else if (key == "band") {
            layer.band = ReadRange(value);
        } else if (key == "high") {
            layer.high = ReadRange(value);
        } else if (key == "resonance") {
            layer.resonance = value;
        } else {
            throw std::runtime_error("a layer has no " + key);
        }
    }
    return layer;
}

std::vector<SoundLayer> ReadLayers(const Json& json) {
    std::vector<SoundLayer> layers;
    for (const Json& layer : json)
        layers.push_back(ReadLayer(layer));
    return layers;
}

class Reader {
public:
    explicit Reader(const SoundRecipes& recipes) : _instruments(recipes.instruments) {}

    SoundRecipe ReadRecipe(const std::string& name, const Json& json) {
        SoundRecipe recipe;
        recipe.name = name;
        recipe.loopLength = json.value("loop", 0.);
        recipe.room = json.value("room", 0.);
        recipe.loudness = json.value("loudness", 0.);
        recipe.layers = ReadLayers(json.value("layers", Json::array()));
        for (const Json& note : json.value("notes", Json::array()))
            recipe.notes.push_back({.instrument = &Instrument(note.at(0)),
                                    .pitch = ReadPitch(note.at(1)),
                                    .at = note.at(2),
                                    .length = 0.1,
                                    .volume = note.size() > 3 ? note[3].get<double>() : 1});
        if (json.contains("tracks")) {
            recipe.channels = 2;
            for (const Json& track : json["tracks"])
                ReadTrack(track, 60 / json.at("tempo").get<double>(), recipe);
        }
        return recipe;
    }

private:
    const std::vector<SoundLayer>& Instrument(const std::string& name) const {
        const auto found = _instruments.find(name);
        return found == _instruments.end() ? throw std::runtime_error("there is no instrument " + name) : found->second;
    }

    // Nobody strikes each note at the same moment with the same force.
    double Chance() { return _random.Next() / 4294967295.; }

    void ReadTrack(const Json& track, double beat, SoundRecipe& recipe) {
        const std::vector<SoundLayer>& instrument = Instrument(track.at("instrument"));
        const double step = beat * track.at("step").get<double>();
        const double volume = track.at("volume");
        const double pan = track.value("pan", 0.);

        std::istringstream phrases(track.at("play").get<std::string>());
        std::string phrase;
        size_t place = 0;
        size_t first = recipe.notes.size(); // of those that sound now
        while (phrases >> phrase) {
            std::istringstream words(track.at("phrases").at(phrase).get<std::string>());
            std::string word;
            for (; words >> word; ++place) {
                if (word == "_") {
                    for (size_t i = first; i < recipe.notes.size(); ++i)
                        recipe.notes[i].length += step;
                    continue;
                }
                first = recipe.notes.size();
                if (word == ".")
                    continue;
                std::istringstream chord(word);
                std::string name;
                while (std::getline(chord, name, '+'))
                    recipe.notes.push_back({.instrument = &instrument,
                                            .pitch = ReadPitch(name),
                                            .at = static_cast<double>(place) * step + 0.012 * Chance(),
                                            .length = step,
                                            .volume = volume * (0.75 + 0.25 * Chance()),
                                            .pan = pan});
            }
        }
        const double length = static_cast<double>(place) * step;
        if (recipe.loopLength > 0 && std::abs(recipe.loopLength - length) > 0.001)
            throw std::runtime_error("a track lasts " + std::to_string(length / beat) + " beats, not " +
                                     std::to_string(recipe.loopLength / beat));
        recipe.loopLength = length;
    }

    const std::map<std::string, std::vector<SoundLayer>>& _instruments;
    Random _random{1};
};

} // namespace

Result<SoundRecipes> SoundRecipes::Read(const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> files;
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(folder, error))
        files.push_back(entry.path());
    if (error)
        return Failure{folder.string() + ": " + error.message()};
    std::ranges::sort(files);

    SoundRecipes recipes;
    std::vector<std::pair<std::filesystem::path, Json>> sounds;
    for (const std::filesystem::path& file : files) {
        std::string text;
        if ((error = Files::Read(file, text)))
            return Failure{file.string() + ": " + error.message()};
        Result<Json> json = ParseJson(text, NoJsonLimits);
        if (!json)
            return Failure{file.string() + ": " + json.Error()};
        sounds.emplace_back(file, std::move(*json));
    }

    std::string place;
    try {
        for (const auto& [file, json] : sounds) {
            const Json instruments = json.value("instruments", Json::object());
            for (const auto& [name, layers] : instruments.items()) {
                place = file.string() + ", " + name;
                recipes.instruments[name] = ReadLayers(layers);
            }
        }
        for (const auto& [file, json] : sounds) {
            const Json described = json.value("sounds", Json::object());
            for (const auto& [name, sound] : described.items()) {
                place = file.string() + ", " + name;
                recipes.recipes.push_back(Reader(recipes).ReadRecipe(name, sound));
            }
        }
    } catch (const std::exception& problem) {
        return Failure{place + ": " + problem.what()};
    }
    return recipes;
}

} // namespace warren
