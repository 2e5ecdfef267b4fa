#include "engine/Console.h"

#include <cstdio>

namespace warren::Console {

void Write(Severity severity, std::string_view line) {
    std::fprintf(stderr, "%.*s\n", static_cast<int>(line.size()), line.data());
    OnLine().Raise(severity, line);
}

Event<Severity, std::string_view>& OnLine() {
    static Event<Severity, std::string_view> event;
    return event;
}

} // namespace warren::Console
