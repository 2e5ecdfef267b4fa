#pragma once

#include "engine/Event.h"
#include "engine/Scene.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"

namespace warren {

// Lets a button tell everything in the scene that listens, without knowing it: each active component that is a T.
template<class T> class DelegateButton : public Component {
public:
    void OnCreate() override {
        if (Button* button = ButtonExtensions::GetButton(&Owner()))
            _subscription = button->onClick.Add([this] { NotifyAll(); });
    }

protected:
    virtual void NotifyDelegate(T& listener) = 0;

private:
    void NotifyAll() {
        for (T* listener : GetScene().template FindAll<T>())
            NotifyDelegate(*listener);
    }

    Subscription _subscription;
};

} // namespace warren
