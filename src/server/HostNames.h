#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace warren {

// What this machine is called. A web page elsewhere can give its own name our address, and would then speak to us as if
// it were ours, from the browser of anybody who looks at it.
class HostNames {
public:
    // Beside its own, "localhost" and whatever is an address, which nobody else can claim.
    explicit HostNames(std::vector<std::string> others);

    // As a request says it, with a port or without. No browser leaves it out.
    bool Has(std::string_view host) const;

private:
    std::vector<std::string> _names; // in lower case
};

} // namespace warren
