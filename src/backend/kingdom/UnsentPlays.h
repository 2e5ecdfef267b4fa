#pragma once

#include "backend/records/UserLevelData.h"
#include "backend/records/UserLevelSession.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"
#include "engine/Task.h"

#include <filesystem>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

struct RequestFailureInfo;

// Something that a player did in a level: either what has changed in his record of it, or the rounds of one visit.
struct UnsentPlay {
    std::string userId; // in whose folder it lies
    std::string levelId;
    std::optional<UserLevelData> data;
    std::vector<std::string> changes; // names of members
    std::optional<UserLevelSession> session;
};

template<> Record<UnsentPlay> Describe();

// What was played and the backend doesn't know yet. It lies on the disk until the backend has it, so neither a crash
// nor a day without a network costs anything. The backend takes the same twice as once.
class UnsentPlays final : public Component {
public:
    // Whose level is gone, and what was found there with it.
    Event<const UnsentPlay&> onLevelGone;

    // How much of the gold that was found the player only gets from tomorrow on.
    Event<int32_t> onGoldLater;

    // Under the id of the record or the session. The changes add up until they are sent.
    void Keep(const std::string& id, UnsentPlay play);

    // The player's record of a level as the backend will have it.
    UserLevelData ApplyTo(const UserLevelData& answered) const;

    // From now on it is tried again and again. Nothing, when the backend has it.
    Task<std::optional<RequestFailureInfo>> Send(std::string id);

    // Before the player's record of a level is asked for, which could otherwise be older than what he has done. False
    // when the program ends meanwhile.
    Task<bool> SendRecords();

    void OnCreate() override;
    void Update() override;

private:
    struct Entry {
        UnsentPlay play;
        int version = 0;
        bool isDue = false;                       // a session that goes on isn't
        bool isKept = true;                       // false once the disk had no room for it
        std::vector<std::filesystem::path> notes; // of what its file may not say yet
    };

    void LoadThoseOf(const std::string& userId);
    void Load(const std::string& id, const std::string& userId, const std::filesystem::path& file);
    void LoadNotes(const std::string& userId, const std::filesystem::path& folder);
    Entry& EntryFor(const std::string& id, const UnsentPlay& play);
    Task<bool> Store(std::string id);
    void Forget(const std::string& id);
    std::vector<std::string> AllDue() const;
    void SendAllDue();

    OrderedMap<Entry> _entries;
    std::set<std::string> _players; // who have been here in this run: what they left before is among the entries
    Subscription _loggedIn;
    float _secondsToNextAttempt = 0;
    int _noteCount = 0;
};

} // namespace warren
