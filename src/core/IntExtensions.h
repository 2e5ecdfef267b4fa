#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace warren::IntExtensions {

// Limits the value to the range of int32_t. Counts from the server may be larger, and so may their sums and
// differences.
int32_t ToInt32(int64_t value);

// The indexes of all set bits below `maxCount`, in ascending order. There are only 32 bits, so index 32 reads bit 0.
std::vector<int> GetBitIndexes(int32_t mask, int maxCount);

// Sets the language for formatting numbers. The default is English.
void SetLanguage(std::string_view code);

// Uses the group separators of the language set by SetLanguage: 1,234,567.
std::string ToLocaleString(int64_t value);

// Uses the decimal separator of the language set by SetLanguage, and no group separators: 1234.50.
std::string WithDecimals(double value, int decimals);

// Example: 75 becomes "01:15".
std::string ToMMSSString(int seconds);

// Example: 90061 becomes "1d 1h 1m".
std::string ToDHMString(int seconds);

// Shortens a number to save space: 1.2K, 123K, 1.2M, or with Korean units for the language "ko". `floor` rounds down.
// Without `abbreviateThousands`, numbers below a million (Korean: up to 10,000) are written in full.
std::string NumericAbbreviation(int32_t value, std::string_view language, bool floor, bool abbreviateThousands);

} // namespace warren::IntExtensions
