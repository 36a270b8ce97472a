// Whether dimmers scale a channel: the tick "Dimmer" in the list of the patch.
#pragma once

class CORVShow;
class CPatchChannel;

// Counts in the steps that are recorded already, too. With the playback mutex held.
void setIntensityChannel(CORVShow& show, CPatchChannel& channel, bool isIntensity);
