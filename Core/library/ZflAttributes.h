// How values stand in the attributes of fixture libraries: what LibraryAttributes reads and writes them with. Missing
// and broken values read as 0 or empty: a library is never refused for one.
#pragma once

#include <QColor>
#include <QString>
#include <QXmlStreamReader>

class CControlMessage;
class QXmlStreamWriter;

// Calls `read` at the start of each child of that name. It reads up to the child's end.
template <typename Read>
void readChildren(QXmlStreamReader& reader, const char* name, Read read)
{
    while (reader.readNextStartElement()) {
        if (reader.name() == QLatin1String(name))
            read();
        else
            reader.skipCurrentElement();
    }
}

// Channel and preset colours have red in the low byte. The colour of a fixture's body has it in the high one in shows.
enum class ZflColorOrder { RedLow, RedHigh };

class ZflReader
{
public:
    static constexpr bool kInEditor = false;

    explicit ZflReader(const QXmlStreamAttributes& attributes, ZflColorOrder order = ZflColorOrder::RedLow)
        : attributes_(attributes), order_(order)
    {
    }

    void operator()(const char* name, int& value) const { value = number(name); }
    void operator()(const char* name, quint8& value) const { value = static_cast<quint8>(number(name)); }
    void operator()(const char* name, bool& value) const { value = number(name) != 0; }
    void operator()(const char* name, QString& value) const;
    void operator()(const char* name, QColor& value) const;
    // A learned command from any source. Without one the message is unchanged.
    void operator()(const char* name, CControlMessage& value) const;
    // An index that keeps its value where the attribute is missing.
    void index(const char* name, int& value) const;

    int number(const char* name) const;
    double real(const char* name) const;

protected:
    const QXmlStreamAttributes& attributes() const { return attributes_; }

private:
    QXmlStreamAttributes attributes_;
    ZflColorOrder order_;
};

class ZflWriter
{
public:
    static constexpr bool kInEditor = false;

    explicit ZflWriter(QXmlStreamWriter& writer, ZflColorOrder order = ZflColorOrder::RedLow)
        : writer_(writer), order_(order)
    {
    }

    void operator()(const char* name, int value) const;
    void operator()(const char* name, const QString& value) const;
    void operator()(const char* name, const QColor& value) const;
    // Writes nothing for a message that holds no command, and for an index of -1.
    void operator()(const char* name, const CControlMessage& value) const;
    void index(const char* name, int value) const;

protected:
    QXmlStreamWriter& writer() const { return writer_; }

private:
    QXmlStreamWriter& writer_;
    ZflColorOrder order_;
};
