#pragma once

#include "platform/services/JavaEntry.h"

// What the app's Java side calls in the game, by the names under which it looks for
// them. The work waits for the game's thread.
extern "C" {

void Java_com_Veltra_lib_NetworkUtility_notifySuccess(JNIEnv*, jclass, jint id);
void Java_com_Veltra_lib_NetworkUtility_notifyError(JNIEnv*, jclass, jint id, jint code);
void Java_com_Veltra_lib_NetworkUtility_notifyProgressUpdate(JNIEnv*, jclass, jint id, jfloat progress);
void Java_com_Veltra_lib_NetworkUtility_notifyLengthResolved(JNIEnv*, jclass, jint id, jint length);

void Java_com_Veltra_lib_InAppManager_notifyInAppEvent(JNIEnv*, jclass, jstring event, jstring argument);

// The game has no use for these, but the Java side fails without them.
void Java_com_Veltra_modules_NativeUtility_notifyMemoryWarning(JNIEnv*, jclass);
void Java_com_Veltra_modules_NativeUtility_notifyVolumeChanged(JNIEnv*, jclass);
void Java_com_Veltra_modules_NativeUtility_notifyUrlOpened(JNIEnv*, jclass, jstring url);
}
