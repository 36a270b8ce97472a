// Edits an ordered list of colours as a row of buttons: add, delete, and one swatch for each colour. GUI thread.
#pragma once

#include <QColor>
#include <QVector>
#include <QWidget>

class QButtonGroup;
class QHBoxLayout;
class QPushButton;

class QControlColorPalette : public QWidget
{
    Q_OBJECT

public:
    explicit QControlColorPalette(QWidget* parent = nullptr);

    // Shows these colours; emits nothing.
    void setColors(const QVector<QColor>& colors);
    QVector<QColor> colors() const { return colors_; }

public slots:
    // 0 adds a colour, 1 deletes the last one, 2 + i edits colour i.
    void buttonGroupClicked(int id);

signals:
    // The whole list, after a change by the user.
    void colorChanged(QVector<QColor> colors);

private:
    void rebuildButtons();
    QPushButton* addButton(const QIcon& icon, int id);
    QColor askColor(const QColor& initial);

    QWidget* row_;
    QHBoxLayout* layout_;
    QButtonGroup* group_;
    QVector<QColor> colors_;
};
