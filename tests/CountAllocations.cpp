/*
 * Counts heap allocations with a hook of the address sanitizer. Other builds return 0 and do not
 * even make the call.
 */
#include "tests/CountAllocations.h"

#include <gtest/gtest.h>

#ifdef __SANITIZE_ADDRESS__
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*allocated)(const volatile void*, size_t),
                                                         void (*freed)(const volatile void*));
static thread_local size_t Allocations = 0;

size_t CountAllocations(const std::function<void()>& call)
{
    // Installed once, at the first count.
    static const int hooks = __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, size_t) { ++Allocations; }, [](const volatile void*) {});
    size_t before = Allocations;
    // A trial allocation shows that the hook counts; the counter is read again afterwards to leave
    // it out.
    delete new int;
    EXPECT_TRUE(hooks && Allocations > before) << "the count does not work";
    before = Allocations;
    call();
    return Allocations - before;
}
#else
size_t CountAllocations(const std::function<void()>&)
{
    return 0;
}
#endif
