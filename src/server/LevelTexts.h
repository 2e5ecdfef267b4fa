#pragma once

#include "level/Level.h"
#include "server/Database.h"

#include <string>

// The long texts of a level: its content, and the round that won it. They lie apart, and its record only names them, so
// whoever looks for a level, or passes by a hundred, needn't read them.
namespace warren::LevelTexts {

// The record as it is stored. Its texts are kept under the level's id, whose row may come later in the transaction.
std::string Store(Database& data, Level level);

// Puts the texts into a record that was read.
void Fetch(Database& data, Level& level);

// Once a record has taken the place of another.
void DropUnused(Database& data, const std::string& levelId);

// For levels that were stored before there was this.
void StoreAll(Database& data);

} // namespace warren::LevelTexts
