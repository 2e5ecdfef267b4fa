#pragma once

namespace warren {

template<class T> class Record;

// The description of the records of type T. Declared beside the type, defined in its .cpp file (see Record.h).
template<class T> Record<T> Describe();

} // namespace warren
