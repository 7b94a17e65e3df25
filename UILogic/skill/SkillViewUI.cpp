/*
 * Shows the player's skills in three groups: those of the calling, special ones, and souls in the
 * holes of the artifact. GetSkill() turns the id of a cell into a skill for all other methods and
 * keeps nothing, so pictures, names, dragging and clicks agree. SetUp() listens to the five
 * managers whose changes can alter what is shown. The question about the next level is a window of
 * its own that is set up, asked and refreshed from here.
 */
#include "UILogic/skill/SkillViewUI.h"

#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "gui/widget/GUITabBar.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/cell/ShortcutCell.h"

#include <algorithm>

namespace
{
constexpr int32_t WindowId = 120001, Pages = 120031, CloseButton = 120070, ArtifactButton = 120071,
                  FirstPageButton = 120080;

// Of the calling. The last one has neither name nor button: other widgets have their ids.
constexpr int32_t FirstCell = 120002, FirstName = 120021, FirstButton = 120280, FirstLevel = 120290;
constexpr int32_t CellCount = 11, LessonCount = 10;

// Of souls, one for each hole of the artifact.
constexpr int32_t FirstSoul = 120041, FirstSoulName = 120051, FirstSoulLevel = 120061,
                  SoulCount = int32_t(ArtifactHoleCount);

constexpr int32_t FirstSpecial = 120200, FirstSpecialName = 120220, SpecialCount = 12;

std::vector<uint16_t> GetSpecialSkills()
{
    const SkillMgr& skills = SkillMgr::Instance();
    std::vector<uint16_t> known;
    // Ids without an entry are dropped before the sort, which reads the entry of each one without
    // a test.
    std::ranges::copy_if(skills.GetSpecialSkillIds(), std::back_inserter(known),
                         [&](uint16_t skill) { return skills.FindSpecialSkill(skill) != nullptr; });
    // Stable, so skills with the same sequence keep the order in which they were given.
    std::ranges::stable_sort(known, {}, [&](uint16_t skill) { return skills.FindSpecialSkill(skill)->Sequence; });
    return known;
}

bool IsSoulCell(int32_t cell)
{
    return cell >= FirstSoul && cell < FirstSoul + SoulCount;
}

// The skill in that cell; 0 for an empty one.
uint16_t GetSkill(int32_t cell)
{
    // A place past the end gives 0, and so does a negative one, which the cast makes huge.
    const auto find = [](const std::vector<uint16_t>& skills, int32_t place)
    { return size_t(place) < skills.size() ? skills[size_t(place)] : uint16_t(0); };
    // The order of the tests matters, as the last case takes all that is left. 120203 is the
    // special skill at place 3, 120041 the first skill of hole 0, and 120004 the skill at place 2
    // of the calling.
    return cell >= FirstSpecial ? find(GetSpecialSkills(), cell - FirstSpecial)
           : IsSoulCell(cell)   ? find(ArtifactManager::Instance().GetHoleSkills(size_t(cell - FirstSoul)), 0)
                                : find(SkillMgr::Instance().GetClassSkills(), cell - FirstCell);
}

std::u16string GetName(uint16_t skill)
{
    return skill == 0 ? u"" : SkillMgr::Instance().GetSkillName(skill);
}

// His level in it, or the one from which on he can learn it.
std::u16string DescribeLevel(uint16_t skill)
{
    const SkillMgr& skills = SkillMgr::Instance();
    const uint8_t level = skills.GetSkillLevel(skill);
    // Level 1 is read whatever level he has: it tells whether the skill has levels at all, and
    // gives the rank for a beginner. With level 0 and a rank of 12 the text gets 12; with level 3
    // it gets 3.
    const std::optional<SkillConfig> first = skills.GetSkillConfig(skill, 1);
    return first ? FillText(level == 0 ? "SkillCanLearnLevel" : "ClassSkillLevel",
                            {{u"{%level}", Format(u"%u", level == 0 ? first->PrefixRank : level)}})
                 : u"";
}
}

void SkillViewUI::SetUp()
{
    Open("SkillUI.xml", WindowId);
    CloseWithEscape();
    SetCloseButtons({CloseButton});
    Question.SetUp();
    for (const char* function : {"UIShow.ShowSkillPanel", "UIShow.HotKeySkillUI"})
    {
        LuaSystem::Instance().Bind(function, [] { Instance().Toggle(); });
    }
    Cells.Add(FindAll(FirstCell, CellCount));
    Cells.Add(FindAll(FirstSpecial, SpecialCount));
    Cells.Add(FindAll(FirstSoul, SoulCount));
    SkillMgr::Instance().AddListener(this);
    GameObjectPropertyManager::Instance().AddListener(this);
    CurrencyManager::Instance().AddListener(this);
    BagManage::Instance().AddListener(this);
    ArtifactManager::Instance().AddListener(this);
    RefreshLater();
}

void SkillViewUI::ShowSouls()
{
    Show();
    const auto pages = Find<UI::GUITabBar>(Pages);
    // The page is found by a widget that lies on it, so its position among the tabs can change in
    // the layout.
    pages->SelectTab(pages->FindTab(*Find(FirstSoul)));
}

