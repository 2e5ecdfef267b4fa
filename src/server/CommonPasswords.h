#pragma once

#include <string>

namespace warren {

// Whether it is among the first that somebody would try: one of the words that very many take, whatever digits or signs
// stand around it, or nothing but digits.
bool IsCommonPassword(const std::string& password);

} // namespace warren
