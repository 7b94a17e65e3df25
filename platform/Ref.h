#pragma once

#include <cstdint>
#include <utility>

// Base of what lives as long as somebody refers to it. All references to an object belong to one thread.
class Counted
{
public:
    Counted(const Counted&) = delete;
    Counted& operator=(const Counted&) = delete;

    void AddRef() { ++References; }
    void Release()
    {
        if (--References == 0)
        {
            delete this;
        }
    }
    bool IsShared() const { return References > 1; }

protected:
    Counted() = default;
    virtual ~Counted() = default;

private:
    uint32_t References = 0;
};

// A counted pointer; null when nothing could be made.
template <typename T>
class Ref
{
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    explicit Ref(T* object) : Object(object)
    {
        if (Object)
        {
            Object->AddRef();
        }
    }
    Ref(const Ref& other) : Ref(other.Object) {}
    Ref(Ref&& other) noexcept : Object(std::exchange(other.Object, nullptr)) {}
    template <typename Derived>
    Ref(const Ref<Derived>& other) : Ref(other.Get())
    {
    }
    ~Ref()
    {
        if (Object)
        {
            Object->Release();
        }
    }
    Ref& operator=(Ref other) noexcept
    {
        std::swap(Object, other.Object);
        return *this;
    }

    T* Get() const { return Object; }
    T* operator->() const { return Object; }
    T& operator*() const { return *Object; }
    explicit operator bool() const { return Object != nullptr; }
    bool operator==(const Ref&) const = default;

private:
    T* Object = nullptr;
};
