// One band of DMX levels of a library channel and what it does there: a colour of a wheel, a gobo, a range of strobe
// speeds, the open position of a shutter. Owned by the channel whose list holds it; a record that the show, the views
// and the widgets read. Its learned command changes in the GUI thread with the playback mutex held.
#pragma once

#include "Core/library/SplitColor.h"
#include "Core/show/CControlMessage.h"

#include <QImage>
#include <QString>

#include <memory>

class CZFLChannel;
class QXmlStreamReader;
class QXmlStreamWriter;

class CZFLPreset
{
public:
    // The numbers that library files store.
    enum Type {
        NoFunction = 0,
        Color = 1,
        TwoColors = 2,
        ColorWheelRotation = 3,
        Dimmer = 4,
        FixedDimmer = 5,
        DimmerPulse = 6,
        Gobo = 7,
        GoboRotation = 8,
        GoboIndex = 9,
        GoboShake = 10,
        GoboWheelRotation = 11,
        Iris = 12,
        FixedIris = 13,
        IrisPulse = 14,
        Zoom = 15,
        FixedZoom = 16,
        LampOn = 17,
        LampOff = 18,
        ShutterOpen = 19,
        ShutterClosed = 20,
        Strobe = 21,
        StrobeFlash = 22,
        BlackoutWhileMoving = 23,
        Focus = 24,
        FixedFocus = 25,
        Frost = 26,
        FixedFrost = 27,
        Speed = 28,
        SpeedTracking = 29,
        FixedSpeed = 30,
        Prism = 31,
        PrismRotation = 32,
        PrismIndex = 33,
        Filter = 34,
        FixedFilter = 35,
        Roller = 36,
        Smoke = 37,
        FixedSmoke = 38,
        FrostPulse = 39,
        RotationOff = 40,
        Reset = 41,
        StrobeOff = 42
    };

    // The preset of a channel that simply dims, and the one of a colour channel that goes from one colour to another.
    static std::unique_ptr<CZFLPreset> CreateDimmerPreset();
    static std::unique_ptr<CZFLPreset> CreateColorPreset(const QString& name, const QColor& atMaximum,
                                                         const QColor& atMinimum);

    bool ContainsLevel(int level) const { return dmxStart <= level && level <= dmxEnd; }
    // Whether the preset shows a proportional level inside its band.
    bool HasLevel() const { return showDimmer && dmxStart < dmxEnd; }
    // Where a level lies in the band, in percent; for presets that have a level.
    int GetPercent(int level) const;
    // Whether the preset is drawn as its colour, or as the two between which a wheel stands.
    bool IsColor() const { return type == Color || type == TwoColors; }
    SplitColor GetColors() const { return {color, type == TwoColors ? color2 : color}; }
    // Whether presets of this type can be the one that a channel opens with.
    bool CanBeDefault() const;

    // The picture that a beam shows (gobos), at most 45 x 45 pixels; a white one where there is none.
    QImage GetEvgImage() const;
    // The picture of buttons and lists, in the size of its file; null where there is none.
    QImage GetIcoImage() const;

    // Reads the reader's current <ZFLPRESET>; writes one.
    void ReadXml(const QXmlStreamReader& reader);
    void WriteXml(QXmlStreamWriter& writer) const;

    int type = NoFunction;
    QString name;
    QString icon;     // path of the pictures in the library tree, without extension
    int position = 0; // in its list

    quint8 dmxStart = 0;
    quint8 dmxEnd = 0;
    quint8 dmxDefault = 0; // the level that is sent when the preset is chosen
    bool isDefault = false;
    bool showDimmer = false;

    QColor color = Qt::white;
    QColor color2 = Qt::white;

    // The parameter at the start and at the end of the band: a percentage for levels, tenths of a hertz for rates.
    int paramMin = 0;
    int paramMax = 0;

    // Of gobos, prisms and effects. The program only carries them from the library into its shows.
    quint8 levelMin = 0;
    quint8 levelMax = 255;
    bool effect = false;
    bool random = false;
    bool priority = false;
    int prismType = 0;
    bool rotary = false;
    bool shake = false;
    bool selfRotary = false;
    bool indexed = false;

    QString id;
    CControlMessage shortcut; // the learned command; null when there is none

    // The channel that the preset drives, by its place in the mode; -1 for none.
    int target = -1;
    // Set when the fixture builds its beams: the channel at `target`, and the fine byte of the preset's own channel.
    CZFLChannel* targetChannel = nullptr;
    CZFLChannel* fineChannel = nullptr;
};
