#pragma once

#include "engine/DataFolder.h"

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

namespace warren {

// Small settings of this device by key, in one JSON file that is read once. A damaged file is reported and set aside;
// one that can't be read is reported and never written.
class Preferences {
public:
    explicit Preferences(std::filesystem::path file = DataFolder::Path() / "preferences.json");
    Preferences(const Preferences&) = delete;
    Preferences& operator=(const Preferences&) = delete;

    // Saves what was not saved yet.
    ~Preferences();

    bool Has(std::string_view key) const;

    // The fallback answers for a missing key and for a value of another type.
    bool GetBool(std::string_view key, bool fallback = false) const;
    int64_t GetInt(std::string_view key, int64_t fallback = 0) const;
    float GetFloat(std::string_view key, float fallback = 0) const;
    std::string GetString(std::string_view key, std::string_view fallback = {}) const;

    void SetBool(std::string_view key, bool value);
    void SetInt(std::string_view key, int64_t value);
    void SetFloat(std::string_view key, float value);
    void SetString(std::string_view key, std::string_view value);
    void Remove(std::string_view key);

    // False when the changes could not be stored; the reason is reported, and the next call tries again.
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
