/*
 * Takes the player to an NPC, chooses a service there, sets his money and collects what he is
 * told. The fixture registers itself as the receiver of his notices for as long as it lives. Texts
 * are appended to Told without a separator until TakeTold hands them over and leaves it empty.
 */
#pragma once

#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "practice/server/Neighbours.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"
#include "tests/records/RawRecord.h"
#include "tests/UILogic/ThingsGame.h"

// The player goes to somebody who does something for him, and reads what he is told.
class ServiceGame : public ThingsGame, protected IPlayerNotices
{
protected:
    ServiceGame() { SetPlayerNotices(this); }
    // Unregisters before the object is gone, or a later notice would go to a destroyed fixture.
    ~ServiceGame() override { SetPlayerNotices(nullptr); }

    void GoToNpc(uint32_t npc, const glm::vec2& place)
    {
        World->Get<PracticeNeighbours>().Show(npc);
        GoTo(place - glm::vec2(2, 3));
    }
    void Choose(uint32_t npc, uint32_t entry, const INPCTalkInjector& service)
    {
        TalkTo(npc);
        ChooseEntry(entry, service);
    }

    void SetMoney(Currency currency, uint32_t amount)
    {
        // All he has of this currency is paid away before the new amount is earned, so the result
        // does not depend on earlier steps. It returns once CurrencyManager has the amount.
        World->Get<PracticePurse>().Pay(currency, World->Get<PracticeThings>().GetBelongings().Money.at(currency));
        World->Get<PracticePurse>().Earn(currency, amount);
        PlayUntil([=] { return CurrencyManager::Instance().Get(currency) == amount; });
    }

    void Type(std::u16string_view text)
    {
        // One message goes out for each UTF-16 unit, so a character outside the basic plane takes
        // two.
        for (const char16_t unit : text)
        {
            Machine.OnMessage(WM_CHAR, unit, 0);
        }
    }

    // What the server says in no practice game.
    static void Receive(RawRecord record, size_t size = 0)
    {
        MessageSubject::Instance().SetMessage(NetMessage(record.Finish(size)));
    }
    // Old enough for a guild of his own.
    static void GrowUp() { GetHero().SetRole({.Name = GetHero().GetName(), .Level = 60, .Look = GetHero().GetLook()}); }

    void ShowMessage(const std::u16string& text, uint8_t, uint8_t, uint32_t) override
    {
        // The greeting can come at any moment and would spoil exact comparisons of Told.
        const bool isGreeting = text.starts_with(u"Han, the smith, needs help"); // whenever he comes
        Told += isGreeting ? u"" : text;
    }
    std::u16string TakeTold() { return std::exchange(Told, {}); }

    std::u16string Told;
};
