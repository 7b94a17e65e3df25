/*
 * Plays the game at random with interface files that were damaged at random, and checks that the
 * player can still get on. The files are damaged before the game loads them; then the test enters
 * the world, does three hundred frames of anything, and tries to get back to a free view of the
 * world with Escape. Along the way every message box has to stay readable and its visible button
 * clickable.
 */
#include "core/script/LuaSystem.h"
#include "gui/widget/GUIMessageBox.h"
#include "gui/widget/GUIModalScreen.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/talk/NPCTalkManager.h"
#include "logic/trade/TradeManager.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/object/GameObjectDeadHandler.h"
#include "logic/world/object/GameObjectManager.h"
#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "tests/EmptyOpenGl.h"
#include "tests/UILogic/RandomGame.h"

#include <pugixml.hpp>

namespace
{
namespace fs = std::filesystem;

// The practice world's, in which anything is missing, elsewhere, twice, of another class, or does what it should not.
class DamagedInterface : Dice
{
public:
    // Works on a copy of the layouts in a folder of its own. All files are loaded before the first
    // damage, so that an element can take names and copies from any other file.
    DamagedInterface()
    {
        fs::copy(TEST_FOLDER "/../practice/localization/UI", Place, fs::copy_options::recursive);
        std::vector<fs::path> files;
        for (const auto& file : fs::recursive_directory_iterator(Place))
        {
            file.path().extension() == ".xml" ? files.push_back(file.path()) : void();
        }
        // Directories are listed in no fixed order. Sorting lets the same random numbers hit the
        // same elements.
        std::ranges::sort(files);
        std::vector<pugi::xml_document> layouts(files.size());
        for (size_t i = 0; i < files.size(); ++i)
        {
            layouts[i].load_file(files[i].c_str());
            Collect(layouts[i]);
        }
        // One rarity holds for the whole run: at 3 about every third element is damaged, at 300
        // hardly one.
        const uint32_t rarity = AnyOf({3u, 10u, 30u, 100u, 300u});
        for (const pugi::xml_node& element : Elements)
        {
            Any(rarity) == 0 ? Damage(element) : void();
        }
        for (size_t i = 0; i < files.size(); ++i)
        {
            RemoveGone(layouts[i]);
            layouts[i].save_file(files[i].c_str());
            // Some files are also cut off at a random byte after saving, so that they are no
            // longer well-formed, and some are missing altogether.
            Any(rarity) == 0 ? fs::resize_file(files[i], Any(uint32_t(fs::file_size(files[i])))) : void();
            Any(rarity) == 0 ? void(fs::remove(files[i])) : void();
        }
    }

    const fs::path& GetPlace() const { return Place; }

private:
    static constexpr const char* Gone = "Gone"; // marks what others may still be copied from

    // Lists elements in the order of the file, parents before children. What Damage adds later is
    // not listed, so copies and new frames are not damaged in their turn.
    void Collect(pugi::xml_node parent)
    {
        for (pugi::xml_node child : parent.children())
        {
            if (child.type() == pugi::node_element)
            {
                Elements.push_back(child);
                Collect(child);
            }
        }
    }
    static void RemoveGone(pugi::xml_node parent)
    {
        for (pugi::xml_node child = parent.first_child(), next; child; child = next)
        {
            // Taken before the removal, after which the child can no longer lead to its sibling.
            next = child.next_sibling();
            child.attribute(Gone) ? void(parent.remove_child(child)) : RemoveGone(child);
        }
    }

    pugi::xml_node AnyElement() { return Elements[Any(uint32_t(Elements.size()))]; }
    // Removing first keeps the attribute from standing there twice.
    static void Set(pugi::xml_node element, const char* name, const std::string& value)
    {
        element.remove_attribute(name);
        element.append_attribute(name) = value.c_str();
    }

