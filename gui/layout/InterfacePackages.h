#pragma once

#include <map>
#include <string>

struct InterfacePackageInfo
{
    std::u16string Name = u"NoName", Help = u"NoHelp";
    bool IsActive = false;
};

// The folders in "./Interface/" whose "Default.xml" offers them as another look of the game, by their path.
std::map<std::string, InterfacePackageInfo> FindInterfacePackages();
