/*
 * Turns the JSON files of a folder into instruments and recipes. SoundRecipes::Read goes through
 * the files twice: first for the instruments of all files, then for the sounds, whose notes point
 * to the layers of these instruments. A sound can therefore use an instrument from any file. The
 * functions that interpret an entry throw if it is wrong; ForEachSound adds the file and the name
 * of the entry to the message, and Read turns the exception into a Failure.
 */
#include "SoundRecipes.h"

#include "engine/Files.h"
#include "engine/Json.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <nlohmann/json.hpp>
#include <sstream>
#include <stdexcept>

namespace warren {

namespace {

using Json = nlohmann::ordered_json;

// Accepts the name of a note or a number. PitchOfNote returns 0 for an invalid name, so the check
// for positive values catches wrong names and wrong numbers alike. Ranges are read with this
// function, too: a filter can't be switched off by writing 0, only by leaving out its setting.
double ReadPitch(const Json& json) {
    const double pitch = json.is_string() ? PitchOfNote(json.get<std::string>()) : json.get<double>();
    return pitch > 0 ? pitch : throw std::runtime_error("there is no pitch " + json.dump());
}

// The type of the SoundLayer member selects the overload of ReadSetting. The conversion from JSON
// throws if the value isn't a number.
void ReadSetting(const Json& json, double& value) {
    value = json;
}

void ReadSetting(const Json& json, bool& value) {
    value = json;
}

void ReadSetting(const Json& json, SoundLayer::Wave& wave) {
    // The position of a name is used as the value of the enum, so the order must be that of
    // SoundLayer::Wave: "triangle" is found at 1, which is Wave::Triangle.
    constexpr std::array<std::string_view, 3> Names = {"sine", "triangle", "noise"};
    const auto name = std::ranges::find(Names, json.get<std::string>());
    if (name == Names.end())
        throw std::runtime_error("there is no wave " + json.dump());
    wave = static_cast<SoundLayer::Wave>(name - Names.begin());
}

// Reads a single value, or an array with the value at the beginning and the value at the end.
void ReadSetting(const Json& json, SoundLayer::Range& range) {
    // A single 440 becomes a range from 440 to 440, which stays constant. An array with fewer than
    // two values throws.
    range = json.is_array() ? SoundLayer::Range{ReadPitch(json.at(0)), ReadPitch(json.at(1))}
                            : SoundLayer::Range{ReadPitch(json), ReadPitch(json)};
}

// Expects an array with the rate first and the depth second, such as [5, 0.3].
void ReadSetting(const Json& json, SoundLayer::Swing& swing) {
    swing = {json.at(0), json.at(1)};
}

void ReadSetting(const Json& json, std::vector<SoundLayer::Partial>& partials) {
    // A new layer already contains the main tone as its only partial. The list replaces it, so a
    // recipe that adds overtones has to list the main tone as well, as [1, 1, 1].
    partials.clear();
    for (const Json& partial : json)
        partials.push_back({partial.at(0), partial.at(1), partial.at(2)});
}

// Connects a key of the JSON files with the function that stores its value in a layer.
struct LayerSetting {
    std::string_view name;
    void (*read)(const Json& json, SoundLayer& layer);
};

// The member is a template argument rather than a captured variable. The lambda thus captures
// nothing and converts to the plain function pointer that LayerSetting holds.
template<auto Member> constexpr LayerSetting Setting(std::string_view name) {
    return {name, [](const Json& json, SoundLayer& layer) { ReadSetting(json, layer.*Member); }};
}

// The keys that a layer may have. Some differ from the members, such as "drone" for isDrone. A new
// setting needs an entry here and, if its type is new, an overload of ReadSetting above.
constexpr LayerSetting LayerSettings[] = {
    Setting<&SoundLayer::wave>("wave"),
    Setting<&SoundLayer::pitch>("pitch"),
    Setting<&SoundLayer::partials>("partials"),
    Setting<&SoundLayer::volume>("volume"),
    Setting<&SoundLayer::at>("at"),
    Setting<&SoundLayer::attack>("attack"),
    Setting<&SoundLayer::hold>("hold"),
    Setting<&SoundLayer::decay>("decay"),
    Setting<&SoundLayer::isDrone>("drone"),
    Setting<&SoundLayer::isHeld>("held"),
    Setting<&SoundLayer::vibrato>("vibrato"),
    Setting<&SoundLayer::tremolo>("tremolo"),
    Setting<&SoundLayer::low>("low"),
    Setting<&SoundLayer::band>("band"),
    Setting<&SoundLayer::high>("high"),
    Setting<&SoundLayer::resonance>("resonance"),
};

// Reports unknown settings, because a misspelled one would otherwise just have no effect.
SoundLayer ReadLayer(const Json& json) {
    // Settings that the JSON doesn't mention keep the defaults of SoundLayer.
    SoundLayer layer;
    for (const auto& [key, value] : json.items()) {
        const auto* setting = std::ranges::find(LayerSettings, key, &LayerSetting::name);
        if (setting == std::end(LayerSettings))
            throw std::runtime_error("a layer has no " + key);
        setting->read(value, layer);
    }
    return layer;
}

std::vector<SoundLayer> ReadLayers(const Json& json) {
    std::vector<SoundLayer> layers;
    for (const Json& layer : json)
        layers.push_back(ReadLayer(layer));
    return layers;
}

// The notes of all phrases of a track, in the order in which they are played.
std::vector<std::string> WordsOf(const Json& track) {
    // If "play" is "a b a", with the phrases "C4 _" for a and "E4 ." for b, the words are C4 _ E4
    // . C4 _. A name without a phrase throws.
    std::vector<std::string> words;
    std::istringstream names(track.at("play").get<std::string>());
    for (std::string name; names >> name;) {
        std::istringstream phrase(track.at("phrases").at(name).get<std::string>());
        for (std::string word; phrase >> word;)
            words.push_back(word);
    }
    return words;
}

// Reads one sound. Each sound gets a reader of its own, whose random numbers start with the same
// seed, so editing one sound doesn't change the variations in another. The tracks of a sound share
// the reader, so a change in one track also affects the tracks after it. The notes point into the
// map of instruments, which must outlive the recipes.
class RecipeReader {
public:
    explicit RecipeReader(const SoundRecipes& recipes) : _instruments(recipes.instruments) {}

