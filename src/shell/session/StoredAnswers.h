#pragma once

namespace warren {

// The answers of the backend that are kept from one start of the program to the next.
namespace StoredAnswers {

// Those that ship, and over them those that were saved. What another version saved may say less than this one needs: it
// is left out.
void Load();

void Save();

} // namespace StoredAnswers

} // namespace warren
