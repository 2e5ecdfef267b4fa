/*
 * Swaps a level's long texts for their hashes and back. A text is stored under the level's id and
 * its own hash, so a draft and a published version with equal texts share one row. `Store` must
 * run before the level's record is saved and `DropUnused` after it, because the cleanup searches
 * the saved records for hashes.
 */
#include "server/LevelTexts.h"

#include "server/Secrets.h"
#include "server/StoredRecord.h"

#include <array>
#include <nlohmann/json.hpp>
#include <utility>
#include <vector>

namespace warren::LevelTexts {

namespace {

// Storing, fetching and converting all go through here, so that they treat the same fields.
template<class Use> void ForEachText(Level& level, const Use& use) {
    use(level.jsonDefinition);
    if (level.validation && level.validation->replay)
        use(level.validation->replay->jsonReplay);
}

} // namespace

std::string Store(Database& data, Level level) {
    ForEachText(level, [&](std::string& text) {
        if (text.empty())
            return;
        std::string name = Secrets::Hash(text);
        // An equal text of this level is already stored under the same hash, so the conflict can
        // be ignored.
        data.Run("INSERT INTO levelTexts (level, name, json) VALUES (?, ?, ?) ON CONFLICT DO NOTHING", level.id, name,
                 text);
        text = std::move(name);
    });
    return ToJson(level);
}

// A text without a matching row, such as an empty one, stays as it is.
void Fetch(Database& data, Level& level) {
    ForEachText(level, [&](std::string& text) {
        Rows rows = data.Select("SELECT json FROM levelTexts WHERE level = ? AND name = ?", level.id, text);
        if (rows.Next())
            text = rows.Text(0);
    });
}

// Keeps a text while its hash occurs anywhere in the draft, published or shipped record. If the
// level is gone, all its texts are deleted.
void DropUnused(Database& data, const std::string& levelId) {
    data.Run("DELETE FROM levelTexts WHERE level = ?1 AND NOT EXISTS (SELECT 1 FROM levels WHERE id = ?1 AND "
             "(instr(json, name) OR ifnull(instr(published, name), 0) OR ifnull(instr(shipped, name), 0)))",
             levelId);
}

void StoreAll(Database& data) {
    std::vector<std::array<std::string, 4>> levels;
    {
        // Finds levels without stored texts whose content still starts with a brace, so converted
        // levels aren't converted again. Collects them first, so that the query has ended before
        // the rows change.
        Rows rows =
            data.Select("SELECT id, json, published, shipped FROM levels "
                        "WHERE id IN (SELECT id FROM levels EXCEPT SELECT level FROM levelTexts) "
                        "AND (json ->> 'jsonDefinition' LIKE '{%' OR published ->> 'jsonDefinition' LIKE '{%')");
        while (rows.Next())
            levels.push_back({rows.Text(0), rows.Text(1), rows.Text(2), rows.Text(3)});
    }
    const auto store = [&data](const std::string& json) {
        if (json.empty())
            return json;
        auto level = FromStored<Level>(json);
        ForEachText(level, [](std::string& text) {
            if (!nlohmann::json::accept(text)) // removes invalid JSON, which older versions could store
                text.clear();
        });
        return Store(data, std::move(level));
    };
    for (const auto& [id, json, published, shipped] : levels)
        data.Run("UPDATE levels SET json = ?2, published = ?3, shipped = ?4 WHERE id = ?1", id, store(json),
                 store(published), store(shipped));
}

} // namespace warren::LevelTexts
