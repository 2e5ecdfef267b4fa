#pragma once

#include <span>
#include <string_view>

namespace warren {

struct EnumName {
    std::string_view name;
    int value;
};

// The names of an enumeration's values, for display and for JSON that is written by hand:
//
//     inline constexpr EnumName ThemeNames[] = {{"Forest", 1}, {"Hell", 2}};
//     template<> inline constexpr std::span<const EnumName> NamesOf<Theme> = ThemeNames;
template<class Enum> inline constexpr std::span<const EnumName> NamesOf;

// Empty for a value without a name.
template<class Enum> constexpr std::string_view NameOf(Enum value) {
    for (const EnumName& entry : NamesOf<Enum>) {
        if (entry.value == static_cast<int>(value))
            return entry.name;
    }
    return {};
}

} // namespace warren
