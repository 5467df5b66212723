#pragma once

#include <string>

// How a sign-in at an outside service ends for the game, which has waited for it.
namespace SignIn {

// The title, if it still shows, lets the player start.
void succeed();
// The player chooses again how to sign in.
void fail(const std::string& reason);
// With the reason that the game itself has for it.
void fail();

bool isTitleShowing();

}  // namespace SignIn
