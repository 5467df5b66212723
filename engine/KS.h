#pragma once

// The native side of the app's Java utilities.
namespace KS {

// 0 without a network, else a number that differs from one kind of network to the next.
int isConnected();

}  // namespace KS
