/*
 * Adds only its type; the base's defaults make one line.
 */
#pragma once

#include "gui/widget/GUIEditBase.h"

namespace UI
{
// One line.
class GUIEdit : public GUIEditBase
{
public:
    GUIElementType GetType() const override { return GUIElementType::EditBox; }
};
}
