#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>

namespace warren {

class Database;

// Recovers the data of a database file that is damaged, empty or gone. Beside the file lie
//
//     .link     a second name of it, in case somebody removes the file
//     .copy     its last copy
//     .rescued  the recovered file, until it is in its place
//     .damaged  the old file, kept after a recovery
//
// Only one program may use the file meanwhile.
namespace Recovery {

// Whether the file is empty or gone, although there is data of it.
bool IsLost(const std::filesystem::path& file);

void Link(const std::filesystem::path& file);

struct Outcome {
    std::filesystem::path damagedFile; // empty if the old file was lost
    int64_t records = 0;
    int64_t recordsFromCopy = 0; // of these
};

// Puts a new file in its place, with everything that can be read in the old one, in its log and in its last copy.
// `refill` adds what ships with the program. If this fails or the program is killed, the old file is still there, or
// the recovery is unfinished.
Outcome Run(const std::filesystem::path& file, const std::function<void(Database& data)>& refill);

bool IsUnfinished(const std::filesystem::path& file);
void Finish(const std::filesystem::path& file);

} // namespace Recovery

} // namespace warren
