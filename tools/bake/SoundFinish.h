#pragma once

#include <cstddef>
#include <vector>

// What is done to a sound once all of it is there.
namespace warren {

using Channel = std::vector<double>;

// What near walls throw back. Channels with another spread sound apart.
void AddRoom(Channel& channel, double share, bool isLoop, size_t spread);

// Makes all sounds equally loud at their loudest moment, and all music as a whole, but for so many decibels.
void MatchLoudness(std::vector<Channel>& channels, double difference, bool isMusic);

// Drops the end that nobody hears, and lets what is left end in silence.
void TrimEnd(std::vector<Channel>& channels);

} // namespace warren
