#include "editor/dialogs/server/CWaitingDlg.h"

#include "editor/controls/basic/Pictures.h"

#include <QPainter>

namespace zephora {

CWaitingDlg::CWaitingDlg(const QString& title, QWidget* parent) : QDialog(parent)
{
    setWindowTitle(title);
    setFixedSize(340, 96);
}

void CWaitingDlg::paintEvent(QPaintEvent*)
{
    const QPixmap picture = editorPicture("server/waiting");
    QRect place({}, logicalSize(picture));
    place.moveCenter(rect().center());
    QPainter painter(this);
    painter.fillRect(rect(), Qt::white);
    painter.drawPixmap(place, picture);
}

} // namespace zephora
