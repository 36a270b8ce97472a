// Tells the user why something that he has typed or chosen isn't taken.
#pragma once

class QString;
class QWidget;

namespace zephora {

// A file that should have been a picture.
void refusePicture(QWidget* parent, const QString& file);

// A number that is out of range.
void refuseNumber(QWidget* parent, int lowest, int highest);
// One that became the nearest possible number: a hint beside the box, which doesn't interrupt the typing.
void showLimits(QWidget& box, int lowest, int highest);

} // namespace zephora
