#pragma once

#include "server/BundleFolder.h"
#include "server/Database.h"
#include "server/DiskQuota.h"
#include "server/FormResultCache.h"
#include "server/HostNames.h"
#include "server/HttpMessages.h"
#include "server/MaintenanceThread.h"
#include "server/Outbox.h"
#include "server/Published.h"
#include "server/RateLimits.h"
#include "server/Router.h"
#include "server/Translations.h"
#include "server/WorkLimits.h"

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

// Handles the requests that HttpServer receives. Answer() can be called on many threads at once.
class Backend {
public:
    // Receives a line for the log when something fails, on the thread where it failed.
    using Reporter = std::function<void(std::string_view line)>;

    struct Settings {
        std::filesystem::path folder;        // where the database, e-mails and bundles are
        std::vector<std::string> admins;     // e-mail addresses of the administrators' accounts
        std::vector<std::string> names = {}; // further host names by which clients reach this machine
        std::string host = "127.0.0.1";      // the address on which HttpServer listens
        int maintenanceMinutes = 0;          // minutes after the start in which all requests are refused
        std::string oldestGame = "1.0.0";    // players with an older game are told to update
        int64_t room = int64_t{12} << 30;    // disk space for the players' data and its backups, in bytes
        Reporter report = WriteToStandardError;
    };

    // Throws a std::exception if the data can't be used.
    explicit Backend(Settings settings);

    OutgoingResponse Answer(const IncomingRequest& request);

    // Refuses all requests that wait for one of the WorkLimits, so that the server can stop.
    void Stop() { _workLimits.Stop(); }

    // The damaged file that was kept when its data was recovered. Empty if there was no recovery.
    std::filesystem::path DamagedFile() const { return _data->DamagedFile(); }

    // Returns a code that one player can redeem for the product. Throws a std::runtime_error if there is no such
    // product.
    std::string CreateGiftCode(const std::string& productId);

    const HostNames& Names() const { return _names; }

private:
    using Clock = std::chrono::steady_clock;

    static void WriteToStandardError(std::string_view line);

    void CheckHost(const IncomingRequest& request);
    OutgoingResponse TellStatus() const;
    OutgoingResponse Serve(const IncomingRequest& request);
    int MinutesUntilItIsBack() const;
    void Tidy();
    void BackUp(const MaintenanceThread::IsWanted& isWanted);
    std::string Run(const Router::Match& match, const IncomingRequest& request, std::string& newCookie);
    std::string ReadBody(const IncomingRequest& request, const Router::Route& route, bool isPlayer,
                         std::unique_lock<FairSemaphore>& turn);
    OutgoingResponse Refuse(const Refusal& refusal, const IncomingRequest& request) const;

    Settings _settings;
    HostNames _names;
    std::atomic<bool> _isHostReported = false;
    Clock::time_point _isBackAt;
    BundleFolder _bundles;
    Translations _translations;
    Outbox _outbox;
    RateLimits _limits;
    DiskQuota _quota;
    WorkLimits _workLimits;
    FormResultCache _formResults;
    Router _router;
    std::unique_ptr<Database> _data;
    Published _published{*_data};
    MaintenanceThread _maintenance{[this](const MaintenanceThread::IsWanted&) { Tidy(); },
                                   [this](const MaintenanceThread::IsWanted& isWanted) { BackUp(isWanted); }};
};

} // namespace warren
