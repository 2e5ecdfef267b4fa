#pragma once

#include <bitset>

namespace warren {

// Which keys or buttons of a device are pressed.
template<class Id, size_t Count> class ButtonStates {
public:
    // Also true for one frame if the key was pressed and released between two frames.
    bool IsDown(Id id) const { return _down[Index(id)] || _pressed[Index(id)]; }
    bool WasPressed(Id id) const { return _pressed[Index(id)]; }
    bool IsAnyDown() const { return _down.any() || _pressed.any(); }

    void BeginFrame() { _pressed.reset(); }
    void Set(Id id, bool isDown) {
        if (Index(id) >= Count)
            return;
        if (isDown && !_down[Index(id)])
            _pressed.set(Index(id));
        _down[Index(id)] = isDown;
    }

private:
    static constexpr size_t Index(Id id) { return static_cast<size_t>(id); }

    std::bitset<Count> _down;
    std::bitset<Count> _pressed;
};

} // namespace warren
