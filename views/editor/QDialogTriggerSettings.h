// Edits how a scene starts besides a click: by a key, by the NEXT and PREVIOUS buttons, by the interface's input ports
// and by the time of day. Works on a copy of the scene's parameters, which the caller takes after an accepted run. GUI
// thread.
#pragma once

#include "Core/show/CORVScene.h"

#include <QDialog>

class QAbstractButton;
class QButtonGroup;
class QCheckBox;
class QComboBox;
class QGridLayout;
class QGroupBox;
class QLabel;
class QLineEdit;
class QRadioButton;
class QTimeEdit;

class QDialogTriggerSettings : public QDialog
{
    Q_OBJECT

public:
    explicit QDialogTriggerSettings(const CORVScene& scene, QWidget* parent = nullptr);

    // As the scene has them until the dialog is accepted.
    const CORVSceneParam& parameters() const { return parameters_; }

private slots:
    void OnRadioButtonsTime(QAbstractButton* button);
    void OnRadioButtonsDate(QAbstractButton* button);
    void OnOk();

protected:
    void showEvent(QShowEvent* event) override;

private:
    // The choices of the two groups of radio buttons, by their ids.
    enum TimeChoice { Appointed, Slot, Sunrise, Sunset };
    enum DateChoice { Everyday, OneDay, Period };

    struct DateBoxes
    {
        QComboBox* month;
        QComboBox* day;
    };

    QGroupBox* makeKeyGroup();
    QGroupBox* makeJumpGroup();
    QGroupBox* makePortGroup();
    QGroupBox* makeTimeGroup();
    void addTimeChoices(QGridLayout& grid);
    void addDateChoices(QGridLayout& grid);
    QRadioButton* makeRadio(QButtonGroup* group, int id, const char* name, const char* text);
    QLabel* makeLabel(const char* text);
    DateBoxes makeDateBoxes(const char* monthName, const char* dayName);
    QLayout* makeButtons();

    void showScene(const CORVScene& scene);
    void chooseTime(TimeChoice choice);
    void chooseDate(DateChoice choice);
    void showTime(const CTimeTrigger& trigger);
    void showDate(const CTimeTrigger& trigger);

    // These store the user's choice and return its kind.
    CTimeTrigger::TimeKind readTime(CTimeTrigger& trigger) const;
    CTimeTrigger::DateKind readDate(CTimeTrigger& trigger) const;

    CORVSceneParam parameters_;

    QLineEdit* key_;
    QCheckBox* jump_;
    QComboBox* port_;
    QGroupBox* time_;
    QButtonGroup* timeChoice_;
    QTimeEdit* appointedTime_;
    QTimeEdit* slotFrom_;
    QTimeEdit* slotTo_;
    QTimeEdit* slotEach_;
    QComboBox* sunSign_;
    QTimeEdit* sunOffset_;
    QButtonGroup* dateChoice_;
    DateBoxes oneDay_;
    DateBoxes periodFrom_;
    DateBoxes periodTo_;
};
