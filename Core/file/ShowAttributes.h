// The format of attribute values in show files. Numbers and texts are as in fixture libraries; this adds addresses,
// channel shortcuts, and byte arrays, which are compressed and written in hexadecimal.
#pragma once

#include "Core/library/ZflAttributes.h"
#include "Core/patch/CDmxAddr.h"
#include "Core/show/ORVTime.h"

#include <QByteArray>
#include <QPoint>
#include <QXmlStreamReader>

#include <string_view>

class CControlMessage;
class CPatchChannel;

// The compressed form has no end mark, as after a flush.
QByteArray deflateShowData(const QByteArray& data);
// At most 32,768 bytes; of a damaged value, what comes before the damage.
QByteArray inflateShowData(const QByteArray& data);
// Both forms, as they stand in attributes.
QByteArray showDataText(const uchar* data, int size);
QByteArray showDataFromText(std::string_view text);

// Whether the text that was read is broken or ends too soon. The log tells where.
bool hasDamage(const QXmlStreamReader& xml);

class ShowReader : public ZflReader
{
public:
    // The element that the reader stands on.
    explicit ShowReader(const QXmlStreamReader& xml) : ZflReader(xml.attributes()) {}

    // An address out of range is replaced by one that no show has.
    CDmxAddr address() const { return address(number("ADDRESS"), number("UNIVERS")); }
    static CDmxAddr address(int address, int universe);
    // A time in ticks, kept between 0 and the longest duration.
    ORVTime time(const char* name) const;
    // Returns (0, 0), which means "not placed", for a position that is far beyond any screen.
    QPoint position() const;
    // Messages that the element doesn't name stay as they are.
    void shortcuts(CControlMessage& key, CControlMessage& midi, CControlMessage& remote) const;

    QByteArray bytes(const QString& name) const;
    // One run of bytes a universe; how many the element has, counted up to the limit.
    int countUniverses(int limit) const;
    QByteArray universe(int universe) const { return bytes(universeName(universe)); }
    // The same in older files: levels in decimal digits between commas. Empty when the element has none.
    QByteArray decimalUniverse(int universe) const;

    static QString universeName(int universe) { return QStringLiteral("UNIVERSC_") + QString::number(universe); }
};

class ShowWriter : public ZflWriter
{
public:
    using ZflWriter::ZflWriter;

    void address(const CDmxAddr& address) const;
    void position(const QPoint& position) const;
    // Leaves out what is empty, and keys that XML has no character for.
    void shortcut(const QString& text) const;
    // The CHANNEL element, where the channel has learned something.
    void channel(const CPatchChannel& channel) const;
    void bytes(const QString& name, const QByteArray& data) const;
    void universe(int universe, const uchar* levels) const;
};
