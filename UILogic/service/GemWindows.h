#pragma once

#include "UILogic/service/WorkWindow.h"

// Work on gems, a window for each kind of it.

// Opens the next plain hole of a piece.
class BijouCavityUI final : public GameManager, public WorkWindow, public Singleton<BijouCavityUI>
{
public:
    void SetUp() override;

private:
    void Refresh() override;
};

// Opens the hole for its soul, once the others have gems.
class BijouSoulUI final : public GameManager, public WorkWindow, public Singleton<BijouSoulUI>
{
public:
    void SetUp() override;

private:
    void Refresh() override;
};

// Sets gems into its holes.
class BijouAppendUI final : public GameManager, public WorkWindow, public Singleton<BijouAppendUI>
{
public:
    void SetUp() override;

private:
    void Refresh() override;
    CellView GetCell(int32_t id) const override;
};

// Takes one out again.
class BijouRemoveUI final : public GameManager, public WorkWindow, public Singleton<BijouRemoveUI>
{
public:
    void SetUp() override;

private:
    void Refresh() override;
    CellView GetCell(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;
};

// Makes five gems one, by a formula.
class BijouBlendUI final : public GameManager, public WorkWindow, public Singleton<BijouBlendUI>
{
public:
    void SetUp() override;
};

// Extends what a gem gives. No NPC does it so far.
class BijouAttribExtendUI final : public GameManager, public WorkWindow, public Singleton<BijouAttribExtendUI>
{
public:
    void SetUp() override;

private:
    void Refresh() override;
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
};

// Renews what the soul of a piece gives. No NPC does it so far.
class BijouUpdateHideAttribUI final : public GameManager, public WorkWindow, public Singleton<BijouUpdateHideAttribUI>
{
public:
    void SetUp() override;

private:
    void Refresh() override;
};
