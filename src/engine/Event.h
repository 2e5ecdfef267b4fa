#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace warren {

// Removes a listener from its event when the Subscription goes out of scope. The event may be destroyed earlier.
class Subscription {
public:
    class Source {
    public:
        virtual ~Source() = default;
        virtual void Remove(unsigned id) = 0;
    };

    Subscription() = default;
    Subscription(std::weak_ptr<Source> source, unsigned id) : _source(std::move(source)), _id(id) {}
    Subscription(Subscription&& other) noexcept : _source(std::exchange(other._source, {})), _id(other._id) {}
    Subscription& operator=(Subscription&& other) noexcept {
        if (this != &other) {
            End();
            _source = std::exchange(other._source, {});
            _id = other._id;
        }
        return *this;
    }
    ~Subscription() { End(); }

    void End() {
        if (const auto source = std::exchange(_source, {}).lock())
            source->Remove(_id);
    }

private:
    std::weak_ptr<Source> _source;
    unsigned _id = 0;
};

// Listeners run in the order in which they were added. A listener that is added while the event is raised isn't called
// before the event is raised again; a removed one isn't called any more. A listener may destroy the event.
template<class... Args> class Event {
public:
    using Listener = std::function<void(Args...)>;

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    [[nodiscard]] Subscription Add(Listener listener) {
        const unsigned id = AddListener(std::move(listener));
        return {_listeners, id};
    }

    // Adds a listener that stays until the event is cleared or destroyed.
    void AddForever(Listener listener) { AddListener(std::move(listener)); }

    void Raise(Args... args) const {
        if (_listeners && !_listeners->entries.empty())
            std::shared_ptr(_listeners)->Call(args...);
    }

    void Clear() {
        if (_listeners)
            _listeners->Clear();
    }

    bool HasListeners() const { return _listeners && _listeners->HasAny(); }

private:
    struct Entry {
        unsigned id;
        bool isRemoved;
        Listener listener;
    };

    // While the event is raised, removed entries are only marked, and new ones wait in `added`, so that no listener is
    // moved while it runs. `entries` is updated when the outermost Raise ends.
    struct Listeners final : Subscription::Source {
        std::vector<Entry> entries;
        std::vector<Entry> added;
        unsigned lastId = 0;
        int raiseDepth = 0;
        bool needsSweep = false;

        unsigned Add(Listener listener) {
            (raiseDepth > 0 ? added : entries).push_back({++lastId, false, std::move(listener)});
            return lastId;
        }

        void Remove(unsigned id) override {
            RemoveWhere([id](const Entry& entry) { return entry.id == id; });
        }

        void Clear() {
            RemoveWhere([](const Entry&) { return true; });
        }

        bool HasAny() const {
            for (const Entry& entry : entries) {
                if (!entry.isRemoved)
                    return true;
            }
            return !added.empty();
        }

        void Call(Args... args) {
            struct Depth {
                Listeners& listeners;
                explicit Depth(Listeners& raised) : listeners(raised) { ++listeners.raiseDepth; }
                ~Depth() {
                    if (--listeners.raiseDepth == 0)
                        listeners.ApplyChanges();
                }
            } depth(*this);

            for (const Entry& entry : entries) {
                if (!entry.isRemoved)
                    entry.listener(args...);
            }
        }

    private:
        template<class Test> void RemoveWhere(Test test) {
            std::erase_if(added, test);
            if (raiseDepth == 0) {
                std::erase_if(entries, test);
                return;
            }
            for (Entry& entry : entries) {
                if (test(entry))
                    entry.isRemoved = needsSweep = true;
            }
        }

        void ApplyChanges() {
            if (std::exchange(needsSweep, false))
                std::erase_if(entries, [](const Entry& entry) { return entry.isRemoved; });
            for (Entry& entry : added)
                entries.push_back(std::move(entry));
            added.clear();
        }
    };

    unsigned AddListener(Listener listener) {
        if (!_listeners)
            _listeners = std::make_shared<Listeners>();
        return _listeners->Add(std::move(listener));
    }

    std::shared_ptr<Listeners> _listeners;
};

} // namespace warren
