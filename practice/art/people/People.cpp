#include "practice/art/people/People.h"

#include "practice/art/people/Roles.h"

void WritePeople(const std::filesystem::path&) {}
