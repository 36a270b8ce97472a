// One type of lighting fixture as the fixture library describes it: its properties, its modes with their channels, and
// its beams. The show keeps one for every library file and mode in use and gives each patched fixture a pointer to it;
// lists read one quickly, to show the modes, and throw it away. Built by one thread, then read by all; only the current
// mode and the learned commands change, with the playback mutex held.
#pragma once

#include "Core/library/CZFLBeam.h"
#include "Core/library/CZFLFixtureMode.h"
#include "Core/show/CControlMessage.h"

#include <QColor>
#include <QString>

#include <memory>
#include <vector>

class QXmlStreamReader;
class QXmlStreamWriter;
enum class ZflColorOrder;

class CZFLFixture
{
public:
    enum Type {
        Head = 0,
        Scanner = 1,
        Conventional = 2,
        Led = 3,
        ColorScroller = 4,
        MultiBeam = 5,
        Panel = 6,
        ColoredObject = 7,
        Laser = 8,
        Other = 9
    };

    // What the library tells about the lamp itself, under the names that LibraryAttributes knows. Unknown sizes and
    // powers are -1.
    struct Properties
    {
        int fixtureFamily = 0;
        int fixtureType = Head;
        int sizeX = -1;
        int sizeY = -1;
        int sizeZ = -1;
        int weight = -1;
        int beamOpening = 16;
        int beamOpening2 = 60;
        int panAmplitude = 360; // degrees
        int tiltAmplitude = 220;
        int panTime = 0;
        int tiltTime = 0;
        quint8 panCenter = 127;
        quint8 tiltCenter = 127;
        int lampPower = -1;
        int lampLife = -1;
        int lampTemperature = 7000;
        QString lampType;
        QString lampReference;
        int beamType = 0;
        QString icon;
        QString object3DFile = QStringLiteral("Heads\\Head.x1");
        QColor color = Qt::white;
        QString rdmManufacturerName;
        int rdmManufacturerId = 0;
        QString rdmFixtureName;
        int rdmFixtureId = 0;
        int typeDraw = -1;
    };

    // An empty fixture, to be filled by ReadXml.
    CZFLFixture();
    // Reads a library file. One that can't be read or isn't whole gives a fixture without modes. A quick read knows the
    // properties, the modes and how many channels they have, and nothing of the channels and beams.
    explicit CZFLFixture(const QString& filePath, bool quick = false);
    ~CZFLFixture();
    CZFLFixture(const CZFLFixture&) = delete;
    CZFLFixture& operator=(const CZFLFixture&) = delete;

    // The path of the file below the library folder ("Generic/Dimmer.zfl2"), by which shows know the fixture.
    const QString& GetPath() const { return path_; }
    // What people call it: the file's name without folder and extension, in lower case.
    QString GetName() const { return GetName(path_); }
    static QString GetName(const QString& path);

    const Properties& GetProperties() const { return properties_; }
    // One of Type; a file may hold other numbers.
    int GetType() const { return properties_.fixtureType; }

    // Modes are named by their place in the list; -1 is the current one.
    int GetNbMode() const { return static_cast<int>(modes_.size()); }
    int GetCurrentMode() const { return currentMode_; }
    // Takes on a mode and builds the beams from its channels.
    void SetMode(int mode);
    CZFLFixtureMode* GetMode(int mode = -1) const;
    int GetNbChannel(int mode = -1) const;
    CZFLChannel* GetChannel(int i, int mode = -1) const;
    // Whether this very channel, not just one of its type, belongs to the mode.
    bool ModeHasChannel(const CZFLChannel* channel, int mode = -1) const;

    // Beams of the current mode. There is at least one once the fixture is read.
    int GetNbBeam() const { return static_cast<int>(beams_.size()); }
    const CZFLBeam& GetBeam(int beam) const { return beams_[static_cast<size_t>(beam)]; }
    const CZFLBeam::PanTilt& GetBeamPanTilt(int beam) const { return GetBeam(beam).GetPanTilt(); }
    const CZFLBeam::ColorChannels& GetBeamColorChannels(int beam) const { return GetBeam(beam).GetColorChannels(); }
    CZFLChannel* GetBeamDimmerChannel(int beam) const { return GetBeam(beam).GetDimmerChannel(); }
    bool BeamHasPanTilt(int beam) const { return GetBeam(beam).HasPanTilt(); }
    bool BeamHasColor(int beam) const { return GetBeam(beam).HasColor(); }
    bool BeamHasDimmer(int beam) const { return GetBeam(beam).HasDimmer(); }

    // The same library file in the same mode, by which show files tell their fixture types apart.
    bool IsSame(const CZFLFixture& other) const;
    // Whether both were read from the same description, whatever commands were learned since.
    bool HasSameContent(const CZFLFixture& other) const;
    // The fixture as a show file returns it: only the current mode.
    std::unique_ptr<CZFLFixture> CopyForShow() const;

    // Learned commands of the remote-control app for pan and tilt, and for the colour mixing.
    const CControlMessage& GetPanTiltShortcut() const { return panTiltShortcut_; }
    const CControlMessage& GetColorShortcut() const { return colorShortcut_; }
    CControlMessage& GetPanTiltShortcut() { return panTiltShortcut_; }
    CControlMessage& GetColorShortcut() { return colorShortcut_; }
    void SetPanTiltShortcut(const CControlMessage& message) { panTiltShortcut_.set(message); }
    void SetColorShortcut(const CControlMessage& message) { colorShortcut_.set(message); }

    // The copy of the fixture in a show file: a <ZFLLIBRARY> with only the current mode. The reader must be at its
    // start element and is left at its end element.
    void ReadXml(QXmlStreamReader& reader, bool quick = false);
    void WriteXml(QXmlStreamWriter& writer) const;

private:
    // Reads the reader's current child of <ZFLLIBRARY>. After the last one the beams are completed.
    void ReadPart(QXmlStreamReader& reader, ZflColorOrder order, bool quick);
    void CompleteBeams(bool quick);
    void ReadProperties(QXmlStreamReader& reader, ZflColorOrder order);
    void ReadModes(QXmlStreamReader& reader, bool quick);
    void WriteProperties(QXmlStreamWriter& writer) const;
    void WriteModes(QXmlStreamWriter& writer) const;
    QString GetInlineText() const;
    void ForgetCommands();
    void JoinEmitters();
    void BuildBeams();

    QString path_;
    Properties properties_;
    std::vector<std::unique_ptr<CZFLFixtureMode>> modes_;
    std::vector<CZFLBeam> beams_;
    int currentMode_ = 0;
    CControlMessage panTiltShortcut_;
    CControlMessage colorShortcut_;
};