    SoundRecipe ReadRecipe(const std::string& name, const Json& json) {
        SoundRecipe recipe;
        recipe.name = name;
        recipe.loopLength = json.value("loop", 0.);
        recipe.room = json.value("room", 0.);
        recipe.loudness = json.value("loudness", 0.);
        recipe.layers = ReadLayers(json.value("layers", Json::array()));
        // A note is an array of instrument, pitch, time and, optionally, volume. Its length
        // matters for layers that are held.
        for (const Json& note : json.value("notes", Json::array()))
            recipe.notes.push_back({.instrument = &Instrument(note.at(0)),
                                    .pitch = ReadPitch(note.at(1)),
                                    .at = note.at(2),
                                    .length = 0.1,
                                    .volume = note.size() > 3 ? note[3].get<double>() : 1});
        // Tracks make the sound stereo, and ReadTrack sets its loop length. The tempo is in beats
        // per minute: at 120, a beat lasts 60 / 120 = 0.5 seconds.
        if (json.contains("tracks")) {
            recipe.channels = 2;
            for (const Json& track : json["tracks"])
                ReadTrack(track, 60 / json.at("tempo").get<double>(), recipe);
        }
        return recipe;
    }

private:
    // Notes keep the address of the result. The conditional expression with a throw still yields
    // the element of the map itself, not a copy that would be gone after the return.
    const std::vector<SoundLayer>& Instrument(const std::string& name) const {
        const auto found = _instruments.find(name);
        return found == _instruments.end() ? throw std::runtime_error("there is no instrument " + name) : found->second;
    }

    // A random number from 0 to 1. Varies time and volume of each note slightly, as if a person played.
    double Chance() { return _random.Next() / 4294967295.; }

