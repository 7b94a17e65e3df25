/*
 * Declares the makers of five animals, each returned as a Creature.
 */
#pragma once

#include "practice/art/people/Acting.h"
#include "practice/art/people/Creature.h"

using Animal = Creature;
Animal MakeWolf();
Animal MakeFox();
Animal MakeHorse();
Animal MakeBoar();
Animal MakeDragon();
