#include "backend/WebRequest.h"

#include "engine/Reproducible.h"

#include <algorithm>
#include <strings.h>

namespace warren {

namespace {

auto HasName(std::string_view name) {
    return [name](const auto& header) {
        return header.first.size() == name.size() && ::strncasecmp(header.first.data(), name.data(), name.size()) == 0;
    };
}

} // namespace

void HttpHeaders::Set(std::string_view name, std::string_view value) {
    std::string clean(value);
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
    const std::string_view rest = url.substr(start, url.find('#', start) - start);
    return (rest.starts_with('/') ? "" : "/") + std::string(rest);
}

} // namespace warren
