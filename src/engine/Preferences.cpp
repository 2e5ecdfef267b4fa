/*
 * Keeps all settings as one JSON object in memory, which the constructor fills from the file and
 * Save writes back whole. Getters and setters work on that object alone; Set and Remove raise
 * `_isChanged`, without which Save does nothing. If Load has to leave content that it couldn't use
 * at the file's path, it clears `_mayWrite`, and this object then never writes.
 */
#include "engine/Preferences.h"

#include "engine/Console.h"
#include "engine/Files.h"

#include <nlohmann/json.hpp>

#include <cassert>
#include <cmath>
#include <map>
#include <utility>
#include <vector>

namespace warren {

namespace {

// Parses numbers as float, so that 0.1f is written as 0.1.
using PlainJson = nlohmann::basic_json<std::map, std::vector, std::string, bool, int64_t, uint64_t, float>;

void Report(const std::string& message) {
    Console::Write(Console::Severity::Error, "Preferences: " + message);
}

} // namespace

struct Preferences::Values {
    // The whole content of the file, so that saving keeps values that this version doesn't know.
    PlainJson json = PlainJson::object();

    // The result points into `json`, so it is valid only until that key is removed or `json` is
    // replaced.
    const PlainJson* Find(std::string_view key) const {
        const auto found = json.find(key);
        return found == json.end() ? nullptr : &*found;
    }
};

Preferences::Preferences(std::filesystem::path file) : _file(std::move(file)), _values(std::make_unique<Values>()) {
    Load();
}

Preferences::~Preferences() {
    Save();
}

void Preferences::Load() {
    std::string text;
    if (const std::error_code error = Files::Read(_file, text)) {
        // A missing file isn't an error: the object stays empty, and Save may write.
        if (error != std::errc::no_such_file_or_directory) {
            _mayWrite = false;
            Report("cannot read " + _file.string() + ": " + error.message());
        }
        return;
    }

    // Without exceptions, broken text gives a discarded value, which fails is_object() just as
    // valid JSON like `[1]` does.
    PlainJson json = PlainJson::parse(text, nullptr, false);
    if (json.is_object()) {
        _values->json = std::move(json);
        return;
    }

    std::filesystem::path newName;
    if (const std::error_code error = Files::SetAside(_file, newName)) {
        _mayWrite = false;
        Report(_file.string() + " is damaged and cannot be set aside: " + error.message());
        return;
    }
    Report(_file.string() + " is damaged and was kept as " + newName.string());
}

bool Preferences::Save() {
    if (!_isChanged)
        return true;
    if (!_mayWrite) {
        Report("changes are not saved, to protect the unread " + _file.string());
        return false;
    }
    // By default, dump throws on invalid UTF-8, which would end the program when the destructor
    // saves. `replace` writes a substitute character instead.
    const std::string text = _values->json.dump(2, ' ', false, PlainJson::error_handler_t::replace) + '\n';
    if (const std::error_code error = Files::Write(_file, text)) {
        Report("cannot save " + _file.string() + ": " + error.message());
        return false;
    }
    // Reached only after a successful write, so a failed save stays pending for the next call or
    // the destructor.
    _isChanged = false;
    return true;
}

bool Preferences::Has(std::string_view key) const {
    return _values->Find(key);
}

bool Preferences::GetBool(std::string_view key, bool fallback) const {
    const PlainJson* value = _values->Find(key);
    return value && value->is_boolean() ? value->get<bool>() : fallback;
}

int64_t Preferences::GetInt(std::string_view key, int64_t fallback) const {
    const PlainJson* value = _values->Find(key);
    // Fractions don't count as integers: a stored 3 gives 3, but 3.0 gives the fallback.
    return value && value->is_number_integer() ? value->get<int64_t>() : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback) const {
    const PlainJson* value = _values->Find(key);
    return value && value->is_number() ? value->get<float>() : fallback;
}

std::string Preferences::GetString(std::string_view key, std::string_view fallback) const {
    const PlainJson* value = _values->Find(key);
    return value && value->is_string() ? value->get<std::string>() : std::string(fallback);
}

// Replaces an existing value even if its type differs, and counts as a change even if the value is
// equal.
template<class T> void Preferences::Set(std::string_view key, T value) {
    _values->json[std::string(key)] = std::move(value);
    _isChanged = true;
}

void Preferences::SetBool(std::string_view key, bool value) {
    Set(key, value);
}

void Preferences::SetInt(std::string_view key, int64_t value) {
    Set(key, value);
}

void Preferences::SetFloat(std::string_view key, float value) {
    // It would be written as null, which GetFloat answers with the fallback after the next load.
    assert(std::isfinite(value) && "JSON has no such number");
    Set(key, value);
}

void Preferences::SetString(std::string_view key, std::string_view value) {
    Set(key, std::string(value));
}

void Preferences::Remove(std::string_view key) {
    if (_values->json.erase(std::string(key)) > 0)
        _isChanged = true;
}

} // namespace warren
