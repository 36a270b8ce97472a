// The 512 levels of a universe as a grid of 32 by 16 cells, each with a bar, the level and the channel's number. GUI
// thread.
#pragma once

#include "Core/patch/CDmxAddr.h"

#include <QPixmap>
#include <QWidget>
#include <array>

class QControlDmxOut : public QWidget
{
    Q_OBJECT

public:
    static constexpr int kChannels = CDmxAddr::kChannelsPerUniverse;
    using Levels = std::array<uchar, kChannels>;

    explicit QControlDmxOut(QWidget* parent = nullptr);

    void setLevels(const Levels& levels);

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    QRect cell(int channel) const;
    void drawBackground();

    // Everything but the levels, drawn once for each size.
    QPixmap background_;
    Levels levels_{};
};
