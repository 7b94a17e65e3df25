#pragma once

#include "practice/art/sound/Score.h"

Tune GetMorningByTheWater(); // for the login
Tune GetOverTheMeadow();
Tune GetAcrossTheLake(); // for the shore
Tune GetBelowTheHill();  // for the cave
