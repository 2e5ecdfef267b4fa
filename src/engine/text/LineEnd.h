/*
 * Treats both characters of "\r\n" as line ends, one by one.
 */
#pragma once

namespace warren {

inline bool IsLineEnd(char character) {
    return character == '\n' || character == '\r';
}

} // namespace warren
