#pragma once

#include "server/Patience.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <condition_variable>
#include <cstddef>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

namespace warren {

struct IncomingRequest;

// Everybody needs the same few things, the data above all, and only so many can have them at a time. Whoever has had
// much of them lately waits behind those who haven't:
//
//     Turns::Asker asker(turns, request, token);
//     const Turns::Turn turn(asker, Turns::Of::Data); // waits for it, and has it as long as it lives
//     const Turns::Turn turn(asker, Turns::Of::Texts, text.size());
//     const Turns::Turn turn(asker, Turns::Of::Answers, answer.size());
//
// The line goes by arrival, but whoever has had turns counts as coming only after a hundred times as long as they took,
// and others of his network after a fifth of that, a few seconds at most: nobody gets ahead by being many, nor by
// asking for little again and again. Who takes less than a hundredth of the time is served as he comes, and nobody is
// overtaken for long.
class Turns {
public:
    enum class Of { Data, Texts, Passwords, Answers };
    static constexpr size_t Kinds = 4;

    // Bytes that are read at a time. Each takes half a dozen on its way into the data, and a short text can describe
    // very many records.
    static constexpr size_t MostOfTexts = 10 << 20;
    static constexpr size_t LeastOfText = MostOfTexts / 4;

    class Asker;
    class Turn;

    // Others need a thread or the memory that this network holds. Of those who wait to begin one is refused: who has
    // left, or else the last who has sent or had so much that others go long before him. What is short is done in a
    // moment, for a whole school that saves at once, too.
    void SendAway(const std::string& network);

private:
    using Clock = std::chrono::steady_clock;
    // From when on somebody counts as coming. A password takes long, and holds up nobody but others who give theirs:
    // for all else he is served as he comes.
    struct Places {
        Clock::time_point forPasswords;
        Clock::time_point forOthers;

        Clock::time_point& For(Of what) { return what == Of::Passwords ? forPasswords : forOthers; }
        bool HavePassed(Clock::time_point now) const { return std::max(forPasswords, forOthers) <= now; }
    };
    using Settled = std::shared_ptr<Places>;
    using Known = std::unordered_map<std::string, Settled>;

    static void Settle(Clock::time_point& place, Clock::duration length, Clock::duration most);
    static Settled& Find(Known& known, const std::string& who);
    size_t& FreeOf(Of what) { return _free[static_cast<size_t>(what)]; }
    Clock::time_point PlaceOf(const Turn& turn) const;
    Turn* FirstInLine(Of what) const;
    Turn* FirstOfNeighbours(Turn& next) const;
    template<class Filter> Turn* LastInLine(Filter isAmong) const;
    void CallNext(Of what);
    Turn* FindTooMuch(Of texts) const;
    Turn* FindTooManyPasswords() const;
    Turn* FindTooMany(Of what) const; // who makes way, if it is so

    // Passwords that were right: on a few devices, and to change it there; and those of a class.
    Patience _proofs{3, std::chrono::seconds(20)};
    Patience _proofsOfNetwork{40, std::chrono::seconds(5)};

    std::mutex _muchInMemory;
    std::mutex _workWithMuch;
    std::mutex _mutex; // of all below, for a moment each
    std::array<size_t, Kinds> _free = {1, MostOfTexts, 1, 1};
    std::vector<Turn*> _line; // for all of them
    Known _networks;
    Known _players; // strangers of a network are one: they can call themselves what they like
    Known _playersByToken;
};

// Whoever has sent a request, which outlives him.
class Turns::Asker {
public:
    // Before he has had a turn he is known by the token that he has proved himself by the last time.
    Asker(Turns& turns, const IncomingRequest& request, std::string token);
    Asker(const Asker&) = delete;
    ~Asker();

    // That is who he has turned out to be.
    void Is(const std::string& player);

    // He has logged in, and is known by this token from now on.
    void Becomes(const std::string& player, const std::string& token);

    // He is about to give this player's password where it was given before. Whoever guesses beside him doesn't hold him
    // up.
    void ReturnsTo(const std::string& player);

    // His password was this player's. Others of his network aren't held up for that: a whole class may log in at once.
    // They are when he does so again and again.
    void HasProved(const std::string& player);

private:
    friend Turns;
    bool IsReturning() const;
    bool HasNothing() const { return _has == std::array<int, Kinds>(); }
    bool Has(Of what) const { return _has[static_cast<size_t>(what)] > 0; }
    Clock::time_point SettledFor(Of what) const;
    void Pay(Of what, Clock::duration work);

    Turns& _turns;
    const IncomingRequest& _request;
    std::string _token;
    Settled _network;
    Settled _player;
    Clock::duration _work{};      // for this request
    Clock::duration _passwords{}; // that were nobody's yet
    size_t _textSize = 0;         // of what he has sent
    bool _isKnown = false;
    bool _isReturning = false;
    Clock::time_point _placeForPasswords = Clock::time_point::max(); // once he has had one
    std::array<int, Kinds> _has{};                                   // turns that are his now
};

class Turns::Turn {
public:
    // For a text or an answer of so many bytes. Throws a refusal when he is sent away, or has left.
    Turn(Asker& asker, Of what, size_t size = 0);
    Turn(const Turn&) = delete;
    ~Turn();

    // Others have it meanwhile. Then he waits again, but isn't refused: he has begun something. When the work throws,
    // it is over.
    void Pause(const std::function<void()>& work);

    // Owned by the only one who keeps much in memory while he pauses; by nobody else, whoever comes.
    std::unique_lock<std::mutex> TryAlone() const { return {_asker._turns._muchInMemory, std::try_to_lock}; }

    // What takes far more memory than is kept then: for one at a time, whether he pauses or not.
    void WorkAlone(const std::function<void()>& work) const;

    Asker& GetAsker() const { return _asker; }

private:
    friend Turns;
    void Begin();
    void End();
    Clock::time_point OwnPlace() const;
    void Refuse();

    Asker& _asker;
    const Of _what;
    const size_t _size;
    const size_t _count;           // of what is free
    Clock::time_point _since;      // he counts as waiting
    Clock::duration _workBefore{}; // of his thread
    bool _isHis = false;
    bool _hasBegun = false;
    bool _isCalled = false;
    bool _isRefused = false;
    std::condition_variable _wakes;
};

} // namespace warren
