#pragma once

namespace warren {

// Keeps responses of the backend from one start of the program to the next.
namespace StoredAnswers {

// Loads the responses that ship with the game, and then the saved ones over them. Ignores responses that another
// version of the game has saved, because they may lack data that this version needs.
void Load();

void Save();

} // namespace StoredAnswers

} // namespace warren
