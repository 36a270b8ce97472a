// Pictures of what a fixture does: gobos turned and cut by an iris, and the small icon of a patched fixture's look.
#pragma once

#include <QImage>
#include <QPixmap>
#include <QVector>

class CZFLFixture;

// Cuts a 45 x 45 picture to a centred disc, whose diameter is the given percentage of the picture.
void drawBeamMask(QImage& image, int percent);

// Turn a picture in place, about its centre or about its top left corner.
void rotateImageCentered(QImage& image, double degrees);
void rotateImage(QImage& image, double degrees);

// The colour, brightness, iris and gobo of a fixture with these levels, one for each channel of its current mode; a
// negative level counts as not set. For the GUI thread.
QPixmap makeFixtureIcon(const CZFLFixture& fixture, const QVector<short>& levels);
