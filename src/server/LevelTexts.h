#pragma once

#include "level/Level.h"
#include "server/Database.h"

#include <string>

// Stores a level's two long texts in a table of their own: its content, and the round that won it. The level's record
// only has the hashes of these texts, so lists of levels don't load them.
namespace warren::LevelTexts {

// Stores the texts. Returns the level's record as JSON, with a hash in place of each text. The caller must store this
// record in the same transaction.
std::string Store(Database& data, Level level);

// Replaces the hashes in a stored record by the texts.
void Fetch(Database& data, Level& level);

// Deletes texts that aren't used any more. Call this after replacing a level's record.
void DropUnused(Database& data, const std::string& levelId);

// Converts levels that older versions have stored together with their texts.
void StoreAll(Database& data);

} // namespace warren::LevelTexts
