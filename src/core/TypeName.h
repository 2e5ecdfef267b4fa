#pragma once

#include <string>
#include <typeinfo>

namespace warren {

// The name of a class without namespaces, enclosing classes and template arguments.
std::string TypeName(const std::type_info& type);

// The name of the object's actual class, even if it is a subclass of T.
template<class T> std::string TypeName(const T& object) {
    return TypeName(typeid(object));
}

} // namespace warren
