#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "logic/service/WorkService.h"

// The windows of work on gems.
enum class BijouAppKind : int32_t
{
    UpdateHide = 0, // the hidden strength in the soul hole
    Cavity = 1,
    Extend = 2,
    Append = 3,
    Remove = 4,
    Soul = 5,
    Blend = 6
};

enum BijouWorkSlot : int32_t
{
    HidePiece = 0,
    HideItem = 1,
    CavityPiece = 2,
    CavityDrill = 3,
    SoulPiece = 4,
    SoulDrill = 5,
    ExtendThing = 6, // a piece with gems, or a gem
    ExtendMaterial = 7,
    AppendPiece = 8,
    AppendGem = 9, // one for each of the three plain holes
    AppendSetting = 12,
    RemovePiece = 13,
    RemoveTongs = 14, // all that he has
    BlendFlux = 15,
    BlendFormula = 16,
    BlendGem = 17 // five of them
};

// Holes in equipment, and gems for them.
class BijouAppendManager final : public WorkService, public Singleton<BijouAppendManager>
{
public:
    static constexpr int32_t PlainHoles = 3, GemsToBlend = 5;

    BijouAppendManager();

    void SetUp() override;

    const char* Check(const Thing& thing, int32_t slot) const override;

    // Whether the piece that lies there gets no further hole of that kind.
    bool HasAllHoles(BijouAppKind kind) const;
    // For work as it lies there now; 0 without any.
    uint32_t GetCost(BijouAppKind kind) const;
    // How many drills, settings or tongs it takes.
    uint32_t GetMaterialCount(BijouAppKind kind) const;
    // Of a hundred, for the next hole.
    uint32_t GetProbability(BijouAppKind kind) const;

    // The gem that is set next; null without one.
    const Item* GetChosenGem() const { return GetItem(GetChosenGemSlot()); }
    // The hole whose gem is taken out or extended; nothing without one.
    std::optional<size_t> GetChosenHole() const { return Hole; }
    void ChooseHole(size_t hole);
    // The kind of tongs that take the chosen gem out.
    uint32_t GetTongsId() const;

    // The player reads why not, and is asked first when it binds something to him.
    void RequestCavity() { RequestHole(CavityPiece, CavityDrill); }
    void RequestOpenSoul() { RequestHole(SoulPiece, SoulDrill); }
    void RequestAppend();
    void RequestRemove();
    void RequestBlend();
    void RequestExtend();
    void RequestUpdateHide();

private:
    int32_t GetBase(int32_t slot) const override;
    void OnPut(int32_t slot) override;
    Material GetMaterial() const override;
    int32_t GetChosenGemSlot() const; // empty when no gem is chosen
    uint32_t GetChosenLevel() const;

    // Null when no piece gets a hole of that kind.
    const Equipment* FindDrilled(BijouAppKind kind) const;

    // For slots that take a single kind of thing, and for those of gems that become one.
    const char* CheckKind(const Thing& thing, int32_t slot) const;
    const char* CheckBlendGem(const Thing& thing) const;
    // Null when all that lies in these slots, and may be missing in none, still fits.
    const char* CheckAll(std::initializer_list<int32_t> slots) const;
    const char* CheckAppend() const;
    const char* CheckRemove() const;
    const char* CheckBlend() const;
    const char* GetMissingText(int32_t slot) const;
    // The stacks that the server may take so many from, the slot's own first. Empty when there are not enough.
    std::vector<ThingPlace> FindStacks(int32_t slot, uint32_t count) const;

    struct Work
    {
        const char* (BijouAppendManager::*Check)() const;
        void (BijouAppendManager::*Send)();
    };
    // When there is a question, he has to agree first.
    void Request(Work work, const char* question);
    void RequestHole(BijouWorkSlot piece, BijouWorkSlot drill);
    void SendAppend();
    void SendRemove();
    void SendBlend();

    void OnAppended(const SetGemAnswer& answer);
    void OnRemoved(const RemoveGemAnswer& answer);
    void OnCavity(const DrillAnswer& answer);
    void OnHideUpdated(const RenewSoulAnswer& answer);
    void OnExtended(const ExtendGemAnswer& answer);
    void OnBlended(const BlendAnswer& answer);

    std::optional<size_t> Hole;
};
