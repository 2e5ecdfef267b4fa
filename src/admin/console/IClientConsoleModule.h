#pragma once

#include <string>
#include <vector>

namespace warren {

// Commands for the administrators' console. Any component that is one is found there while it is active.
class IClientConsoleModule {
public:
    virtual ~IClientConsoleModule() = default;

    // In small letters, as what was typed is by the time it gets here.
    virtual std::vector<std::string> Commands() const = 0;
    virtual void HandleCommand(const std::string& command, const std::vector<std::string>& arguments) = 0;
};

} // namespace warren
