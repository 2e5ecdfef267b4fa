#include "server/Router.h"

#include <algorithm>
#include <charconv>
#include <utility>

namespace warren {

namespace {

std::vector<std::string_view> Split(std::string_view path) {
    std::vector<std::string_view> pieces;
    while (!path.empty()) {
        path.remove_prefix(1); // removes the slash
        const std::string_view piece = path.substr(0, path.find('/'));
        pieces.push_back(piece);
        path.remove_prefix(piece.size());
    }
    return pieces;
}

bool IsArgument(std::string_view piece) {
    return piece.starts_with('{');
}

std::string DecodePercents(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned char byte = 0;
        const char* digits = text.data() + i + 1;
        if (text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
            plain += static_cast<char>(byte);
            i += 2;
        } else {
            plain += text[i];
        }
    }
    return plain;
}

// Removes punctuation at the end, which players may copy together with a link.
std::string WithoutMark(std::string token) {
    token.erase(token.find_last_not_of(" .,;:!?)>]'\"") + 1);
    return token;
}

bool Fits(const std::vector<std::string>& route, const std::vector<std::string_view>& path) {
    return std::equal(route.begin(), route.end(), path.begin(), path.end(),
                      [](std::string_view known, std::string_view piece) {
                          return IsArgument(known) ? !piece.empty() : known == piece;
                      });
}

} // namespace

Router::Route& Router::AddRoute(std::string_view verbAndPath, Access access, Keep keep) {
    const size_t blank = verbAndPath.find(' ');
    const std::vector<std::string_view> pieces = Split(verbAndPath.substr(blank + 1));
    Route& route = _routes.emplace_back();
    route.verb = verbAndPath.substr(0, blank);
    route.path.assign(pieces.begin(), pieces.end());
    route.access = access;
    route.keep = keep;
    return route;
}

Router::Match Router::Find(std::string_view verb, std::string_view path) const {
    const std::vector<std::string_view> pieces = Split(path);
    const Route* best = nullptr;
    ptrdiff_t fewestArguments = 0;
    for (const Route& route : _routes) {
        if (route.verb != verb || !Fits(route.path, pieces))
            continue;
        const ptrdiff_t count = std::count_if(route.path.begin(), route.path.end(), IsArgument);
        if (!best || count < fewestArguments) {
            best = &route;
            fewestArguments = count;
        }
    }

    Match match{best, {}};
    for (size_t i = 0; best && i < pieces.size(); ++i) {
        if (!IsArgument(best->path[i]))
            continue;
        std::string argument = DecodePercents(pieces[i]);
        match.arguments.push_back(best->isPage ? WithoutMark(std::move(argument)) : std::move(argument));
    }
    return match;
}

} // namespace warren
