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

// A part of a player's activity in a level: either changes to the player's record of the level, or the rounds of one
// visit.
struct UnsentPlay {
    std::string userId; // the player, in whose folder the file is
    std::string levelId;
    std::optional<UserLevelData> data;
    std::vector<std::string> changes; // names of the members that have changed
    std::optional<UserLevelSession> session;
};

template<> Record<UnsentPlay> Describe();

// Stores what players did in levels until the backend has confirmed it, so that nothing is lost if the program crashes
// or is offline. Sending the same play twice has no effect.
class UnsentPlays final : public Component {
public:
    // Raised if the backend doesn't have the level any more. The play, and what the player found in it, is then lost.
    Event<const UnsentPlay&> onLevelGone;

    // Raised with the amount of found gold that exceeds today's limit. The player gets it from tomorrow on.
    Event<int32_t> onGoldLater;

    // Saves the play on disk. `id` is that of the player's level record or of the visit, whichever the play holds.
    // Changes to the same level record are merged until they are sent.
    void Keep(const std::string& id, UnsentPlay play);

    // Returns the backend's record of a level, with the unsent changes applied.
    UserLevelData ApplyTo(const UserLevelData& answered) const;

    // Sends the play, and retries until the backend has it. Returns the failure of the first try, or nothing if it
    // succeeded.
    Task<std::optional<RequestFailureInfo>> Send(std::string id);

    // Sends all changed records. Call it before fetching a player's record of a level, because the backend's record may
    // be outdated. Returns false if the program ends in the meantime.
    Task<bool> SendRecords();

    void OnCreate() override;
    void Update() override;

private:
    struct Entry {
        UnsentPlay play;
        int version = 0;
        bool isDue = false;                       // whether to send the play; false for a session that is still running
        bool isKept = true;                       // false if saving failed, because the disk was full
        std::vector<std::filesystem::path> notes; // files with changes that the play's own file may not contain yet
    };

    void LoadPlaysOf(const std::string& userId);
    void Load(const std::string& id, const std::string& userId, const std::filesystem::path& file);
    void LoadNotes(const std::string& userId, const std::filesystem::path& folder);
    Entry& EntryFor(const std::string& id, const UnsentPlay& play);
    Task<bool> Store(std::string id);
    void Forget(const std::string& id);
    std::vector<std::string> AllDue() const;
    void SendAllDue();

    OrderedMap<Entry> _entries;
    std::set<std::string> _players; // players who have logged in during this run, and whose files are loaded
    Subscription _loggedIn;
    float _secondsToNextAttempt = 0;
    int _noteCount = 0;
};

} // namespace warren
