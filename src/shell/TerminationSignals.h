#pragma once

namespace warren {

class Program;

// While this object exists, signals that end the program do the same as closing the window: the game saves everything
// and quits. Such signals come from Ctrl+C, a closed terminal, or the end of the session.
class TerminationSignals {
public:
    explicit TerminationSignals(Program& program);
    TerminationSignals(const TerminationSignals&) = delete;
    TerminationSignals& operator=(const TerminationSignals&) = delete;
    ~TerminationSignals();
};

} // namespace warren
