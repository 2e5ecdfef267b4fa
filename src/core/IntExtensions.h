#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace warren::IntExtensions {

// The nearest that there is. What a server counts may be any number, and so may sums and differences of it.
int32_t ToInt32(int64_t value);

// The indexes below maxCount whose bits are set, ascending; from 32 on the bits repeat.
std::vector<int> GetBitIndexes(int32_t mask, int maxCount);

// That in which numbers are written from now on; English before.
void SetLanguage(std::string_view code);

// With the group separators of that language: 1,234,567.
std::string ToLocaleString(int64_t value);

// With the decimal mark of that language, and without group separators: 1234.50.
std::string WithDecimals(double value, int decimals);

// 75 gives 01:15.
std::string ToMMSSString(int seconds);

// 90061 gives 1d 1h 1m.
std::string ToDHMString(int seconds);

// A count for small places: 1.2K, 123K, 1.2M, and the Korean units for the language "ko". `floor` rounds down; without
// `abbreviateThousands` counts below a million (Korean: up to 10,000) are written in full.
std::string NumericAbbreviation(int32_t value, std::string_view language, bool floor, bool abbreviateThousands);

} // namespace warren::IntExtensions
