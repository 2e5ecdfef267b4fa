#pragma once

#include <cstdint>
#include <vector>

namespace warren {

// Base class of scene objects and components. A Ref becomes null as soon as its object is destroyed, although the
// memory is freed only at the end of the frame: the Ref stores a slot and the slot's generation, which changes.
class Object {
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    bool IsDestroyed() const { return _isDestroyed; }

protected:
    Object();

    // Makes every Ref to this object null.
    void EndReferences();

private:
    template<class T> friend class Ref;

    struct Slot {
        Object* object = nullptr;
        uint32_t generation = 0;
    };

    static std::vector<Slot>& Slots();

    uint32_t _slot;
    bool _isDestroyed = false;
};

// A weak reference to an object. Null once the object is destroyed.
template<class T> class Ref {
public:
    Ref() = default;
    Ref(T* object) {
        if (object && !object->IsDestroyed()) {
            _slot = object->_slot;
            _generation = Object::Slots()[_slot].generation;
        }
    }

    T* Get() const {
        if (_generation == 0)
            return nullptr;
        const Object::Slot& slot = Object::Slots()[_slot];
        return slot.generation == _generation ? static_cast<T*>(slot.object) : nullptr;
    }

    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

private:
    uint32_t _slot = 0;
    uint32_t _generation = 0;
};

} // namespace warren
