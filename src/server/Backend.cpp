#include "server/Backend.h"

#include "backend/AppVersion.h"
#include "backend/Gzip.h"
#include "backend/Signature.h"
#include "backend/records/ServerStatus.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "server/EmailLinks.h"
#include "server/GiftCodes.h"
#include "server/LevelRecords.h"
#include "server/Players.h"
#include "server/Secrets.h"
#include "server/Sessions.h"
#include "server/ShippedContent.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <cstdio>
#include <exception>
#include <memory>
#include <stdexcept>
#include <system_error>
#include <utility>

namespace warren {

namespace {

// Limits for the bodies of requests, in bytes after decompression.
constexpr size_t MaxAnonymousBody = 4 << 10;
constexpr size_t MaxPlayerBody = 8 << 20;
constexpr size_t LongText = 128 << 10; // only a few requests at a time may parse larger bodies

// The database may use three tenths of the players' disk space. Its last backup and a new one need as much each, and
// the write-ahead log gets a tenth.
constexpr int64_t ShareOfData(int64_t room) {
    return room / 10 * 3;
}

Terms Checked(Result<Terms> texts) {
    if (!texts)
        throw std::runtime_error(texts.Error());
    return std::move(*texts);
}

std::unique_ptr<Database> OpenData(const Backend::Settings& settings) {
    // Gives only the owner access, because the data has the players' e-mail addresses. An existing folder keeps its
    // permissions, since other users may need them.
    if (std::filesystem::create_directories(settings.folder))
        std::filesystem::permissions(settings.folder, std::filesystem::perms::owner_all);
    return std::make_unique<Database>(Database::FileIn(settings.folder),
                                      Database::RecoveryHooks{settings.report, ShippedContent::Update});
}

void CheckAccess(Access access, const Call& call) {
    // The retry of a request that has deleted the account is allowed, and gets the stored response.
    if (access != Access::Public && call.userId.empty() && !IdempotencyStore::IsRepeated(call))
        throw Refusal{401, "Errors/SESSION_ENDED"};
    if (access == Access::Admin && !Players::IsAdmin(call))
        throw Refusal{400, "Errors/NOT_ALLOWED"};
}

bool IsDiskFull(const std::exception& exception) {
    const auto* refused = dynamic_cast<const std::system_error*>(&exception);
    return refused ? Files::IsDiskFull(refused->code()) : dynamic_cast<const FullDiskError*>(&exception) != nullptr;
}

// Sets the status and the ETag. Removes the body if it is empty, or if the client already has it.
void SetStatus(OutgoingResponse& response, Keep keep, std::string_view knownETag) {
    if (response.json == "null")
        response.status = 204;
    if (keep == Keep::WhileUnchanged) {
        response.eTag = '"' + Secrets::Hash(response.json) + '"';
        if (response.eTag == knownETag)
            response.status = 304;
    }
    if (response.status != 200)
        response.json.clear();
}

} // namespace

Backend::Backend(Settings settings)
    : _settings(std::move(settings)), _names(_settings.names, _settings.host),
      _bundles(BundleFolder::In(_settings.folder), _settings.report),
      _translations(Checked(Terms::Load("backend/texts.json")), Checked(Terms::Load())),
      _outbox(Outbox::FolderIn(_settings.folder)), _quota(ShareOfData(_settings.room), _settings.report),
      _data(OpenData(_settings)) {
    _isBackAt = Clock::now() + std::chrono::minutes(_settings.maintenanceMinutes);
    for (std::string& address : _settings.admins)
        address = Players::StoredEmail(address);
    AddAllCalls(_router);
    const auto fill = [this] { ShippedContent::Update(*_data); };
    if (!_data->TransactionAlone(fill))
        _data->Transaction([&] {
            if (!_data->Select("SELECT 1 FROM content").Next()) // adds the content unless another program has done so
                fill();
        });
}

int Backend::MinutesUntilItIsBack() const {
    const auto left = std::chrono::ceil<std::chrono::minutes>(_isBackAt - Clock::now());
    return std::max(0, static_cast<int>(left.count()));
}

void Backend::Tidy() {
    try {
        _data->Transaction([this] {
            Sessions::EndOld(*_data);
            IdempotencyStore::ForgetOld(*_data);
            LevelRecords::ForgetGone(*_data);
            EmailLinks::RemoveOld(*_data, _outbox);
        });
    } catch (const std::exception& exception) {
        _settings.report("backend: the data can't be tidied: " + std::string(exception.what()));
    }
}

void Backend::BackUp(const MaintenanceThread::IsWanted& isWanted) {
    try {
        _data->BackUp(isWanted);
    } catch (const std::exception& exception) {
        _settings.report("backend: there is no new copy of the data: " + std::string(exception.what()));
    }
}

OutgoingResponse Backend::Answer(const IncomingRequest& request) {
    try {
        CheckHost(request);
        return request.path == "/status" ? TellStatus() : Serve(request);
    } catch (const Refusal& refusal) {
        return Refuse(refusal, request);
    } catch (const std::exception& exception) {
        _settings.report("backend: " + request.verb + " " + request.path + ": " + exception.what());
        return Refuse(IsDiskFull(exception) ? Refusal{ServerStatus::FullDisk, "Errors/FULL_DISK"}
                                            : Refusal{500, "Errors/SERVER_FAULT"},
                      request);
    }
}

void Backend::CheckHost(const IncomingRequest& request) {
    constexpr int MisdirectedRequest = 421;
    if (_names.Has(request.host))
        return;
    if (!_isHostReported.exchange(true))
        _settings.report("backend: a request for \"" + request.host +
                         "\" was refused. If that is this machine, start the server with --name.");
    throw Refusal{MisdirectedRequest, "Errors/BAD_REQUEST"};
}

OutgoingResponse Backend::TellStatus() const {
    const int minutes = MinutesUntilItIsBack();
    OutgoingResponse response;
    response.json = ToJson(ServerStatus{minutes > 0 ? ServerStatus::UnderMaintenance : ServerStatus::Well, minutes});
    return response;
}

OutgoingResponse Backend::Serve(const IncomingRequest& request) {
    if (MinutesUntilItIsBack() > 0)
        throw Refusal{ServerStatus::UnderMaintenance, "Errors/UNDER_MAINTENANCE"};
    if (!request.appVersion.empty() && IsOlderVersion(request.appVersion, _settings.oldestGame))
        throw Refusal{400, "Errors/GAME_TOO_OLD", RequestError::Code::ClientUnsupported};
    if (request.path.starts_with(BundleFolder::Path))
        return _bundles.Answer(request);
    _maintenance.Begin();
    const Router::Match match = _router.Find(request.verb, request.path);
    if (!match.route)
        throw Refusal{404, "Errors/BAD_REQUEST"};

    OutgoingResponse response;
    response.json = Run(match, request, response.cookie);
    if (match.route->isPage)
        response.type = Html;
    SetStatus(response, match.route->keep, request.knownETag);
    return response;
}

std::string Backend::CreateGiftCode(const std::string& productId) {
    std::string code;
    _data->Transaction([&] { code = GiftCodes::Create(*_data, productId); });
    return code;
}

// Calls with a body use two transactions. The first only checks the caller's access, so that clients without access
// can't send a body. The session may end in between, so the second transaction checks again.
std::string Backend::Run(const Router::Match& match, const IncomingRequest& request, std::string& newCookie) {
    const Router::Route& route = *match.route;
    const auto transaction = [&](const std::function<void(Call&)>& work) {
        bool hasLeft = false;
        std::function<void()> afterwards;
        const uint64_t written = _data->Write([&] {
            Call call{.data = *_data,
                      .published = _published,
                      .translations = _translations,
                      .outbox = _outbox,
                      .hostNames = _names,
                      .limits = _limits,
                      .workLimits = _workLimits,
                      .formResults = _formResults,
                      .request = request,
                      .admins = _settings.admins,
                      .arguments = match.arguments};
            call.userId = Sessions::FindUserId(*_data, request);
            CheckAccess(route.access, call);
            work(call);
            _quota.Enforce(call);
            newCookie = call.newCookie;
            hasLeft = call.hasLeft;
            afterwards = std::move(call.afterwards);
        });
        _data->WaitForDisk(written); // other transactions can run meanwhile
        afterwards();
        if (hasLeft)
            _maintenance.CopyAgain();
    };
    if (!route.takesBody)
        return route.run({}, transaction);
    bool isPlayer = false;
    transaction([&isPlayer](const Call& call) { isPlayer = !call.userId.empty(); });
    std::unique_lock<FairSemaphore> turn; // reservation for parsing a long text, held until the text is stored
    return route.run(ReadBody(request, route, isPlayer, turn), transaction);
}

// Receives the body, decompresses it and checks its signature. If the text is long, reserves its parsing in `turn`.
std::string Backend::ReadBody(const IncomingRequest& request, const Router::Route& route, bool isPlayer,
                              std::unique_lock<FairSemaphore>& turn) {
    if (request.bodySize == 0)
        return {};
    if (request.bodySize > (isPlayer ? route.mostBytes : MaxAnonymousBody))
        throw Refusal{400, "Errors/BAD_REQUEST"};
    std::unique_lock upload(_workLimits.uploads, std::defer_lock);
    if (request.bodySize > Router::UsualMostBytes && !upload.try_lock())
        throw Refusal{429, "Errors/SERVER_FAULT"};
    std::string body = request.readBody();
    if (body.size() != request.bodySize) // the connection was lost
        throw Refusal{429, "Errors/SERVER_FAULT"};
    if (route.isPage) // returns the body of a form unchanged, because browsers neither compress nor sign it
        return body;
    const size_t size = Gzip::ClaimedSize(body);
    if (size > (isPlayer ? std::max(MaxPlayerBody, route.mostBytes) : MaxAnonymousBody))
        throw Refusal{400, "Errors/BAD_REQUEST"};
    if (size > LongText)
        turn = std::unique_lock(_workLimits.longTexts);
    Result<std::string> text = Gzip::Decompress(body, size);
    if (!text || request.signature != CreateSignature(*text, request.deviceToken))
        throw Refusal{400, "Errors/BAD_REQUEST"};
    return std::move(*text);
}

OutgoingResponse Backend::Refuse(const Refusal& refusal, const IncomingRequest& request) const {
    OutgoingResponse response;
    response.status = refusal.status;
    if (const Router::Route* route = _router.Find(request.verb, request.path).route; route && route->isPage) {
        response.json = MakePage(_translations, {.term = refusal.term, .language = request.language}).html;
        response.type = Html;
        return response;
    }
    response.json = ToJson(ErrorResponse{
        .error = RequestError{_translations.Text(refusal.term, request.language), refusal.code}, .info = refusal.info});
    return response;
}

void Backend::WriteToStandardError(std::string_view line) {
    std::fprintf(stderr, "%s\n", Console::ReplaceControlCharacters(line).c_str());
}

} // namespace warren
