#pragma once

#include "logic/artifact/ArtifactManager.h"
#include "UILogic/service/WorkWindow.h"

// Base of the windows in which somebody works on a hole of the player's artifact. Their widgets have the same order.
class ArtifactWorkWindow : public WorkWindow
{
protected:
    ArtifactWorkWindow() = default;
    ~ArtifactWorkWindow() = default;

    struct Kind
    {
        const char* File;
        int32_t Window, Number; // the second is that of the service
        HandKind Hand;
        int32_t Aid; // the slot for what it takes
    };
    void Open(const Kind& kind);

private:
    CellView GetCell(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;
    void Refresh() override;

    Kind Place{};
    size_t Chosen = 0;
};

// Sets a soul into it.
class ArtifactInlayUI final : public GameManager, public ArtifactWorkWindow, public Singleton<ArtifactInlayUI>
{
public:
    void SetUp() override;
};

// Takes it out.
class ArtifactRemoveUI final : public GameManager, public ArtifactWorkWindow, public Singleton<ArtifactRemoveUI>
{
public:
    void SetUp() override;
};

// Raises the level of the hole.
class ArtifactUpgradeUI final : public GameManager, public ArtifactWorkWindow, public Singleton<ArtifactUpgradeUI>
{
public:
    void SetUp() override;
};
