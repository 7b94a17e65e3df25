#pragma once

#include "practice/server/Field.h"
#include "practice/server/Login.h"

// Teaches the server to play the practice world. It keeps the field, which the caller may have a hand in.
std::shared_ptr<PracticeField> ServeWorld(PracticeServer& server, LoginAnswers answers = {});
