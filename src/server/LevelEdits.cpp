#include "server/LevelEdits.h"

#include "core/StringExtensions.h"
#include "engine/RecordJson.h"
#include "engine/TextMap.h"
#include "level/BuilderItem.h"
#include "level/LevelMending.h"
#include "server/Changes.h"
#include "server/Content.h"
#include "server/LevelRecords.h"
#include "server/Translations.h"
#include "server/VisibleText.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace warren::LevelEdits {

namespace {

// All kinds of objects, including drafts, which only administrators know. Reads them from the database, because only
// the game's thread may use the game's catalogue.
TextMap<TileObjectKind> KnownKinds(Database& data) {
    TextMap<TileObjectKind> kinds;
    for (const auto& [id, item] : Content::All<BuilderItem>(data, ContentKind::BuilderItem))
        kinds.try_emplace(item.name, item.Kind());
    for (const Content::Draft& draft : Content::Drafts(data, ContentKind::BuilderItem)) {
        const auto item = FromStored<BuilderItem>(draft.json);
        kinds.try_emplace(item.name, item.Kind());
    }
    return kinds;
}

// Maximum sizes in bytes, which are enough if each tile is full. Players build on 15 x 15 tiles, administrators on 30
// x 30.
constexpr size_t LongestContent = 256 << 10;
constexpr size_t LongestContentOfKingdom = 4 * LongestContent;
// Maximum size of a recorded round in bytes, enough for several hours.
constexpr size_t LongestRound = 512 << 10;
constexpr size_t LongestIds = 64 << 10;
// Maximum size of all changes together: twice the sum, because escaped quotes take two bytes.
constexpr size_t LongestChanges = 2 * (LongestContentOfKingdom + LongestRound + LongestIds);

// Size as JSON, so that empty ids count, too.
size_t LengthOf(const std::vector<std::string>& ids) {
    constexpr size_t QuotesAndComma = 3;
    return std::accumulate(ids.begin(), ids.end(), size_t(0),
                           [](size_t sum, const std::string& id) { return sum + id.size() + QuotesAndComma; });
}

// Replaces line breaks and other control characters, because a name with many lines could cover the level.
std::string OnOneLine(std::string name) {
    std::ranges::replace_if(name, [](unsigned char letter) { return letter < ' '; }, ' ');
    return name;
}

// Only checks what has changed, because stored levels may exceed today's limits.
void CheckLimits(const Level& sent, const Level& before) {
    constexpr size_t LongestName = 100;
    constexpr size_t MostTags = 20;
    constexpr size_t LongestTag = 50;
    const size_t longest = before.isKingdom ? LongestContentOfKingdom : LongestContent;
    if (sent.name != before.name && (StringExtensions::IsInvisible(sent.name) || sent.name.size() > LongestName))
        throw Refusal{400, "Errors/LENGTH_LEVEL_NAME", RequestError::Code::InvalidLength};
    const auto isLong = [](const std::string& tag) { return tag.size() > LongestTag; };
    if (CheckGridSize(sent.gridSize) || sent.tags.size() > MostTags || std::ranges::any_of(sent.tags, isLong) ||
        (sent.theme != before.theme && NameOf(sent.theme).empty()) ||
        (sent.jsonDefinition != before.jsonDefinition && sent.jsonDefinition.size() > longest))
        throw Refusal{400, "Errors/LEVEL_DAMAGED", RequestError::Code::InvalidLevelDefinition};
}

// Whether the recorded round has changed. Ignores the hash of the level's content, which can change without the round.
bool IsNewRound(const LevelValidation& sent, LevelValidation before) {
    before.definitionHash = sent.definitionHash;
    return !AreFieldsEqual(sent, before);
}

void CheckRound(const LevelValidation& validation) {
    const UserLevelReplay& round = validation.replay ? *validation.replay : UserLevelReplay();
    if (LengthOf(validation.groundIds) + LengthOf(round.groundIds) > LongestIds ||
        round.jsonReplay.size() > LongestRound || (!round.jsonReplay.empty() && round.Read()))
        throw Refusal{400, "Errors/LEVEL_DAMAGED", RequestError::Code::InvalidLevelDefinition};
}

} // namespace

