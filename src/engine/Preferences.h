#pragma once

#include "engine/DataFolder.h"

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

namespace warren {

// Small settings of this device by key, stored in one JSON file that is read once. A damaged file is logged and
// renamed; a file that can't be read is logged and never overwritten.
class Preferences {
public:
    explicit Preferences(std::filesystem::path file = DataFolder::Path() / "preferences.json");
    Preferences(const Preferences&) = delete;
    Preferences& operator=(const Preferences&) = delete;

    // Saves pending changes.
    ~Preferences();

    bool Has(std::string_view key) const;

    // Returns `fallback` if the key is missing or its value has another type.
    bool GetBool(std::string_view key, bool fallback = false) const;
    int64_t GetInt(std::string_view key, int64_t fallback = 0) const;
    float GetFloat(std::string_view key, float fallback = 0) const;
    std::string GetString(std::string_view key, std::string_view fallback = {}) const;

    void SetBool(std::string_view key, bool value);
    void SetInt(std::string_view key, int64_t value);
    void SetFloat(std::string_view key, float value);
    void SetString(std::string_view key, std::string_view value);
    void Remove(std::string_view key);

    // False if the changes couldn't be stored. The reason is logged, and the next call tries again.
    bool Save();

private:
    struct Values;

    template<class T> void Set(std::string_view key, T value);
    void Load();

    std::filesystem::path _file;
    std::unique_ptr<Values> _values;
    bool _isChanged = false;
    bool _mayWrite = true;
};

} // namespace warren
