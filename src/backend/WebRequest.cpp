/*
 * Stores HTTP headers under case-insensitive names, escapes text for addresses and cuts addresses
 * into parts. Set(), Remove() and Get() find a header through the same HasName() comparison, so a
 * name has one entry whatever its case.
 */
#include "backend/WebRequest.h"

#include "core/StringExtensions.h"
#include "engine/Reproducible.h"

#include <algorithm>
#include <strings.h>

namespace warren {

namespace {

auto HasName(std::string_view name) {
    return [name](const auto& header) {
        // The sizes must match first, or "Cookie" would also match "Cookie2".
        return header.first.size() == name.size() && ::strncasecmp(header.first.data(), name.data(), name.size()) == 0;
    };
}

} // namespace

void HttpHeaders::Set(std::string_view name, std::string_view value) {
    std::string clean(value);
    // Compares unsigned values, because UTF-8 bytes from 0x80 up can be negative as plain char and
    // would be removed too.
    std::erase_if(clean, [](unsigned char c) { return c < ' ' || c == 0x7F; });
    const auto found = std::ranges::find_if(_headers, HasName(name));
    if (found == _headers.end())
        _headers.emplace_back(name, std::move(clean));
    else
        found->second = std::move(clean);
}

void HttpHeaders::Remove(std::string_view name) {
    std::erase_if(_headers, HasName(name));
}

std::string_view HttpHeaders::Get(std::string_view name) const {
    const auto found = std::ranges::find_if(_headers, HasName(name));
    return found == _headers.end() ? std::string_view() : found->second;
}

std::string Url::Escape(std::string_view piece) {
    constexpr std::string_view Digits = "0123456789ABCDEF";
    std::string escaped;
    for (const char c : piece) {
        if (AlphaNumerics.find(c) != AlphaNumerics.npos || std::string_view("-._~").find(c) != std::string_view::npos) {
            escaped += c;
        } else {
            // A negative char would index outside Digits. Byte 0xC3 is 195: 195 / 16 = 12 and 195
            // % 16 = 3 give "%C3".
            const auto byte = static_cast<unsigned char>(c);
            escaped += {'%', Digits[byte / 16], Digits[byte % 16]};
        }
    }
    return escaped;
}

std::string Url::PathAndQuery(std::string_view url) {
    const size_t scheme = url.find("://");
    const size_t start = url.find_first_of("/?#", scheme == url.npos ? 0 : scheme + 3);
    if (start == url.npos)
        return "/";
    // Without a '#', the count is huge and substr() stops at the end. If the '#' comes first, the
    // count is 0 and the result is "/".
    const std::string_view rest = url.substr(start, url.find('#', start) - start);
    return (rest.starts_with('/') ? "" : "/") + std::string(rest);
}

std::string Url::ServerAddress(std::string_view copied) {
    constexpr std::string_view Blanks = " \t\r\n";
    // For blank text, `begin` is the size, so the address is empty although the count below wraps
    // around.
    const size_t begin = std::min(copied.find_first_not_of(Blanks), copied.size());
    std::string_view address = copied.substr(begin, copied.find_last_not_of(Blanks) + 1 - begin);
    const size_t scheme = address.find("://");
    const size_t host = scheme == address.npos ? 0 : scheme + 3;
    for (const std::string_view page : {"?", "#", "/join", "/l/", "/g/", "/users/login"})
        address = address.substr(0, address.find(page, host));
    while (address.size() > host && address.ends_with('/'))
        address.remove_suffix(1);
    if (address.size() == host)
        return {};
    const size_t path = std::min(address.find('/', host), address.size());
    return (host == 0 ? "http://" : "") + StringExtensions::ToLower(address.substr(0, path)) +
           std::string(address.substr(path));
}

} // namespace warren
