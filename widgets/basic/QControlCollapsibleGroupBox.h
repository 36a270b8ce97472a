// A group box that its title's check box folds up and unfolds. Children that their owner hid stay hidden when the box
// unfolds. A press anywhere in the box, or the Tab key, selects it; style sheets see it as the property "selected", and
// whoever stacks such boxes deselects the others on selectChanged. GUI thread.
#pragma once

#include <QGroupBox>

class QVariantAnimation;

class QControlCollapsibleGroupBox : public QGroupBox
{
    Q_OBJECT
    Q_PROPERTY(bool collapsed READ collapsed WRITE setCollapsed)
    Q_PROPERTY(bool selected READ isSelected WRITE setSelected)

public:
    explicit QControlCollapsibleGroupBox(QWidget* parent = nullptr);
    explicit QControlCollapsibleGroupBox(const QString& title, QWidget* parent = nullptr);

    bool collapsed() const { return !isChecked(); }
    void setCollapsed(bool collapsed) { setChecked(!collapsed); }
    bool isSelected() const { return selected_; }
    void setSelected(bool selected);

    void setVisible(bool visible) override;

signals:
    // The user has selected the box.
    void selectChanged(QControlCollapsibleGroupBox* box);

public slots:
    void expand(bool checked);
    void animationFinished();

protected:
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    void childEvent(QChildEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void select();
    void applyVisibility(QWidget* child);
    void applyVisibilityToChildren();

    QVariantAnimation* animation_;
    int expandedHeight_ = 0;
    int maximumHeight_;
    bool selected_ = false;
    // The box shows and hides its children itself: what they report then is not their owner's wish.
    bool forcingVisibility_ = false;
    bool childrenInitialised_ = false;
};
