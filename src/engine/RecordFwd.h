#pragma once

namespace warren {

template<class T> class Record;

// Describes the fields of T. Declare the specialisation next to the type, and define it in its .cpp file (see
// Record.h).
template<class T> Record<T> Describe();

} // namespace warren
