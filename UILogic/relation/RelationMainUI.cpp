#include "UILogic/relation/RelationMainUI.h"

void RelationMainUI::SetUp() {}
