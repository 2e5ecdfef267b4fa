#include "server/LevelRecords.h"

#include "server/Secrets.h"
#include "server/StoredRecord.h"

namespace warren::LevelRecords {

Level Published(Database& data, const std::string& levelId) {
    Rows rows = data.Select("SELECT published FROM levels WHERE id = ? AND published IS NOT NULL", levelId);
    if (!rows.Next())
        throw Refusal{404, "Errors/LEVEL_REMOVED"};
    auto level = FromStored<Level>(rows.Text(0));
    level.validation.reset();
    return level;
}

std::optional<UserLevelReplay> Hint(const Call& call, const std::string& levelId) {
    Rows rows = call.data.Select("SELECT published FROM levels WHERE id = ? AND published ->> 'hasHint'", levelId);
    if (!rows.Next())
        return {};
    const auto level = FromStored<Level>(rows.Text(0));
    return level.validation ? level.validation->replay : std::nullopt;
}

UserLevelData OfPlayer(Database& data, const std::string& userId, const std::string& levelId) {
    Rows rows = data.Select("SELECT json FROM userLevelData WHERE user = ? AND level = ?", userId, levelId);
    if (rows.Next())
        return FromStored<UserLevelData>(rows.Text(0));

    UserLevelData first;
    first.id = Secrets::NewId();
    data.Run("INSERT INTO userLevelData (id, user, level, json) VALUES (?, ?, ?, ?)", first.id, userId, levelId,
             ToJson(first));
    return first;
}

OrderedMap<UserLevelData> AllOfPlayer(Database& data, const std::string& userId) {
    OrderedMap<UserLevelData> all;
    Rows rows = data.Select("SELECT level, json FROM userLevelData WHERE user = ?", userId);
    while (rows.Next())
        all.Append(rows.Text(0)) = FromStored<UserLevelData>(rows.Text(1));
    return all;
}

PlayLevelResponse Play(const Call& call, const std::string& levelId) {
    PlayLevelResponse response;
    response.level = Published(call.data, levelId);
    if (!call.userId.empty())
        response.userLevelData = OfPlayer(call.data, call.userId, levelId);
    return response;
}

} // namespace warren::LevelRecords
