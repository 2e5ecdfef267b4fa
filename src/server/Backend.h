#pragma once

#include "engine/text/Terms.h"
#include "server/BundleFolder.h"
#include "server/Caretaker.h"
#include "server/Database.h"
#include "server/Exchange.h"
#include "server/HostNames.h"
#include "server/Mailbox.h"
#include "server/Places.h"
#include "server/Published.h"
#include "server/Router.h"
#include "server/ShownPages.h"
#include "server/TryLimits.h"

#include <atomic>
#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Answers requests, from as many threads as there are clients, and knows nothing of how they arrive.
class Backend {
public:
    // Told of faults, on the thread that met them.
    using Reporter = std::function<void(std::string_view line)>;

    struct Settings {
        std::filesystem::path folder;        // where the data lies
        std::vector<std::string> admins;     // e-mail addresses of accounts
        std::vector<std::string> names = {}; // by which others reach this machine, beside its own
        std::string host = "127.0.0.1";      // at which it is served
        int maintenanceMinutes = 0;          // for so long it only says that it will be back
        std::string oldestGame = "1.0.0";    // older ones are told to update
        int64_t room = int64_t{12} << 30;    // bytes for all that players leave, with its copies
        Reporter report = WriteToStandardError;
    };

    // Throws a std::exception when the data can't be used.
    explicit Backend(Settings settings);

    OutgoingAnswer Answer(const IncomingRequest& request);

    // That data could be rescued from while it served, if any.
    std::filesystem::path DamagedFile() const { return _data->DamagedFile(); }

    // For one player to redeem. Throws a std::runtime_error when there is no such product.
    std::string CreateGiftCode(const std::string& productId);

    const HostNames& Names() const { return _names; }

private:
    using Clock = std::chrono::steady_clock;

    static void WriteToStandardError(std::string_view line);

    void CheckName(const IncomingRequest& request);
    OutgoingAnswer TellStatus() const;
    OutgoingAnswer Serve(const IncomingRequest& request);
    int MinutesUntilItIsBack() const;
    void Tidy(const Caretaker::IsWanted& isWanted);
    void KeepCopy(const Caretaker::IsWanted& isWanted);
    std::string Run(const Router::Match& match, const IncomingRequest& request, std::string& newCookie);
    std::string ReadBody(const IncomingRequest& request, const Router::Route& route,
                         const std::function<std::string()>& findPlayer, std::unique_lock<Places>& place);
    OutgoingAnswer Refuse(const Refusal& refusal, const IncomingRequest& request) const;

    Settings _settings;
    HostNames _names;
    std::atomic<bool> _isNameReported = false;
    Clock::time_point _isBackAt;
    BundleFolder _bundles;
    Terms _texts;
    Terms _gamesTexts; // that name what players get
    Mailbox _mailbox;
    TryLimits _limits;
    ShownPages _shownPages;
    Router _router;
    // So many at a time. Each text takes half a dozen times its size on its way into the data.
    Places _longBodies{4};
    Places _longTexts{16};
    Places _longestTexts{1};
    std::unique_ptr<Database> _data;
    Published _published{*_data};
    Caretaker _caretaker{[this](const Caretaker::IsWanted& isWanted) { Tidy(isWanted); },
                         [this](const Caretaker::IsWanted& isWanted) { KeepCopy(isWanted); }};
};

} // namespace warren
