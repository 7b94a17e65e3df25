#pragma once

#include <functional>
#include <vector>

using Tasks = std::vector<std::function<void()>>;

// Does all of them, several at once. When one throws, so does this.
void DoAll(const Tasks& tasks);
