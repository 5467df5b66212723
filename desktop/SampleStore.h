#pragma once

// Stands in for the app's store: it asks nobody and sells everything.
namespace SampleStore {

// From now on it answers the game's calls into the Java side.
void open();

}  // namespace SampleStore
