#pragma once

#include "practice/art/sound/Score.h"

Tune GetMorningByTheWater(); // for the login
Tune GetOverTheMeadow();