std::string NameOfNew(const Call& call, const std::string& owner, int64_t number) {
    std::string name;
    do
        name = call.translations.Text("Levels/NEW", call.request.language, std::to_string(number++));
    while (call.data.Select("SELECT 1 FROM levels WHERE owner IS ? AND json ->> 'name' = ?", owner, name).Next());
    return name;
}

void CheckLength(const JsonText& changes) {
    if (changes.text.size() > LongestChanges)
        throw Refusal{400, "Errors/LEVEL_DAMAGED", RequestError::Code::InvalidLevelDefinition};
}

void Apply(Level& level, const JsonText& changes) {
    CheckLength(changes);
    Level sent = level;
    ReadChanges(changes, sent);
    sent.name = OnOneLine(VisibleText(sent.name));
    CheckLimits(sent, level);
    if (sent.validation && IsNewRound(*sent.validation, level.validation.value_or(LevelValidation())))
        CheckRound(*sent.validation);
    level.name = std::move(sent.name);
    level.jsonDefinition = std::move(sent.jsonDefinition);
    level.theme = sent.theme;
    level.gridSize = sent.gridSize;
    level.tags = std::move(sent.tags);
    level.definitionHash = sent.definitionHash;
    // If the client sends no win, keeps the stored one, which may come from another device.
    if (!level.IsValidated() || sent.IsValidated())
        level.validation = std::move(sent.validation);

    // The round with which the author has won is the hint.
    level.hasHint = level.IsValidated() && level.validation->replay;
    if (level.hasHint)
        level.validation->replay->id = level.id;
}

LevelReading Read(const Call& call, const Level& level) {
    const TextMap<TileObjectKind> kinds = KnownKinds(call.data);
    const auto findKind = [&kinds](std::string_view name) {
        const auto kind = kinds.find(name);
        return kind == kinds.end() ? std::nullopt : std::optional(kind->second);
    };
    Result<LevelReading> reading = Failure{};
    call.Pause(call.workLimits.levels,
               [&] { reading = LevelReading::Read(level.jsonDefinition, level.gridSize, findKind); });
    if (!reading)
        throw Refusal{400, "Errors/LEVEL_DAMAGED", RequestError::Code::InvalidLevelDefinition};
    return std::move(*reading);
}

std::optional<Refusal> WhyNotReady(const Level& level) {
    if (level.isLobby) {
        if (!level.objectCountByName.Find("rabbit"))
            return Refusal{400, "Errors/LOBBY_WITHOUT_RABBIT"};
        if (level.objectCountByName.Find("portal_ground")) // the exit of a level
            return Refusal{400, "Errors/LOBBY_WITH_EXIT"};
        return {};
    }
    if (!level.IsValidated())
        return Refusal{400, "Errors/NOT_VALIDATED", RequestError::Code::NotValidated};
    const int32_t* gold = level.objectCountByName.Find("gold");
    if (!gold || *gold != LevelRecords::GoldPieces)
        return Refusal{400, "Errors/GOLD_COUNT", RequestError::Code::InvalidGoldCount};
    return {};
}

std::optional<Refusal> WhyNotReady(const Level& level, const LevelReading& contents) {
    if (!level.hasHint || level.validation->replay->IsEmpty() || level.definitionHash != contents.definitionHash)
        return Refusal{400, "Errors/NOT_VALIDATED", RequestError::Code::NotValidated};
    for (const char* present : {"gem", "reward"}) {
        if (contents.objectCountByName.Find(present))
            return Refusal{400, "Errors/LEVEL_DAMAGED", RequestError::Code::InvalidLevelDefinition};
    }
    return WhyNotReady(level);
}

} // namespace warren::LevelEdits
