#pragma once

#include "gui/draw/GUIRect.h"
#include "Lib_Base/Inc/Register.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/ThingPlace.h"

#include <functional>
#include <map>
#include <string>

// The windows that cells belong to, and the ground outside of them. Those of containers have the numbers of these.
enum class HandKind : int32_t
{
    Ground = 0,
    NormalBag = 1,
    QuestBag = 2,
    None = 3,
    NormalStorage = 4,
    RewardStorage = 5,
    EquipmentShow = 6, // what the player wears
    Skill = 7,
    BottomBar = 9,
    TradePanel = 10,
    AutoFightUI = 11,
    IntensifyAttribUI = 12,
    IntensifyAppendUI = 13,
    EnergyExportUI = 14,
    EnergyImportUI = 15,
    BijouSys = 16,
    ArtifactInlay = 17,
    ArtifactRemove = 18,
    ArtifactUpgrade = 19,
    PetWork = 20,
    PetDrill = 21,
    PetLearnUI = 22,
    PetLockUI = 23,
    PetArtfice = 24,
    EquipmentAppraisal = 25,
    NpcFun = 26,
    BattleHelpUI = 27,
    AppraisalMap = 28,
    Stall = 29,
    Auction = 30
};

// What hangs on the cursor, and where it was taken.
struct HandSource
{
    HandKind Kind = HandKind::None;
    int32_t Index = -1;   // by which its window finds it: a slot, a skill …
    uint64_t Thing = 0;   // the number of one that lies in a container
    bool IsSplit = false; // only a part of it is meant
    std::string Icon{};
    UI::GUIRect IconRect{};

    ThingPlace GetPlace() const { return {ContainerType(Kind), Index}; }
};

// Where it is dropped.
struct HandTarget
{
    HandKind Kind = HandKind::None;
    int32_t Index = -1;

    ThingPlace GetPlace() const { return {ContainerType(Kind), Index}; }
};

class IHandEvent : public virtual ListenerBase
{
public:
    // The player holds something else now, or nothing.
    virtual void OnHandChanged() = 0;

protected:
    ~IHandEvent() = default;
};

// What the player carries with the mouse from one window to another. Nothing leaves its place for it: the drop is a
// wish like any other.
class HandShow : public Singleton<HandShow>
{
public:
    // Works by value: by the time of an answer in a box, the hand holds something else.
    using Command = std::function<void(const HandSource& source, const HandTarget& target)>;

    // What a drop between two kinds of windows does. Without one it does nothing.
    void AddCommand(HandKind from, HandKind to, Command command) { Commands[{from, to}] = std::move(command); }

    bool IsHolding() const { return Held.Kind != HandKind::None; }
    const HandSource& GetSource() const { return Held; }

    // In place of what he has held.
    void Take(HandSource source);
    void Clear();
    // The hand is empty before anything else happens.
    void Drop(const HandTarget& target);

    void AddListener(IHandEvent* listener) { Listeners.Add(listener); }

private:
    HandSource Held;
    std::map<std::pair<HandKind, HandKind>, Command> Commands;
    Register<IHandEvent> Listeners;
};
