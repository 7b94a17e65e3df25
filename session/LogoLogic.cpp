/*
 * Prepares the scene behind the login, opens the connection to the login server and sends the
 * login request with a scrambled account name. Login resets what the previous session left before
 * it connects, and later steps take the account from CurrentSession. Two free functions keep the
 * last account name in a file of the user's settings.
 */
#include "session/LogoLogic.h"

#include "core/config/ClientConfig.h"
#include "core/message/GameSession.h"
#include "core/message/NetClient.h"
#include "core/message/SendRecord.h"
#include "core/script/LuaSystem.h"
#include "platform/Files.h"
#include "platform/net/Host.h"
#include "platform/Text.h"
#include "session/GameStates.h"
#include "session/LoginServerManage.h"
#include "Show/GraphicsManager.h"

namespace
{
std::string GetLastAccountFile()
{
    return ClientConfig::Instance().GetUserSettingsPath() + "Last.dat";
}

char16_t Shift(char16_t character, char16_t first, char16_t last, char16_t key)
{
    char16_t count = last - first + 1;
    // The remainder keeps the result in its range. With key C, which is 67, letters move by 67 %
    // 26 = 15, so Z becomes 25 + 15 - 26 = 14, the letter O.
    return first + (character - first + key % count) % count;
}

// All characters of a name are shifted alike, by the letter of the key that belongs to its length.
std::u16string ScrambleAccountName(std::u16string name)
{
    constexpr size_t longest = 31;
    // Cut before the key is chosen, as the length picks it.
    name.resize(std::min(name.size(), longest));
    const std::u16string& letters = ClientConfig::Instance().GetAccountKey();
    // The length wraps around: 31 characters and a key of 10 letters give index 1. The key needs
    // at least one letter.
    char16_t key = letters[name.size() % letters.size()];
    for (char16_t& character : name)
    {
        for (auto [first, last] : {std::pair(u'A', u'Z'), {u'a', u'z'}, {u'0', u'9'}})
        {
            if (character >= first && character <= last)
            {
                character = Shift(character, first, last, key);
                break;
            }
        }
    }
    return name;
}
}

void LogoLogic::SetUp()
{
    LuaSystem::Instance().RunScriptList(ClientConfig::Instance().GetLocalizationPath(), "Lua/Lua.xml");
    GraphicsManager::Instance().LoadSceneMap("Login");
    GraphicsManager::Instance().GetCamera().EnterLoginCamera();
}

void LogoLogic::Login(const std::u16string& account, const std::string& passwordDigest, const std::string& origin)
{
    CurrentSession = {};
    CurrentSession.Account = account;
    // OnGroup keeps the first record of an id, so old entries would hide the new ones.
    LoginServerManage::Instance().ForgetServers();

    const ClientConfig& config = ClientConfig::Instance();
    const std::string host = WideToAnsi(config.GetParameter(u"loginaddress"));
    // The parameter goes before the configured address; the port comes from the configuration
    // either way.
    NetClient::Instance().Connect(host.empty() ? config.GetServerIP() : host, config.GetServerPort());
    SendRecord(LoginRequest{ScrambleAccountName(account), passwordDigest, GetMacAddressText(), origin,
                            uint32_t(config.GetPatchVersion())});
}

void LogoLogic::CloseConnection()
{
    NetClient::Instance().Close();
}

void LogoLogic::RequestExit()
{
    GameStates->RequestExit();
}

std::string ReadLastAccount()
{
    std::string text = Files::ReadText(GetLastAccountFile()).value_or("");
    constexpr char blanks[] = " \t\r\n";
    // A blank or missing file gives npos, which substr would answer with an exception; the size
    // gives an empty text. For "  bob\r\n" the start is 2 and the length 5 - 2 = 3.
    size_t start = std::min(text.find_first_not_of(blanks), text.size());
    return text.substr(start, text.find_first_of(blanks, start) - start);
}

void WriteLastAccount(const std::string& account)
{
    WriteSettings(GetLastAccountFile(), std::as_bytes(std::span(account)));
}
