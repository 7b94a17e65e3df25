#pragma once

#include "platform/Window.h"
#include "platform/window/page/viewer/PageView.h"

#include <mujs.h>
#include <utility>

// The scripts of a page. They have document.getElementById(), whose elements know innerHTML (to write it),
// insertAdjacentHTML(), remove(), value and focus(), and the game as "external": whatever is called there, in any case
// of letters, becomes a call for it. There is nothing else of a browser, and no way to files or other machines.
class PageScript
{
public:
    explicit PageScript(PageView& view);
    ~PageScript();
    PageScript(const PageScript&) = delete;
    PageScript& operator=(const PageScript&) = delete;

    void Run(const std::string& source);
    void Call(const std::string& function, const std::vector<PageCall::Value>& values);

    std::vector<PageCall> TakeCalls() { return std::exchange(Calls, {}); }
    std::string TakeError() { return std::exchange(Error, {}); }

private:
    struct Functions;

    void Finish(int values);
    void KeepError();

    PageView& View;
    size_t Memory = 0; // what the scripts have
    js_State* State;   // takes some at once
    std::vector<PageCall> Calls;
    std::string Error;
    std::string Value; // the latest that they have read
};
