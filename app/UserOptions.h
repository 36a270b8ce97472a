// What the user has chosen in the View and User options menus. The main window reads them from the settings file at
// its start and writes them back when it closes; controls and views read them here. GUI thread only.
#pragma once

struct UserOptions
{
    enum LevelDisplay { Percent = 0, DmxValue = 1, NoValue = 2 };
    enum KeyPriority { ScenesFirst = 0, ChannelsFirst = 1 };
    enum TriggerLabel { Keys = 0, Port = 1, Midi = 2 };

    bool StartWithLastShow = false;
    int DisplayDmxMode = DmxValue;
    // Carried from the settings file and back; no menu changes them.
    bool StaticFader = false;
    bool ColorFader = true;
    // Which merge modes a channel's out-mode button offers.
    bool LTP = true;
    bool HTP = true;
    int KeyboardPriority = ScenesFirst;
    int TriggerDisplay = Keys;

    static UserOptions& current()
    {
        static UserOptions options;
        return options;
    }
};
