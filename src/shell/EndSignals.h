#pragma once

namespace warren {

class Program;

// While it exists, the signals that end a program (a session that ends, a terminal that is closed, Ctrl+C) do what
// closing the window does: the player leaves, and all is saved.
class EndSignals {
public:
    explicit EndSignals(Program& program);
    EndSignals(const EndSignals&) = delete;
    EndSignals& operator=(const EndSignals&) = delete;
    ~EndSignals();
};

} // namespace warren
