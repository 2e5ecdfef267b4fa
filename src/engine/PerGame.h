#pragma once

#include <cstddef>
#include <memory>
#include <vector>

namespace warren {

// The values of all `PerGame` variables of one game. The program runs a single game and can ignore this class. Tests
// that run several games in one process give each its own, and select the current one:
//
//     GameStatics ada;
//     const GameStatics::Turn turn(ada); // selected until `turn` is destroyed
class GameStatics {
public:
    class Turn {
    public:
        explicit Turn(GameStatics& game);
        Turn(const Turn&) = delete;
        Turn& operator=(const Turn&) = delete;
        ~Turn();

    private:
        GameStatics* _before;
    };

    // Deletes all values of the current game, as if the program had just started.
    static void Reset();

private:
    template<class T> friend class PerGame;

    static size_t NextPlace();
    static std::shared_ptr<void>& At(size_t place);

    std::vector<std::shared_ptr<void>> _values;
};

// A global variable with one value per game, such as the user who is logged in. For the main thread only.
//
//     User& User::Current() {
//         static PerGame<User> current;
//         return *current;
//     }
template<class T> class PerGame {
public:
    T& operator*() const {
        std::shared_ptr<void>& value = GameStatics::At(_place);
        if (!value)
            value = std::make_shared<T>();
        return *static_cast<T*>(value.get());
    }
    T* operator->() const { return &**this; }

private:
    size_t _place = GameStatics::NextPlace();
};

} // namespace warren