    // Each word takes one step: a chord starts notes, "_" prolongs them, and "." is a rest. With
    // steps of 0.25 seconds, "C4 _ . E4+G4" plays C4 for 0.5 seconds, then E4 and G4 together at
    // about 0.75 seconds, and lasts 1 second.
    void ReadTrack(const Json& track, double beat, SoundRecipe& recipe) {
        const double step = beat * track.at("step").get<double>();
        const SoundNote usual = {.instrument = &Instrument(track.at("instrument")),
                                 .pitch = 0,
                                 .length = step,
                                 .volume = track.at("volume"),
                                 .pan = track.value("pan", 0.)};
        const std::vector<std::string> words = WordsOf(track);
        size_t first = recipe.notes.size(); // index of the first note that is still playing
        for (size_t place = 0; place < words.size(); ++place) {
            if (words[place] == "_") {
                // At the beginning of a track and after a rest, there are no notes from `first`
                // on, so "_" just continues the silence.
                for (size_t i = first; i < recipe.notes.size(); ++i)
                    recipe.notes[i].length += step;
                continue;
            }
            // A rest moves `first`, too, so that a later "_" can't prolong the notes before the
            // rest.
            first = recipe.notes.size();
            if (words[place] != ".")
                AddChord(words[place], static_cast<double>(place) * step, usual, recipe.notes);
        }
        const double length = static_cast<double>(words.size()) * step;
        // All tracks must be as long as the first one, or as "loop" if the sound has it, because
        // they repeat together. The tolerance allows for rounding in the sums of steps.
        if (recipe.loopLength > 0 && std::abs(recipe.loopLength - length) > 0.001)
            throw std::runtime_error("a track lasts " + std::to_string(length / beat) + " beats, not " +
                                     std::to_string(recipe.loopLength / beat));
        recipe.loopLength = length;
    }

    // Splits a chord such as "E4+G4" into notes. Each of them starts up to 12 milliseconds late
    // and has 75 to 100 percent of the track's volume. The order of the calls to Chance determines
    // the result.
    void AddChord(const std::string& chord, double at, const SoundNote& usual, std::vector<SoundNote>& notes) {
        std::istringstream names(chord);
        for (std::string name; std::getline(names, name, '+');) {
            SoundNote& note = notes.emplace_back(usual);
            // The name becomes a JSON string, so only names of notes are valid here, not
            // frequencies such as "440".
            note.pitch = ReadPitch(name);
            note.at = at + 0.012 * Chance();
            note.volume *= 0.75 + 0.25 * Chance();
        }
    }

    const std::map<std::string, std::vector<SoundLayer>>& _instruments;
    Random _random{1};
};

struct SoundFile {
    std::filesystem::path path;
    Json json;
};

// Sorts the files by name, so that the recipes have the same order on each machine.
Result<std::vector<SoundFile>> ReadFiles(const std::filesystem::path& folder) {
    std::vector<SoundFile> files;
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(folder, error))
        files.push_back({entry.path(), {}});
    // If the folder can't be opened, the loop above has no entries, and the error is reported
    // here.
    if (error)
        return Failure{folder.string() + ": " + error.message()};
    std::ranges::sort(files, {}, &SoundFile::path);
    for (SoundFile& file : files) {
        std::string text;
        if ((error = Files::Read(file.path, text)))
            return Failure{file.path.string() + ": " + error.message()};
        Result<Json> json = ParseJson(text, NoJsonLimits);
        if (!json)
            return Failure{file.path.string() + ": " + json.Error()};
        file.json = std::move(*json);
    }
    return files;
}

// Calls read(name, json) for each entry that the files have under this key.
template<class ReadOne> void ForEachSound(const std::vector<SoundFile>& files, const char* key, ReadOne read) {
    for (const SoundFile& file : files) {
        // items() only refers to the JSON value, so the value needs a variable that lives as long
        // as the loop.
        const Json described = file.json.value(key, Json::object());
        for (const auto& [name, json] : described.items()) {
            try {
                read(name, json);
            } catch (const std::exception& problem) {
                throw std::runtime_error(file.path.string() + ", " + name + ": " + problem.what());
            }
        }
    }
}

} // namespace

Result<SoundRecipes> SoundRecipes::Read(const std::filesystem::path& folder) {
    const Result<std::vector<SoundFile>> files = ReadFiles(folder);
    if (!files)
        return Failure{files.Error()};
    SoundRecipes recipes;
    try {
        // If several files describe an instrument with the same name, the last file counts.
        ForEachSound(*files, "instruments", [&recipes](const std::string& name, const Json& layers) {
            recipes.instruments[name] = ReadLayers(layers);
        });
        ForEachSound(*files, "sounds", [&recipes](const std::string& name, const Json& sound) {
            recipes.recipes.push_back(RecipeReader(recipes).ReadRecipe(name, sound));
        });
    } catch (const std::exception& problem) {
        return Failure{problem.what()};
    }
    // The elements of a std::map stay where they are when the map is moved, so the notes still
    // point to their instruments then. The notes of a copy would point to the instruments of the
    // original.
    return recipes;
}

} // namespace warren
