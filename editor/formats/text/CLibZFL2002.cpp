/*
 * Holds one text library as a record of plain fields and converts it from and to lines of the form
 * key=value. Tables join each key to its field and, where there is one, to a channel code, so
 * reading, writing and the questions about channels share them. Channel numbers count from 1 and
 * slots from 0. What a channel does isn't stored with it: its number stands in a field such as
 * panChannel or in one of the channelLists. Reading sorts and fills in defaults at the end, and
 * writing normalizes first.
 */
#include "editor/formats/text/CLibZFL2002.h"

#include "editor/formats/text/Lines2002.h"
#include "editor/support/WholeFile.h"
#include "support/AnsiText.h"

#include <algorithm>

namespace zephora {
namespace {

using Record = CLibZFL2002;

constexpr int kWrittenVersion = 5;
constexpr int kFirstVersionWithSizes = 5;
// From this code on, a field may also hold the negative channel number.
constexpr int kFirstColorCode = 5;

// Fields are named by member pointers, so one row serves to read, write and search.
struct NumberKey
{
    const char* key;
    int Record::*field;
    int channelCode = 0; // for a field that holds a channel number
};

constexpr NumberKey kNumberKeys[] = {
    {"ZFLTYPEDRAW", &Record::typeDraw},         {"ZFLMOVING", &Record::moving},
    {"ZFLNBCHANNEL", &Record::channelCount},    {"ZFLX", &Record::panChannel, 1},
    {"ZFLMX", &Record::panFineChannel, 3},      {"ZFLY", &Record::tiltChannel, 2},
    {"ZFLMY", &Record::tiltFineChannel, 4},     {"ZFLCYAN", &Record::cyanChannel, 5},
    {"ZFLMAGENTA", &Record::magentaChannel, 6}, {"ZFLYELLOW", &Record::yellowChannel, 7},
    {"ZFLAMPPAN", &Record::panAmplitude},       {"ZFLAMPTILT", &Record::tiltAmplitude},
    {"ZFLOUVBEAM", &Record::beamOpening},
};

// In the order of the channel codes.
constexpr const char* kListKeys[] = {
    "ZFLTYPEDIMMER",       "ZFLTYPESHUTTER", "ZFLTYPECOLOR",    "ZFLTYPEROTCOLOR",   "ZFLTYPEGOBO",
    "ZFLTYPEROTBOGO",      "ZFLTYPEIRIS",    "ZFLTYPEZOOM",     "ZFLTYPEFROST",      "ZFLTYPEFOCUS",
    "ZFLTYPESPEED",        "ZFLTYPEROLLERX", "ZFLTYPEROLLERY",  "ZFLTYPEGOBOINDEX",  "ZFLTYPEGOBOSHAKE",
    "ZFLTYPEGOBOWHEELROT", "ZFLTYPEPRISM",   "ZFLTYPEPRISMROT", "ZFLTYPEPRISMINDEX", "ZFLTYPELAMP",
    "ZFLTYPEFILTER",       "ZFLTYPESMOKE",   "ZFLTYPEWHITE",
};

// A channel that is in several lists belongs to the first of these. Prism index (26) goes before prism rotation.
constexpr int kListPrecedence[] = {8,  9,  10, 11, 12, 13, 14, 15, 16, 17, 18, 19,
                                   20, 21, 22, 23, 24, 26, 25, 27, 28, 29, 30};

// Has to hold before a code is used as an index into channelLists, where kFirstListCode is at 0.
bool isListCode(int code)
{
    return code >= Record::kFirstListCode && code <= Record::kLastListCode;
}

QString listEntry(int number)
{
    // The bars on both sides keep numbers apart: "|1|" isn't found in "|12|". Entries are simply
    // joined, as in "|1||12|".
    return '|' + QString::number(number) + '|';
}

void replaceNegative(int& value, int fallback)
{
    if (value < 0) value = fallback;
}

} // namespace

void CLibZFL2002::resetChannel(int slot)
{
    channels.at(slot) = {};
    // Code 0 belongs to no field or list, so the number is taken out of all of them.
    assignChannel(0, slot + 1);
}

bool CLibZFL2002::read(const QByteArray& content)
{
    reset();
    // A film that was dropped on the window would take many seconds.
    constexpr int kMostLines = 10 * kMaxChannels;
    if (content.count('\n') > kMostLines) return false;
    for (const QString& line : unscrambleLines2002(content))
        if (!parseLine(line)) return false;
    // Both steps need all lines: sorting goes by the channel count, and the defaults by the kind,
    // whose line may come after the values.
    sortPresets();
    applyKindDefaults();
    return true;
}

bool CLibZFL2002::readFile(const QString& path)
{
    // Done here as well, so that an unreadable file doesn't leave the former record in place.
    reset();
    const std::optional<QByteArray> content = readFileContent(path);
    return content && read(*content);
}

bool CLibZFL2002::parseLine(const QString& line)
{
    const std::optional<Line2002> parts = splitLine2002(line, version);
    // An unknown key is passed over, but a line that can't be split ends the reading.
    if (parts) parseValue(parts->key, parts->value);
    return parts.has_value();
}

void CLibZFL2002::parseValue(const QString& key, const QString& value)
{
    if (key.startsWith(QLatin1String("ZFLCH"))) {
        // "ZFLCH012" gives 12, which is slot 11. Numbers outside the range are dropped before they
        // can become an index.
        const int number = leadingInteger(key.right(3));
        if (number < 1 || number > kMaxChannels) return;
        channels[number - 1] = parseChannel2002(value);
        channelRead_ = true;
    } else if (key == QLatin1String("ZFLTYPE")) {
        // An unknown kind leaves the field as it was.
        if (isKind2002(value)) kind = value;
    } else if (key == QLatin1String("ZFL3DOBJECT")) {
        object3D = value;
    } else if (key == QLatin1String("ZFLNBCHANNEL")) {
        // The count bounds the loops over channels, so it must not exceed their number. As this
        // key is caught here, its row in kNumberKeys serves only for writing.
        channelCount = std::clamp(leadingInteger(value), 0, kMaxChannels);
        channelCountRead_ = true;
    } else if (key == QLatin1String("ZFLTYPESIZEDRAW")) {
        for (const auto& [tag, size] : {std::pair("X", &sizeDrawX), {"Y", &sizeDrawY}, {"Z", &sizeDrawZ}}) {
            // Older versions get -1 for all three sizes, whatever the line says.
            if (version < kFirstVersionWithSizes)
                *size = -1;
            else
                readTaggedValue(value, tag, *size);
        }
    } else {
        for (const NumberKey& number : kNumberKeys)
            if (key == QLatin1String(number.key)) this->*number.field = leadingInteger(value);
        for (size_t i = 0; i < channelLists.size(); ++i)
            if (key == QLatin1String(kListKeys[i])) channelLists[i] = value;
    }
}

void CLibZFL2002::applyKindDefaults()
{
    const bool isHead = kind == "LYRE";
    if (isHead || kind == "SCAN") {
        // Only a negative value is replaced; 0 is kept.
        replaceNegative(panAmplitude, isHead ? 36000 : 17000);
        replaceNegative(tiltAmplitude, isHead ? 30000 : 11000);
    } else {
        // Other kinds lose even an amplitude that was read.
        panAmplitude = -1;
        tiltAmplitude = -1;
    }
    replaceNegative(beamOpening, 1600);
    // Comes after the default, so these kinds end with -1 in any case.
    if (kind == "PANEL" || kind == "OBJECT" || kind == "LASER") beamOpening = -1;
}

// Makes the fields agree with each other before they are written. It changes the record, so
// lines() and the functions that write aren't const.
void CLibZFL2002::normalize()
{
    sortPresets();
    // A fine channel means nothing without its coarse one, and it has to go before moving is
    // worked out from it.
    if (panChannel == 0) panFineChannel = 0;
    if (tiltChannel == 0) tiltFineChannel = 0;
    const auto isChannel = [this](int number) { return number >= 1 && number <= channelCount; };
    if (kind.isEmpty() || (panChannel == 0 && tiltChannel == 0))
        moving = 0;
    else if (isChannel(panFineChannel) || isChannel(tiltFineChannel))
        moving = 16;
    else if (panFineChannel == 0 && tiltFineChannel == 0)
        moving = 8;
    // Colour mixing is kept with all three channels or not at all: 5, 6 and 0 become 0, 0 and 0.
    if (cyanChannel == 0 || magentaChannel == 0 || yellowChannel == 0) cyanChannel = magentaChannel = yellowChannel = 0;
}

QStringList CLibZFL2002::lines()
{
    normalize();
    QStringList lines;
    const auto addText = [&lines](const QString& key, const QString& value) { lines += key + '=' + value; };
    // Looks up the key that belongs to each field, so the caller sets the order of the lines and
    // the table their names.
    const auto addNumbers = [&](std::initializer_list<int Record::*> fields) {
        for (const auto field : fields)
            for (const NumberKey& number : kNumberKeys)
                if (number.field == field) addText(number.key, QString::number(this->*field));
    };

    // The version is a constant, not the one that was read, because the lines are written in the
    // form of that version, sizes included.
    addText("ZFLVERSION", QString::number(kWrittenVersion));
    if (isKind2002(kind)) addText("ZFLTYPE", kind);
    addText("ZFL3DOBJECT", object3D);
    addNumbers({&Record::typeDraw});
    addText("ZFLTYPESIZEDRAW", QString("X=%1|Y=%2|Z=%3").arg(sizeDrawX).arg(sizeDrawY).arg(sizeDrawZ));
    addNumbers({&Record::moving, &Record::channelCount});
    // With moving at 0 no pan or tilt line is written, and with 8 no fine one.
    if (moving == 8) addNumbers({&Record::panChannel, &Record::tiltChannel});
    if (moving == 16)
        addNumbers({&Record::panChannel, &Record::panFineChannel, &Record::tiltChannel, &Record::tiltFineChannel});
    addNumbers({&Record::cyanChannel, &Record::magentaChannel, &Record::yellowChannel});
    for (size_t i = 0; i < channelLists.size(); ++i)
        addText(kListKeys[i], channelLists[i]);
    addNumbers({&Record::panAmplitude, &Record::tiltAmplitude, &Record::beamOpening});
    // Three digits, as parseValue() takes the number from the last three characters of the key.
    for (int slot = 0; slot < channelCount; ++slot)
        addText(QString::asprintf("ZFLCH%03d", slot + 1), formatChannel2002(channels.at(slot)));
    return lines;
}

std::optional<QByteArray> CLibZFL2002::write()
{
    return scrambleLines2002(lines());
}

bool CLibZFL2002::writeFile(const QString& path)
{
    std::optional<QByteArray> content = write();
    // Only the file gets CR LF; write() itself returns LF. If the lines can't be written, the file
    // isn't touched.
    return content && replaceFileContent(path, content->replace('\n', "\r\n"));
}

QStringList CLibZFL2002::unfitNames() const
{
    QStringList names;
    const auto check = [&names](const QString& name) {
        // A name is unfit if toAnsi() gives nothing for it, and it is listed once however often it
        // occurs.
        if (!toAnsi(name) && !names.contains(name)) names += name;
    };
    check(object3D);
    for (int slot = 0; slot < channelCount; ++slot) {
        check(channels.at(slot).name);
        for (const zflPreset2002& preset : channels.at(slot).presets) {
            check(preset.name);
            check(preset.icon);
        }
    }
    return names;
}

// Finds the function of a channel by searching for its number, first in the fields and then in the
// lists. For slot 3 a cyanChannel of 4 gives 5, and one of -4 gives -5. A channel found nowhere
// has code 0.
int CLibZFL2002::channelCode(int slot) const
{
    const int number = slot + 1;
    for (const NumberKey& key : kNumberKeys) {
        if (key.channelCode != 0 && this->*key.field == number) return key.channelCode;
        if (key.channelCode >= kFirstColorCode && this->*key.field == -number) return -key.channelCode;
    }
    for (const int code : kListPrecedence)
        if (isInChannelList(code, number)) return code;
    return 0;
}

// Moves a channel to another function. The field of the new code takes the number, and other
// fields that held it are set to 0, so no two fields share a channel.
void CLibZFL2002::assignChannel(int code, int number)
{
    for (const NumberKey& key : kNumberKeys) {
        // These fields hold no channel number. Without this line, code 0 would match them, and a
        // value that happens to equal the number would be cleared.
        if (key.channelCode == 0) continue;
        int& field = this->*key.field;
        if (code == key.channelCode || (key.channelCode >= kFirstColorCode && code == -key.channelCode))
            field = number;
        else if (field == number || field == -number)
            field = 0;
    }
    const QString entry = listEntry(number);
    if (!isListCode(code)) {
        for (QString& list : channelLists)
            list.remove(entry);
    } else if (!isInChannelList(code, number)) {
        channelLists[code - kFirstListCode] += entry;
    }
}

bool CLibZFL2002::isInChannelList(int code, int number) const
{
    if (!isListCode(code)) return false;
    const QString& list = channelLists[code - kFirstListCode];
    return !list.isEmpty() && list.contains(listEntry(number));
}

void CLibZFL2002::sortPresets()
{
    for (int slot = 0; slot < channelCount; ++slot) {
        QVector<zflPreset2002>& presets = channels.at(slot).presets;
        // Stable, so presets with the same start keep their order.
        std::stable_sort(presets.begin(), presets.end(),
                         [](const zflPreset2002& a, const zflPreset2002& b) { return a.dmxStart < b.dmxStart; });
    }
}

} // namespace zephora
