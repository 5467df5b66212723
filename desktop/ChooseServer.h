#pragma once

#include <memory>

#include "desktop/Options.h"
#include "desktop/SampleServer.h"

// Tells the game, through its settings, where it logs in: at the server that the options
// name, or else at the sample's, which is then started and returned.
std::unique_ptr<SampleServer> chooseServer(const Options& options);
