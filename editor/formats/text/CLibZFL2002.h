// The content of one text library (".zfl"): a few properties and one DMX mode. Made for one conversion.
//
// Channels are numbered from 1 and kept in slots from 0. What a channel controls is its channel code: the codes 1 to 7
// and -5 to -7 are recorded in the fields from panChannel to yellowChannel, the codes 8 to 30 in the channel lists.
#pragma once

#include "editor/formats/text/Channel2002.h"

#include <QStringList>

#include <array>
#include <optional>

namespace zephora {

class CLibZFL2002
{
public:
    static constexpr int kMaxChannels = 500;
    static constexpr int kFirstListCode = 8;
    static constexpr int kLastListCode = 30;

    void reset() { *this = {}; }
    // Empties a slot and takes its channel code away.
    void resetChannel(int slot);

    // Fail on a line without "=" and on an unknown version. Unknown keys are skipped.
    bool read(const QByteArray& content);
    bool readFile(const QString& path);
    bool parseLine(const QString& line);
    // Whether the lines that were read make up a mode. An empty or cut file can be read but holds none.
    bool describesMode() const { return channelCountRead_ && channelRead_ == (channelCount > 0); }

    // These first sort the presets and drop what the format can't say, such as an incomplete colour mix.
    QStringList lines();
    std::optional<QByteArray> write();   // line ends are LF; nothing if there are unfit names
    bool writeFile(const QString& path); // CR LF; on failure the file stays as it was
    // The names with letters that the format lacks.
    QStringList unfitNames() const;

    // 0 if the channel has none.
    int channelCode(int slot) const;
    // `number` is the channel's, negated for the codes -5 to -7.
    void assignChannel(int code, int number);
    bool isInChannelList(int code, int number) const;
    // By their first DMX value; presets that start alike keep their order.
    void sortPresets();

    // Channel numbers; 0 is none.
    int panChannel = 0;
    int tiltChannel = 0;
    int panFineChannel = 0;
    int tiltFineChannel = 0;
    int cyanChannel = 0;    // negative: red
    int magentaChannel = 0; // negative: green
    int yellowChannel = 0;  // negative: blue

    int version = 5;
    int typeDraw = 0;
    int channelCount = 0;     // at most kMaxChannels
    int moving = 0;           // bits of pan and tilt: 0, 8 or 16
    int panAmplitude = 36000; // hundredths of a degree
    int tiltAmplitude = 30000;
    int beamOpening = 1600;
    int sizeDrawX = -1;
    int sizeDrawY = -1;
    int sizeDrawZ = -1;
    QString kind;
    QString object3D;
    std::array<QString, kLastListCode - kFirstListCode + 1> channelLists; // such as "|1||4|"
    std::array<zflChannel2002, kMaxChannels> channels;

private:
    void parseValue(const QString& key, const QString& value);
    void applyKindDefaults();
    void normalize();

    bool channelCountRead_ = false;
    bool channelRead_ = false;
};

} // namespace zephora
