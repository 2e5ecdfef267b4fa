/*
 * Joins "guest" and the last six characters of an id, so an id ending in 12ab9f gives guest12ab9f,
 * and recognizes names of that form.
 */
#include "backend/accounts/GuestName.h"

namespace warren::GuestName {

namespace {

constexpr std::string_view Beginning = "guest";
constexpr size_t IdDigits = 6;

} // namespace

// The id must have at least six characters, because the subtraction is unsigned.
std::string Make(std::string_view userId) {
    return std::string(Beginning) + std::string(userId.substr(userId.size() - IdDigits));
}

bool IsMade(std::string_view name) {
    return name.size() == Beginning.size() + IdDigits && name.starts_with(Beginning) &&
           name.find_first_not_of("0123456789abcdef", Beginning.size()) == std::string_view::npos;
}

} // namespace warren::GuestName
