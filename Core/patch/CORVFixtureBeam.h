// One beam of a patched fixture: dimmer, colour, pan and tilt, whatever channels the library fixture has for them.
// Owned by its fixture; used with the playback mutex held.
#pragma once

#include "Core/library/BeamLevels.h"
#include "Core/library/CZFLBeam.h"
#include "Core/patch/CFixtureDmx.h"
#include "Core/patch/MovedPart.h"

#include <QColor>
#include <QPoint>
#include <QPointF>
#include <QString>

class CORVFixture;
class CZFLChannel;

class CORVFixtureBeam
{
public:
    CORVFixtureBeam(CORVFixture* fixture, const CZFLBeam* libraryBeam, int index);

    CORVFixture* GetFixture() const { return fixture_; }
    int GetIndex() const { return index_; }
    // "Wash Beam 1"; the fixture's own name when it has only one beam.
    QString GetName() const;

    // The place on the plan, relative to the fixture, in whole units.
    QPointF GetPosition() const { return position_; }
    void SetPosition(const QPointF& position);

    // The library beam's channels and their roles; a role that no channel has is null.
    const QVector<CZFLChannel*>& GetChannels() const { return libraryBeam_->GetChannels(); }
    const CZFLBeam::PanTilt& GetPanTiltChannels() const { return libraryBeam_->GetPanTilt(); }
    const CZFLBeam::ColorChannels& GetColorChannels() const { return libraryBeam_->GetColorChannels(); }
    const QVector<CZFLChannel*>& GetEmitters() const { return libraryBeam_->GetEmitters(); }
    CZFLChannel* GetDimmerChannel() const { return libraryBeam_->GetDimmerChannel(); }
    bool HasPanTilt() const { return libraryBeam_->HasPanTilt(); }
    bool HasColor() const { return libraryBeam_->HasColor(); }
    bool HasColorOrWheel() const { return libraryBeam_->HasColorOrWheel(); }
    bool IsUsingChannel(const CZFLChannel* channel) const;
    // The beam's first channel of that library type, null when it has none.
    CZFLChannel* GetChannelByType(int type) const;
    // The beam's counterpart of another fixture's or beam's channel.
    CZFLChannel* GetChannelOfType(const CZFLChannel* channel) const;

    // 16-bit levels. Inverting and swapping apply to what is set; swapping doesn't apply to what is read.
    int GetPan() const;
    int GetTilt() const;
    // The position that was set, swapped back.
    QPoint GetPanTilt() const;
    void SetPanTilt(int pan, int tilt) { SetPanTilt(QPoint(pan, tilt)); }
    void SetPanTilt(const QPoint& panTilt);
    // What that sets.
    ChannelLevels GetLevelsOfPanTilt(const QPoint& panTilt, PositionPart part) const;

    // 0 to 255, over the span of the linear preset of the dimmer channel.
    int GetDimmer() const;
    void SetDimmer(int level);

    QColor GetColor() const;
    // What a picker shows of it.
    QColor GetSeenColor() const;
    void SetColor(const QColor& color);
    // Takes the shown colour from the live levels; a beam that mixes no colour keeps its own.
    void UpdateColor();

private:
    QPointF position_;
    CORVFixture* fixture_;
    const CZFLBeam* libraryBeam_;
    int index_;
};