    // Makes one Lua statement that releases, removes, shows, hides or empties a widget, such as
    // "UIAPI.Remove(this:GetParent():Instance())". The widget can be the one whose event is
    // running, its parent, or any other.
    std::string AnyScript()
    {
        const std::string other = "UIAPI.GetElement('" + std::string(AnyElement().name()) + "')";
        const std::string widget = AnyOf({std::string("this"), std::string("this:GetParent()"), other});
        return AnyOf({"UIAPI.Release(" + widget + ":Instance())", "UIAPI.Remove(" + widget + ":Instance())",
                      widget + ":Visible(true)", widget + ":Visible(false)", widget + ":SetText('')"});
    }

    void Damage(pugi::xml_node element)
    {
        const std::string name = AnyElement().name();
        switch (Any(10))
        {
        case 0: return Set(element, Gone, "");
        case 1: return Set(element, "Type", std::string(AnyOf(UI::GUIElementTypeNames)));
        case 2: return void(element.remove_attribute("ID"));
        case 3: return void(element.set_name(name.c_str()));
        // In turn: no rectangle at all, one with its corners swapped, one far larger than the
        // screen, and one far to the right.
        case 4: return Set(element, "Rectangle", AnyOf({"", "90,90,10,10", "-9999,-9999,9999,9999", "2000,0,2100,9"}));
        // With its own name an element becomes its own template.
        case 5: return Set(element, "Template", AnyOf({std::string(element.name()), name}));
        case 6: return Set(element, AnyOf({"Modal", "UseEsc", "Phyle", "Layer", "Height"}), AnyOf({"0", "1", "-1"}));
        // The copy is made before the mark is set, so it stays when the original goes. Half of the
        // time the element has thus moved, otherwise it exists twice.
        case 7: AnyElement().append_copy(element); return Any(2) == 0 ? Set(element, Gone, "") : void();
        case 8: // in something else
        {
            pugi::xml_node frame = element.parent().insert_child_before(name.c_str(), element);
            Set(frame, "Type", AnyOf({"Window", "Container", "Tab", "TabBar", "Button"}));
            Set(frame, "Rectangle", "50,50,400,400");
            frame.append_copy(element);
            return Set(element, Gone, "");
        }
        default:
            return Set(element,
                       AnyOf({"OnClick", "OnOpen", "OnClose", "OnLoad", "OnEnter", "OnLeft", "OnHovered", "OnChange",
                              "OnUpdate", "OnTabChange", "OnSelected", "OnChecked"}),
                       AnyScript());
        }
    }

    // Comes before Place, whose path is taken from the current folder at the time it is
    // initialised.
    GameFolder Folder;
    fs::path Place = fs::current_path() / "UI";
    // Handles into the documents that the constructor holds, so they can be used only while it
    // runs.
    std::vector<pugi::xml_node> Elements;
};

// A base of its own, because bases are built in their order: the files have to be damaged before
// RandomGame is given their place.
struct Damage
{
    DamagedInterface Damaged;
};

class DamagedInterfaceTest : public Damage, public Screen, public RandomGame
{
protected:
    DamagedInterfaceTest() : RandomGame(Damaged.GetPlace())
    {
        Screen::Window.SetReceiver([this](auto... message) { Machine.OnMessage(message...); });
        EXPECT_TRUE(GraphicsManager::Instance().Init(Screen::Window));
    }

