#pragma once

#include <cstddef>
#include <vector>

// The last steps of rendering, for a complete sound.
namespace warren {

using Channel = std::vector<double>;

// Adds the echo of a small room. Give each channel another `spread`, so that they sound different.
void AddRoom(Channel& channel, double share, bool isLoop, size_t spread);

// Makes all sounds equally loud at their loudest moment, and all music equally loud on average. `difference` is
// added to that, in decibels.
void MatchLoudness(std::vector<Channel>& channels, double difference, bool isMusic);

// Cuts off the end where nothing can be heard any more, and fades out the last moment before it.
void TrimEnd(std::vector<Channel>& channels);

} // namespace warren
