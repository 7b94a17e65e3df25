/*
 * Looks through the folders of "./Interface/" and collects those whose Default.xml declares an
 * interface package. ReadPackage judges one folder, and FindInterfacePackages keeps the accepted
 * ones under their path, such as "./Interface/Blue".
 */
#include "gui/layout/InterfacePackages.h"

#include "Lib_Base/Inc/Output.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "platform/Files.h"

#include <optional>

namespace
{
// Nothing for a folder that offers none: the last element that names an interface decides.
std::optional<InterfacePackageInfo> ReadPackage(const std::string& folder)
{
    XMLBase file;
    if (!file.Load(folder + "/Default.xml"))
    {
        return std::nullopt;
    }
    InterfacePackageInfo info;
    file.GetRoots()[0].Read("Active", info.IsActive);
    bool isPackage = false;
    for (XMLRow row : file.GetRows())
    {
        // Script rows are passed over whole, so their Name or Help cannot replace that of the
        // package.
        if (row.GetName() == "Script")
        {
            continue;
        }
        if (std::string kind; row.Read("Interface", kind))
        {
            // A row with "Default" followed by one with "7" ends as no package.
            isPackage = kind == "Default" || ToInt(kind) == 10000;
        }
        row.Read("Name", info.Name);
        row.Read("Help", info.Help);
    }
    return isPackage ? std::optional(info) : std::nullopt;
}
}

std::map<std::string, InterfacePackageInfo> FindInterfacePackages()
{
    std::map<std::string, InterfacePackageInfo> packages;
    for (const std::string& name : Files::ListFolders("./Interface/"))
    {
        std::string folder = "./Interface/" + name;
        // Hidden folders and "base" are ruled out before any file is opened.
        auto info = name.starts_with('.') || name == "base" ? std::nullopt : ReadPackage(folder);
        if (info)
        {
            PrintLine("Interface List %s ", folder.c_str());
            packages.emplace(folder, *info);
        }
    }
    return packages;
}
