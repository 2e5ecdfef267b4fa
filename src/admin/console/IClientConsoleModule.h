#pragma once

#include <string>
#include <vector>

namespace warren {

// Adds commands to the administrators' console, which finds all active components of this type.
class IClientConsoleModule {
public:
    virtual ~IClientConsoleModule() = default;

    // The names of the commands, in lower case. The console also converts what the user types to lower case.
    virtual std::vector<std::string> Commands() const = 0;
    virtual void HandleCommand(const std::string& command, const std::vector<std::string>& arguments) = 0;
};

} // namespace warren
