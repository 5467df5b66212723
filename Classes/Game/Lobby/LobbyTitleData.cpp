/*
 * Each of these title steps just hands over to another state or method, with no drawing, checking
 * or downloading in its own body.
 */
#include "Classes/Game/Lobby/LobbyTitle.h"

void LobbyTitle::drawCheckData() { subState = TITLE_CHECK_VERSION; }

void LobbyTitle::drawCheckResFile() { showSignIn(); }

void LobbyTitle::doButtonDownloadDataFile() { setState(TITLE_DOWNLOAD); }

void LobbyTitle::drawDownloadPopup() { setState(TITLE_ROAD); }

void LobbyTitle::doButtonGoDownload() { setState(TITLE_DOWNLOAD); }

void LobbyTitle::doButtonCacelDownload() { setState(TITLE_ROAD); }

void LobbyTitle::drawStateDownloadFiles() { setState(TITLE_ROAD); }
