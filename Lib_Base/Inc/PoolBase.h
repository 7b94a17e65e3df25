#pragma once

#include <cstddef>
#include <new>
#include <sanitizer/asan_interface.h> // its macros do nothing in other builds

// Storage for objects of T, taken from the heap in blocks of N that stay until the process ends. The object given back
// last is the next one handed out; no object ever moves. For one thread.
template <typename T, size_t N>
class ObjectPool
{
public:
    void* Allocate()
    {
        if (!Free)
        {
            AddBlock();
        }
        Slot* slot = Free;
        ASAN_UNPOISON_MEMORY_REGION(slot, sizeof(Slot));
        Free = slot->Next;
        return slot;
    }

    void Release(void* object)
    {
        if (!object)
        {
            return;
        }
        Slot* slot = new (object) Slot;
        slot->Next = Free;
        Free = slot;
        ASAN_POISON_MEMORY_REGION(slot, sizeof(Slot));
    }

private:
    union Slot
    {
        Slot* Next;
        alignas(T) std::byte Object[sizeof(T)];
    };

    void AddBlock()
    {
        // The first slot links the blocks, so that a leak check finds what pooled objects own.
        Slot* block = new Slot[N + 1];
        block->Next = Blocks;
        Blocks = block;
        for (size_t i = N; i > 0; --i)
        {
            Release(block + i);
        }
    }

    Slot* Free = nullptr;
    Slot* Blocks = nullptr;
};

// Base of the objects that come and go by the hundred: `class MoveStep : public PoolBase<MoveStep, 1000>`.
template <typename T, size_t N>
class PoolBase
{
public:
    static void* operator new(size_t size) { return size == sizeof(T) ? Pool.Allocate() : ::operator new(size); }

    // A class derived from T may be larger than the slots; it lives on the heap.
    static void operator delete(void* object, size_t size)
    {
        size == sizeof(T) ? Pool.Release(object) : ::operator delete(object);
    }

private:
    static inline ObjectPool<T, N> Pool;
};
