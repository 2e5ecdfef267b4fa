#pragma once

#include <span>
#include <string_view>

namespace warren {

struct EnumName {
    std::string_view name;
    int value;
};

// The names of an enumeration that is shown to people, or that hand-written JSON names:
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
