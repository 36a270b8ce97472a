// Places widgets from left to right and goes on in a new row where the width runs out. GUI thread.
#pragma once

#include <QLayout>
#include <QList>

class QFlowLayout : public QLayout
{
    Q_OBJECT

public:
    // A margin or spacing of -1 is the style's.
    explicit QFlowLayout(int margin = -1, int hSpacing = -1, int vSpacing = -1);
    explicit QFlowLayout(QWidget* parent, int margin = -1, int hSpacing = -1, int vSpacing = -1);
    ~QFlowLayout() override;

    void addItem(QLayoutItem* item) override;
    int count() const override;
    QLayoutItem* itemAt(int index) const override;
    QLayoutItem* takeAt(int index) override;
    Qt::Orientations expandingDirections() const override;
    bool hasHeightForWidth() const override;
    int heightForWidth(int width) const override;
    void setGeometry(const QRect& rect) override;
    QSize sizeHint() const override;
    QSize minimumSize() const override;

private:
    // Returns the height that the items need in the rectangle's width, and places them unless it only measures.
    int arrangeItems(const QRect& rect, bool measureOnly) const;
    int itemSpacingX(QLayoutItem* item) const;
    int itemSpacingY(QLayoutItem* item) const;
    int itemSpacing(QLayoutItem* item, int given, Qt::Orientation orientation) const;
    int defaultSpacing(Qt::Orientation orientation) const;

    QList<QLayoutItem*> items_;
    int hSpacing_;
    int vSpacing_;
};
