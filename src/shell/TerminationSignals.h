#pragma once

namespace warren {

class Program;

// While it exists, the signals that end a program (a session that ends, a terminal that is closed, Ctrl+C) do what
// closing the window does: the player leaves, and all is saved.
class TerminationSignals {
public:
    explicit TerminationSignals(Program& program);
    TerminationSignals(const TerminationSignals&) = delete;
    TerminationSignals& operator=(const TerminationSignals&) = delete;
    ~TerminationSignals();
};

} // namespace warren
