/*
 * Checks on one file that preloaded bytes can be taken once, and that preloading a file before it
 * exists leaves nothing to take.
 */
#include "Show/asset/FileBufferCache.h"
#include "tests/GameFolder.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <thread>

TEST(FileBufferCacheTest, WhatIsReadAheadIsTakenOnce)
{
    GameFolder folder;
    FileBufferCache& cache = FileBufferCache::Instance();
    cache.Preload("Mesh/A.msh");
    EXPECT_FALSE(cache.Take("Mesh/A.msh"));
    folder.Write("Mesh/A.msh", std::string(100000, 'a'));
    {
        std::vector<std::jthread> threads(4);
        std::ranges::generate(threads, [&] { return std::jthread([&] { cache.Preload("Mesh/A.msh"); }); });
    }
    // All four preloads have returned by now. Since the file is emptied, the 100000 bytes below
    // can come from the cache alone.
    folder.Write("Mesh/A.msh", "");
    const std::optional<std::vector<std::byte>> bytes = cache.Take("Mesh/A.msh");
    ASSERT_TRUE(bytes);
    EXPECT_EQ(*bytes, std::vector(100000, std::byte('a')));
    EXPECT_FALSE(cache.Take("Mesh/A.msh"));
}
