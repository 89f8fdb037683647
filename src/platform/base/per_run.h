#pragma once

#include <new>
#include <type_traits>
#include <utility>

namespace kv {

class PerRunBase {
public:
    PerRunBase(const PerRunBase&) = delete;

    static void ResetAll();  // the engine calls it when a run ends

protected:
    PerRunBase();
    ~PerRunBase() = default;

private:
    virtual void Reset() = 0;

    PerRunBase* next;
};

// Static data that returns to its first value when a run ends. Only for static storage.
//
//     static inline PerRun<int> battles;        // ++battles; if (battles > 3) ...
//     static inline PerRun<float> factor{1.f};  // *factor where a template wants the plain value
//     static inline PerRun<Queue> queue;        // queue->Clear();
template <class T>
class PerRun final : PerRunBase {
public:
    PerRun() = default;
    explicit PerRun(const T& firstValue) : value(firstValue), initial(new T(firstValue)) {}

    PerRun& operator=(T newValue) {
        value = std::move(newValue);
        return *this;
    }
    PerRun& operator=(const PerRun& other) { return *this = other.value; }

    operator T&() { return value; }
    T& operator*() { return value; }
    auto operator->() {
        if constexpr (std::is_pointer_v<T>)
            return value;
        else
            return &value;
    }
    T& operator+=(const T& amount) { return value += amount; }
    T& operator-=(const T& amount) { return value -= amount; }
    T& operator++() { return ++value; }
    T& operator--() { return --value; }

private:
    void Reset() override {
        if constexpr (std::is_copy_assignable_v<T>) {
            if (initial != nullptr) {
                value = *initial;
                return;
            }
        }
        value.~T();
        new (&value) T{};
    }

    T value{};
    const T* initial = nullptr;  // never freed: a destructor would be registered by every source that sees the value
};

}  // namespace kv
