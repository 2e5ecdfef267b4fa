#include "core/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <string_view>

namespace warren {

std::string TypeName(const std::type_info& type) {
    int status = 0;
    const std::unique_ptr<char, decltype(&std::free)> demangled(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    const std::string_view name = demangled ? demangled.get() : type.name();

    // The class name starts after the last colon that isn't inside brackets, and ends before the template arguments.
    size_t start = 0;
    size_t end = name.size();
    int depth = 0;
    for (size_t i = 0; i < name.size(); ++i) {
        const char c = name[i];
        if ((c == '<' || c == '(') && depth++ == 0)
            end = i;
        else if (c == '>' || c == ')')
            --depth;
        else if (c == ':' && depth == 0) {
            start = i + 1;
            end = name.size();
        }
    }
    return std::string(name.substr(start, end - start));
}

} // namespace warren
