#pragma once

#include <optional>
#include <string>
#include <utility>

namespace warren {

// An error message of one line that tells the user what to do about it.
struct [[nodiscard]] Failure {
    std::string message;
};

// Either a value or an error message.
template<class T> class [[nodiscard]] Result {
public:
    Result(T value) : _value(std::move(value)) {}
    Result(Failure failure) : _error(std::move(failure.message)) {}

    explicit operator bool() const { return _value.has_value(); }

    T& operator*() { return *_value; }
    const T& operator*() const { return *_value; }
    T* operator->() { return &*_value; }
    const T* operator->() const { return &*_value; }

    // Empty if there is a value.
    const std::string& Error() const { return _error; }

private:
    std::optional<T> _value;
    std::string _error;
};

} // namespace warren
