#pragma once

#include "engine/Event.h"
#include "engine/Scene.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"

namespace warren {

// Tells every active component of type T in the scene about a click, so that the button needn't know them.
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
