#pragma once

namespace warren {

// Who is in full run sees a moment too late that he has lost. What he still presses without a pause was meant for the
// lost round, and doesn't count in the next. Whoever has seen it and begins anew, however quickly, isn't kept waiting.
class Momentum {
public:
    void OnLoss() { _secondsLeft = LongestRun; }

    // Once a frame, with whether a move was asked for in it, or a finger is on its way to one.
    void Advance(bool isMoving, float seconds) {
        _pause += seconds;
        _secondsLeft = _pause < Pause ? _secondsLeft - seconds : 0;
        if (isMoving)
            _pause = 0;
    }
    bool IsOver() const { return _secondsLeft <= 0; }

private:
    static constexpr float Pause = 0.45f;
    static constexpr float LongestRun = 1.75f; // of which the next round takes most to begin

    float _pause = Pause; // since the last move
    float _secondsLeft = 0;
};

} // namespace warren
