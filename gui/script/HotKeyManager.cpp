#include "gui/script/HotKeyManager.h"

#include "core/config/ClientConfig.h"
#include "core/script/LuaSystem.h"
#include "gui/input/UIWindowsMessage.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Output.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"

#include <cctype>

namespace
{
constexpr uint32_t Ctrl = 0x400, Shift = 0x800, Alt = 0x1000;

// "M", "7" or "F5"; 0 for anything else.
uint32_t ReadKey(std::string_view name)
{
    constexpr uint32_t functionKeys = 12;
    if (name.size() == 1 && std::isalnum(uint8_t(name[0])))
    {
        return uint32_t(std::toupper(uint8_t(name[0])));
    }
    const auto number = name.starts_with('F') ? uint32_t(ToInt(name.substr(1))) : 0;
    return number >= 1 && number <= functionKeys ? VK_F1 + number - 1 : 0;
}
}

void HotKeyManager::SetUp()
{
    Scripts.clear();
    XMLBase table;
    table.Load(ClientConfig::Instance().GetLocalizationPath() + "HotKey/HotKey.xml");
    for (const XMLRow& row : table.GetRows())
    {
        std::string key, script;
        row.Read("Key", key);
        row.Read("Script", script);
        uint32_t code = ReadKey(key);
        for (const auto& [name, modifier] : {std::pair("Ctrl", Ctrl), {"Shift", Shift}, {"Alt", Alt}})
        {
            bool isHeld = false;
            row.Read(name, isHeld);
            code |= isHeld ? modifier : 0;
        }
        if (ReadKey(key) == 0 || script.empty())
        {
            PrintLine("Create Hot Key Error!");
            continue;
        }
        Scripts[code] = script;
    }
    MessageSubject::Instance().AddWindowReceiver(this);
}

// A key that is held runs it once.
bool HotKeyManager::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    if ((message != WM_KEYDOWN && message != WM_SYSKEYDOWN) || (lParam & KeyRepeats))
    {
        return false;
    }
    const UI::GUIEvent& input = UIWindowsMessage::Instance().GetLastEvent();
    const uint32_t modifiers = (input.Ctrl ? Ctrl : 0) | (input.Shift ? Shift : 0) | (input.Alt ? Alt : 0);
    const std::string* script = FindMapValue(Scripts, uint32_t(wParam) | modifiers);
    if (script)
    {
        LuaSystem::Instance().DoString(std::string(*script)); // a copy: scripts may end everything
    }
    return script;
}
