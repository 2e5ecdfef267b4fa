#include "shell/TerminationSignals.h"

#include "shell/Program.h"

#include <atomic>
#include <csignal>

namespace warren {

namespace {

constexpr int Signals[] = {SIGINT, SIGTERM, SIGHUP};

std::atomic<Program*> leaving = nullptr;

// Sets the handler of the signals. Signals that were ignored at the start of the program stay ignored, as nohup
// requires.
void Handle(void (*handler)(int)) {
    for (const int signal : Signals) {
        if (std::signal(signal, handler) == SIG_IGN)
            std::signal(signal, SIG_IGN);
    }
}

} // namespace

TerminationSignals::TerminationSignals(Program& program) {
    leaving = &program;
    Handle([](int) { leaving.load()->Leave(); });
}

TerminationSignals::~TerminationSignals() {
    Handle(SIG_DFL);
}

} // namespace warren
