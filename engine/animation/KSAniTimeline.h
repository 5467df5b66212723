#pragma once

#include "engine/animation/KSAnimationInfo.h"

struct KSDrawSettings;

// Rows that interpolate their objects between key frames by time.
namespace KSAniTimeline {

int timeInLoop(const KSSubAnimation& row, int playedMs);

// -1 for a timeline without length: it shows its first frame.
int findKeyFrame(const KSSubAnimation& row, int playedMs);

// Works out what the objects of a key frame look like at a time within the loop.
void preCalLinkedAllObj(FRAMEINFO& frame, int timeMs, const KSDrawSettings& draw);

}  // namespace KSAniTimeline
