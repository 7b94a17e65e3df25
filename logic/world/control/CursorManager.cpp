/*
 * Chooses one cursor per frame from the state of the other managers, and hands its shape to the
 * window when it differs from the one shown. The shapes are loaded once, in the constructor.
 * GameCursor's values index both the file names and the shapes, so the three must keep one order.
 */
#include "logic/world/control/CursorManager.h"

#include "core/config/ClientConfig.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/Output.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/control/PickMode.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/object/FightRules.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Files.h"
#include "Show/asset/CursorFile.h"
#include "Show/GraphicsManager.h"

namespace
{
constexpr const char* FileNames[GameCursorCount] = {"Normal.cur",    "Attack.cur",    "pick.ani",
                                                    "Gather.cur",    "npcdialog.ani", "Unarrive.cur",
                                                    "stillmove.ani", "hyperlink.cur", "Trade.cur"};

std::shared_ptr<const CursorShape> Load(const std::string& file)
{
    // A file that cannot be read or understood costs a log line and leaves null, for which Show
    // takes the normal shape.
    const std::optional<std::vector<std::byte>> bytes = Files::Read(file);
    std::optional<CursorShape> shape = bytes ? ReadCursorFile(*bytes) : std::nullopt;
    if (!shape)
    {
        LogSys("no cursor %s", file.c_str());
        return nullptr;
    }
    return std::make_shared<const CursorShape>(std::move(*shape));
}

GameCursor GetCursorFor(const GameObject& object)
{
    switch (object.GetType())
    {
    case GameObjectType::NPC: return GameCursor::Talk;
    case GameObjectType::DropObject: return GameCursor::PickUp;
    default: return CanAttack(object) ? GameCursor::Attack : GameCursor::Normal;
    }
}

GameCursor GetCursorOver(const UI::IGUIElement& widget)
{
    // A widget that lies directly in a rich text counts as a link; one without a parent does not.
    const UI::IGUIElement* text = widget.GetParent();
    const bool isLink = text && text->GetType() == UI::GUIElementType::RichText;
    return isLink ? GameCursor::Link : GameCursor::Normal;
}

GameCursor ChooseCursor()
{
    // The first that applies wins: a widget hides the world below it, and walking after the cursor
    // hides the objects.
    if (PickMode::Instance().IsOn())
    {
        return PickMode::Instance().GetCursor();
    }
    if (UI::GUIManager::Instance().IsMouseOverGUI())
    {
        return GetCursorOver(*UI::GUIManager::Instance().GetHoverElement());
    }
    if (ObjectWalk::Instance().IsStillMoveActive())
    {
        return GameCursor::StillMove;
    }
    const uint32_t below = TargetGameObjectManager::Instance().GetPickedObjectID();
    const GameObject* object = GameObjectManager::Instance().FindObject(below);
    return object ? GetCursorFor(*object) : GameCursor::Normal;
}
}

CursorManager::CursorManager()
{
    const std::string folder = ClientConfig::Instance().GetPublicModPath();
    std::ranges::transform(FileNames, Shapes.begin(), [&](const char* file) { return Load(folder + file); });
}

void CursorManager::Update()
{
    if (const GameCursor cursor = ChooseCursor(); cursor != Shown)
    {
        Show(cursor);
    }
}

void CursorManager::Release()
{
    // Lets go of the functions that the mode holds.
    PickMode::Instance().End();
    Show(GameCursor::Normal);
}

glm::vec3 CursorManager::GetMouseWorldPos() const
{
    return GraphicsManager::Instance().ScreenToWorld(GetMousePos());
}

void CursorManager::Show(GameCursor cursor)
{
    // Noted even when there is no window, so Update does not try again in each frame.
    Shown = cursor;
    PrintLine("cursor: %s", FileNames[size_t(cursor)]);
    if (Window* window = GameWindow::Get())
    {
        const auto& shape = Shapes[size_t(cursor)];
        window->SetCursor(shape ? shape : Shapes[size_t(GameCursor::Normal)]);
    }
}