    // What the player can read in the box, or click.
    bool IsInReach(const UI::IGUIElement& part)
    {
        const UI::GUIRect place = part.GetRect();
        return part.IsOnScreen() && !part.IsTextEmpty() && part.GetFont() && !place.IsEmpty() &&
               place.CutTo(Interface.GetRect()) == place;
    }
    // Checks an open box and then may answer it. Half of the time nothing is clicked, so the box
    // can still be there in the next frame.
    void Answer()
    {
        constexpr int32_t box = 445000, words = 3;
        if (!GetMessageBox().IsVisible())
        {
            return;
        }
        EXPECT_TRUE(IsInReach(*Widget(box).GetChild(words)));
        // Throws if the damage has given the box another class, so this one widget has to keep its
        // own.
        auto& buttons = dynamic_cast<UI::GUIMessageBox&>(Widget(box));
        const UI::IGUIElement& button =
            Any(2) == 0 && buttons.GetCancelButton()->IsVisible() ? *buttons.GetCancelButton() : *buttons.GetOkButton();
        // A hidden button is accepted. A visible one has to lie within the screen, with nothing
        // above its middle that would catch the click.
        EXPECT_TRUE(!button.IsVisible() || (IsInReach(button) && Interface.HitTest(Middle(button)) == &button));
        Stay();
        Any(2) == 0 && button.IsOnScreen() ? ClickAt(Middle(button)) : void();
    }

    void Act() override
    {
        switch (Any(10))
        {
        case 0: // any window that scripts can open
            // Lua's pairs has no fixed order, so the names are sorted before one is picked. With
            // 10 windows the number 25 opens the sixth.
            LuaSystem::Instance().DoString(Format("local all = {} for name in pairs(UIShow) do table.insert(all, name) "
                                                  "end table.sort(all) UIShow[all[%u %% #all + 1]]()",
                                                  Any(1000)));
            break;
        case 1: Interface.GetChild(int32_t(Any(uint32_t(Interface.GetChildren().size()))))->SetVisible(true); break;
        case 2:
            TargetGameObjectManager::Instance().SelectNext(false);
            GameObjectManager::Instance().ForEach(GameObjectType::NPC, [this](const GameObject& npc)
                                                  { Any(5) == 0 ? NPCTalkManager::Instance().TalkTo(npc) : void(); });
            break;
        case 3: TradeManager::Instance().RequestTrade(u"Mei"); break;
        // Enough to kill the player, and so it happens in about one of a hundred frames.
        case 4: Any(10) == 0 ? World->Get<PracticeFighters>().Hurt(GetMainPlayer().GetId(), 100'000) : void(); break;
        case 5:
        case 6: PressAnyKey(); break;
        default: break;
        }
    }

    // Stops at the first failure. The cursor is set along with each click, so that both speak of
    // the same point.
    void DoAnything()
    {
        for (int frame = 0; frame < 300 && !HasFailure(); ++frame)
        {
            const UI::GUIPoint point = AnyPointOnScreen();
            Screen::Window.Cursor = {int32_t(point.X), int32_t(point.Y)};
            Any(5) == 0 ? Drag(point, AnyPointOnScreen()) : ClickAt(point);
            Act();
            Answer();
            PlayFor(FrameTime);
            Screen::Window.HandleMessages(0);
        }
    }

    // A modal screen covers the world even without a message box, so both have to be gone. Windows
    // of other classes do not count.
    bool IsWorldInReach()
    {
        return !GetMessageBox().IsVisible() && std::ranges::none_of(Interface.GetChildren(),
                                                                    [](UI::IGUIElement* window)
                                                                    {
                                                                        const auto* screen =
                                                                            UI::As<UI::GUIModalScreen>(window);
                                                                        return screen && screen->IsShown();
                                                                    });
    }
};
}

// Whatever lies over the world in the end, Escape takes it away.
TEST_F(DamagedInterfaceTest, LeavesGapsButNoDeadEnd)
{
    const EmptyOpenGl empty;
    EnterWorld();
    DoAnything();
    // The condition itself acts: each time it is asked, it revives a fallen player, presses Escape
    // once and lets a tenth of a second pass before it looks.
    PlayUntil(
        [this]
        {
            if (Machine.GetCurrentState() != &Machine.GetMainState())
            {
                return true; // he has left
            }
            GameObjectDeadHandler& dead = GameObjectDeadHandler::Instance();
            dead.HasMainPlayerFallen() ? dead.RequestRevive(ReviveMode::SafePlace) : void();
            PressKey(VK_ESCAPE);
            PlayFor(100);
            return IsWorldInReach();
        });
}
