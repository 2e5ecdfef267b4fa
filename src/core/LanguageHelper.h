#pragma once

#include <array>
#include <string_view>

namespace warren {

// The codes of all languages that the game supports.
namespace LanguageCode {

inline constexpr std::string_view English = "en";
inline constexpr std::string_view Spanish = "es";
inline constexpr std::string_view Korean = "ko";
inline constexpr std::string_view Japanese = "ja";
inline constexpr std::string_view Chinese = "zh";
inline constexpr std::string_view German = "de";
inline constexpr std::string_view French = "fr";
inline constexpr std::string_view Italian = "it";
inline constexpr std::string_view Russian = "ru";
inline constexpr std::string_view Portuguese = "pt";
inline constexpr std::string_view Hindi = "hi";
inline constexpr std::string_view Indonesian = "id";
inline constexpr std::string_view Turkish = "tr";
inline constexpr std::string_view Thai = "th";
inline constexpr std::string_view Dutch = "nl";
inline constexpr std::string_view Swedish = "sv";

inline constexpr std::array All = {English, Spanish,    Korean, Japanese,   Chinese, German, French, Italian,
                                   Russian, Portuguese, Hindi,  Indonesian, Turkish, Thai,   Dutch,  Swedish};

} // namespace LanguageCode

namespace LanguageHelper {

// The language's own name, such as "Deutsch". Empty if the game doesn't support it.
std::string_view LanguageDisplayByCode(std::string_view code);

// The language of the player's system if the game supports it, otherwise English.
std::string_view GetPreferredLanguageCode();

std::string_view SupportedLanguageCode(std::string_view code);

} // namespace LanguageHelper

} // namespace warren