void SkillViewUI::Refresh()
{
    for (int32_t i = 0; i < CellCount; ++i)
    {
        const uint16_t skill = GetSkill(FirstCell + i);
        Find(FirstCell + i)->SetVisible(skill != 0);
        Find(FirstLevel + i)->SetText(DescribeLevel(skill));
    }
    for (int32_t i = 0; i < LessonCount; ++i)
    {
        const uint16_t skill = GetSkill(FirstCell + i);
        const SkillLevelUp lesson = SkillMgr::Instance().CanLevelUp(skill);
        const UI::ElementRef<> button = Find(FirstButton + i);
        Find(FirstName + i)->SetText(GetName(skill));
        // The button is hidden where there is nothing to learn. Where only a condition is missing
        // it stays visible but disabled, and GetHint() gives the reason.
        button->SetVisible(lesson != SkillLevelUp::NoMoreLevels && lesson != SkillLevelUp::PlainAttack);
        button->SetEnable(lesson == SkillLevelUp::Allowed);
    }
    for (int32_t i = 0; i < SpecialCount; ++i)
    {
        const uint16_t skill = GetSkill(FirstSpecial + i);
        Find(FirstSpecial + i)->SetVisible(skill != 0);
        Find(FirstSpecialName + i)->SetText(GetName(skill));
    }
    // Unlike the others, cells of souls are not hidden when empty, because they still show the
    // state of their hole.
    for (int32_t i = 0; i < SoulCount; ++i)
    {
        const uint16_t skill = GetSkill(FirstSoul + i);
        const HoleText* hole = ArtifactConfig::Instance().FindHoleText(size_t(i));
        // The name of the skill goes first, then that of the hole, and without either the text is
        // emptied.
        Find(FirstSoulName + i)->SetText(skill != 0 ? GetName(skill) : hole ? hole->Name : u"");
        Find(FirstSoulLevel + i)->SetText(skill != 0 ? DescribeLevel(skill) : u"");
    }
    if (Question.IsShown())
    {
        // The question shows the same level and needs, so it has to follow each change while it is
        // open.
        Question.Refresh();
    }
}

CellView SkillViewUI::GetCell(int32_t id) const
{
    const uint16_t skill = GetSkill(id);
    // A hole without a skill gets a tip about the hole itself, and is closed until it has been
    // opened.
    if (skill == 0 && IsSoulCell(id))
    {
        const auto hole = size_t(id - FirstSoul);
        return {.IsClosed = !ArtifactManager::Instance().GetHole(hole).IsOpen, .Tip = ArtifactHoleTip{hole}};
    }
    CellView view = ShowShortcut({ShortcutKind::Skill, skill});
    view.Tip = SkillTip{.Skill = skill};
    return view;
}

float SkillViewUI::GetCoolDown(int32_t id) const
{
    return GetShortcutCoolDown({ShortcutKind::Skill, GetSkill(id)});
}

HandSource SkillViewUI::GetHandSource(int32_t id) const
{
    const SkillMgr& skills = SkillMgr::Instance();
    const uint16_t skill = GetSkill(id);
    const SpecialSkill* special = skills.FindSpecialSkill(skill);
    // A special skill goes by its own flag; any other can be taken in hand once it has been
    // learned.
    const bool isUsable = special ? special->CanBeDrag : skills.GetSkillLevel(skill) != 0;
    return isUsable ? HandSource{.Kind = HandKind::Skill, .Index = skill} : HandSource();
}

void SkillViewUI::OnCellClick(int32_t id, bool rightButton)
{
    const uint16_t skill = GetSkill(id);
    // Only special skills are used by a click here. For the rest, and for an empty cell, nothing
    // is found and the click does nothing.
    if (!rightButton && SkillMgr::Instance().FindSpecialSkill(skill))
    {
        SkillMgr::Instance().UseSkill(skill, {.IsTold = true});
    }
}

bool SkillViewUI::OnClick(int32_t id)
{
    if (id >= FirstButton && id < FirstButton + LessonCount)
    {
        // Buttons and cells count alike: button 120283 asks about the skill in cell 120005.
        Question.Ask(GetSkill(FirstCell + id - FirstButton));
        return true;
    }
    switch (id)
    {
    case FirstPageButton: Find<UI::GUITabBar>(Pages)->SelectTab(0); return true;
    case ArtifactButton: LuaSystem::Instance().Call("UIShow.OpenArtifactUI"); return true;
    default: return false;
    }
}

// Why he cannot learn it.
std::u16string SkillViewUI::GetHint(const UI::IGUIElement& element) const
{
    const int32_t place = element.GetID() - FirstButton;
    // Only a disabled button has something to explain. Any other widget falls outside the range
    // and gets no hint.
    if (place < 0 || place >= LessonCount || element.IsEnable())
    {
        return {};
    }
    // The key is made from the number of the result, so 3 reads Learn_3. Changing the order of
    // that enumeration would mix up the messages.
    return GetMessageText(Format("Learn_%u", uint8_t(SkillMgr::Instance().CanLevelUp(GetSkill(FirstCell + place)))));
}

void SkillViewUI::OnWorkChanged()
{
    // The cells are redrawn apart from the texts, since Refresh() sets only whether they are
    // visible.
    Cells.RefreshAll();
    RefreshLater();
}

void SkillViewUI::OnPropertyChanged(uint32_t object, ObjectProperty)
{
    // Which property has changed does not matter, as several of them can decide what he can learn.
    // Other objects report here too and are passed over.
    if (object == GetMainPlayer().GetId())
    {
        RefreshLater();
    }
}
