#pragma once

#include "gui/layout/UITemplate.h"
#include "Lib_Base/Inc/Singleton.h"

#include <map>
#include <string>
#include <string_view>

// Reads layout files, which say what widgets there are and how they look, and template files, whose root is
// "UITemplate". Paths count from the localisation root, unless they begin with "./". Logic thread only.
class UILoader : public Singleton<UILoader>
{
public:
    // Makes every widget of the file. False when it cannot be read; what is wrong in it gets a line in the log, with
    // its place, and the rest is there.
    bool Load(std::string_view path);

    // Null when there is none.
    const UITemplate* FindTemplate(std::string_view name) const;

private:
    std::map<std::string, UITemplate, std::less<>> Templates;
};
