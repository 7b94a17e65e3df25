#pragma once

#include "logic/pet/PetEventHub.h"
#include "UILogic/pet/PetList.h"
#include "UILogic/service/WorkWindow.h"

// Base of the windows of the trainer: one of the player's pets with its skills, and a thing that he works with.
class PetSkillWindow : public WorkWindow, public IPetEvent
{
protected:
    PetSkillWindow() = default;
    ~PetSkillWindow() = default;

    // The ids of both follow the same order: name, portrait, ten skills.
    struct Layout
    {
        const char* File;
        int32_t Window, List, Thing, Button;
    };
    void Open(const Layout& layout, int32_t number, HandKind hand);
    void Refresh() override;
    CellView GetCell(int32_t id) const override;

    PetList Pets;
    int32_t FirstSkill = 0;

private:
    virtual void Request(const PetData& pet) = 0;

    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnPetsChanged() override { RefreshLater(); }

    int32_t Window = 0;
};

// Teaches it a skill from a book.
class PetLearnSkillUI final : public GameManager, public PetSkillWindow, public Singleton<PetLearnSkillUI>
{
public:
    void SetUp() override;

private:
    void Request(const PetData& pet) override;
};

// Protects one of its skills: no book replaces that.
class PetLockSkillUI final : public GameManager, public PetSkillWindow, public Singleton<PetLockSkillUI>
{
public:
    void SetUp() override;

private:
    void Request(const PetData& pet) override;
    void Refresh() override;
    CellView GetCell(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;

    size_t Chosen = 0;  // of its skills; 0 for none: nobody protects the first
    uint32_t Owner = 0; // the pet that has it
};
