/*
 * Reports a stored exception on the console by rethrowing it and catching it by type.
 */
#include "engine/Task.h"

#include "engine/Console.h"

#include <string>

namespace warren {

void LogUncaught(const std::exception_ptr& exception) {
    // Cancelled derives from std::exception, so its handler must come first.
    try {
        std::rethrow_exception(exception);
    } catch (const Cancelled&) {
        return; // a cancelled task isn't an error
    } catch (const std::exception& error) {
        Console::Write(Console::Severity::Error, std::string("Uncaught error: ") + error.what());
    } catch (...) {
        Console::Write(Console::Severity::Error, "Uncaught error of an unknown kind");
    }
}

} // namespace warren
