#pragma once

#include <cstdint>

class GameObject;

// What good and bad states an object is in, and what they do to it.
class StatusManager
{
public:
    explicit StatusManager(GameObject& owner) : Owner(owner) {}

    // Restrictions of the player; others have none.
    bool CannotAct() const { return false; }
    bool CannotUseSkills() const { return false; }

    void ClearAllStatus() {}

private:
    [[maybe_unused]] GameObject& Owner;
};
