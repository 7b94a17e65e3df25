/*
 * Gives the player one button each for the recharge page, the official site and the window that
 * converts crystals. Both addresses come from the message texts, and a button stays disabled when
 * IsWebPage turns its address down or there is no conversion rate. SetUp checks this once, while a
 * click builds the address anew.
 */
#include "UILogic/trade/ChargeUI.h"

#include "core/message/GameSession.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/Strings.h"
#include "logic/trade/CurrencyConversionMgr.h"
#include "platform/Program.h"
#include "platform/Text.h"
#include "platform/Window.h"
#include "UILogic/trade/CurrencyConversionUI.h"

namespace
{
constexpr int32_t RechargeButton = 1014001, SiteButton = 1014002, ConvertButton = 1014003;

// A name can hold whatever its owner likes: it must not become another part of the address.
std::u16string EncodeForAddress(const std::u16string& text)
{
    constexpr std::string_view plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";
    std::u16string encoded;
    for (const char byte : WideToUtf8(text))
    {
        // Works on single bytes of the UTF-8 form, so one letter can become several escapes: a
        // space gives %20, é gives %C3%A9. The cast to uint8_t keeps bytes from 0x80 up from
        // turning into negative numbers.
        encoded +=
            plain.find(byte) != plain.npos ? std::u16string(1, char16_t(byte)) : Format(u"%%%02X", uint8_t(byte));
    }
    return encoded;
}

std::string GetRechargeAddress()
{
    // The account name is encoded before it goes in, so the address around it keeps its own signs.
    return WideToUtf8(
        ReplaceAll(GetMessageText("Charge_ChargeAddress"), u"%s", EncodeForAddress(CurrentSession.Account)));
}

std::string GetSiteAddress()
{
    return WideToUtf8(GetMessageText("Charge_OfficialSite"));
}
}

void ChargeUI::SetUp()
{
    Open("ChargeUI.xml", "ChargeMainWin");
    LuaSystem::Instance().Bind("UIShow.ShowChargeUI", [] { Instance().Toggle(); });
    Find(RechargeButton)->SetEnable(IsWebPage(GetRechargeAddress()));
    Find(SiteButton)->SetEnable(IsWebPage(GetSiteAddress()));
    Find(ConvertButton)->SetEnable(CurrencyConversionMgr::Instance().GetRate() != 0);
}

bool ChargeUI::OnClick(int32_t id)
{
    switch (id)
    {
    case RechargeButton: GameWindow::OpenAddress(GetRechargeAddress()); return true;
    case SiteButton: GameWindow::OpenAddress(GetSiteAddress()); return true;
    case ConvertButton: CurrencyConversionUI::Instance().Toggle(); return true;
    default: return false;
    }
}
