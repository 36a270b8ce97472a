// The commands that change the channels of the strip's current mode: its menus, drops and keys. Each tells the strip
// when it is done. Made on the stack for one command.
#pragma once

#include <QPoint>

namespace zephora {

class CChannel;
class CDrawChannels;
class CMode;
class CommandMenu;
class CLibZFL;
struct ChannelTemplate;

class ChannelCommands
{
public:
    explicit ChannelCommands(CDrawChannels& strip);

    void showChannelMenu(const QPoint& globalPoint, int index);
    void showAreaMenu(const QPoint& globalPoint);

    // Inserts the one to three channels that a template stands for.
    void insertTemplate(const ChannelTemplate& row, int position);
    // Inserts a copy of the copied channel behind the one at `after`, or at the end for -1.
    void pasteChannel(int after);
    void deleteChannel(int index);
    void moveChannel(int from, int to);
    void toggleFine(int index);
    void toggleTwoPresets(CChannel& channel);

    // These ask the user.
    void modifyChannel(CChannel& channel);
    void editTwoPresets(CChannel& channel);
    void editWhiteAmber(CChannel& channel);
    void editChannelBeams(CChannel& channel);

private:
    void addPasteEntry(CommandMenu& menu, int after);
    void addCoarseChannelEntries(CommandMenu& menu, int index);

    CDrawChannels& strip_;
    CMode& mode_;
    CLibZFL& fixture_;
};

} // namespace zephora
