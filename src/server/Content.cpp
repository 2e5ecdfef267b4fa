#include "server/Content.h"

#include "core/DateTimeExtensions.h"
#include "server/Refusal.h"

namespace warren::Content {

std::vector<Draft> Drafts(Database& data, std::string_view kind) {
    std::vector<Draft> drafts;
    Rows rows = data.Select(
        "SELECT id, json, publishedAt FROM content WHERE kind = ? AND json IS NOT NULL ORDER BY position", kind);
    while (rows.Next())
        drafts.push_back({rows.Text(0), rows.Text(1), rows.Text(2)});
    return drafts;
}

Draft FindDraft(Database& data, std::string_view kind, std::string_view id) {
    Rows rows = data.Select("SELECT id, json, publishedAt FROM content WHERE kind = ? AND id = ? AND json IS NOT NULL",
                            kind, id);
    if (!rows.Next())
        throw Refusal{404, "Errors/CONTENT_REMOVED"};
    return {rows.Text(0), rows.Text(1), rows.Text(2)};
}

std::string FreeName(Database& data, std::string_view kind, const std::string& wish) {
    std::string name = wish;
    for (int number = 2; data.Select("SELECT 1 FROM content WHERE kind = ? AND json ->> 'name' = ?", kind, name).Next();
         ++number)
        name = wish + " " + std::to_string(number);
    return name;
}

void Save(Database& data, std::string_view kind, std::string_view id, const std::string& json) {
    data.Run("INSERT INTO content (kind, id, position, json) "
             "VALUES (?1, ?2, (SELECT ifnull(max(position), 0) + 1 FROM content WHERE kind = ?1), ?3) "
             "ON CONFLICT DO UPDATE SET json = ?3",
             kind, id, json);
}

bool IsShipped(Database& data, std::string_view kind, std::string_view id) {
    return data.Select("SELECT 1 FROM content WHERE kind = ? AND id = ? AND shipped IS NOT NULL", kind, id).Next();
}

void CheckAmount(int64_t amount, int64_t least) {
    constexpr int64_t MaxAmount = 1'000'000;
    if (amount < least || amount > MaxAmount)
        throw Refusal{400, "Errors/NUMBER_RANGE"};
}

void Publish(Database& data, std::string_view kind, std::string_view id) {
    data.Run("UPDATE content SET published = json, publishedAt = ? WHERE kind = ? AND id = ?",
             DateTimeHelper::NowISO8601String(), kind, id);
}

void Unpublish(Database& data, std::string_view kind, std::string_view id) {
    data.Run("UPDATE content SET published = NULL, publishedAt = NULL WHERE kind = ? AND id = ?", kind, id);
}

void Remove(Database& data, std::string_view kind, std::string_view id) {
    data.Run("UPDATE content SET json = NULL, published = NULL, publishedAt = NULL WHERE kind = ? AND id = ?", kind,
             id);
}

void RemoveDraft(Database& data, std::string_view kind, std::string_view id) {
    data.Run("UPDATE content SET json = NULL WHERE kind = ? AND id = ?", kind, id);
}

void PublishAll(Database& data, std::string_view kind) {
    data.Run("UPDATE content SET published = json, publishedAt = iif(json IS NULL, NULL, ?) WHERE kind = ?",
             DateTimeHelper::NowISO8601String(), kind);
}

} // namespace warren::Content
