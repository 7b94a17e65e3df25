#pragma once

#include "logic/guild/ConsortiaNoticeRegister.h"
#include "logic/social/Petitions.h"

// Tells the player what became of his wishes about guilds, and asks him about those of others.
class ConsortiaConfirmUI final : public IConsortiaNoticeEvent
{
public:
    void SetUp() { ConsortiaNoticeRegister::Instance().AddListener(this); }

private:
    void OnConsortiaResult(ConsortiaResult result, const std::u16string& name) override;
    void OnConsortiaNotice(const ConsortiaNotice& notice) override;

    Petitions Wishes;
};
