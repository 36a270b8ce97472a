// The Setup tab: the fixture library with a form that patches several fixtures at once, and beside it the patch of the
// show, one universe at a time, as a grid or as a list, with its tools. Every change of the patch is an undo command;
// names, colours, shortcuts and flags are set at once. Built by the main window before any show exists; GUI thread.
#pragma once

#include "Core/patch/CDmxAddr.h"

#include <QFrame>

#include <memory>

class CORVFixture;
class CZFLFixture;
class PatchTools;
class QComboBox;
class QControlDipSwitch;
class QControlFixtureList;
class QControlPatch;
class QControlPatchList;
class QLabel;
class QModelIndex;
class QPushButton;
class QSpinBox;
class QStackedLayout;
class QTabBarPatch;
class QToolBar;

class QViewSetup : public QFrame
{
    Q_OBJECT

public:
    explicit QViewSetup(QWidget* parent = nullptr);
    ~QViewSetup() override;

    // Shows the patch as it is now: the tab has become current, or the show has changed.
    void refreshPatch();
    // Takes the entry of a cell that is still being edited.
    void finishEditing();

public slots:
    // The show has changed.
    void OnUpdate();

signals:
    // The user has chosen a fixture: its faders are wanted in sight.
    void fixtureChosen(const CDmxAddr& firstChannel);

private slots:
    void OnCurrentTreeItemChanged();
    void OnApplicationStateChanged(Qt::ApplicationState state);
    void OnImportLibrary();
    void OnComboUniverseChanged(int universe);
    void OnCombofirstDmxChanged();
    void OnButtonPatch();

    void OnTabUniversChanged(int tab);
    void OnTabUniversRemoved(int tab);
    void OnPatchFixtureAdded(CZFLFixture* libraryFixture, CDmxAddr address);
    void OnPatchSelectionChanged(CORVFixture* fixture);
    void OnFixtureItemChanged(const QModelIndex& index);
    void OnPatchListSelectionChanged(const QModelIndex& current);

    void OnViewPatchChanged(int page);

private:
    QWidget* createLibrary();
    QWidget* createPatchForm();
    QWidget* createPatch();
    QToolBar* createTools();

    // No pointer into the old show survives it.
    void releaseShow();
    void followLibrary();
    void readLibraryFixture();
    void refreshPatchForm();
    // Offers as many fixtures as fit from the first channel on, and chooses as many as wanted, or the most.
    void offerCounts(int wanted);
    void showUniverse(int universe);
    // After an edit that is no undo command.
    void announceEdit();

    QControlFixtureList* library_;
    QLabel* description_;
    QWidget* form_;
    QComboBox* universe_;
    QComboBox* firstChannel_;
    QComboBox* count_;
    int wantedCount_ = 1; // there may be less room
    QSpinBox* number_;
    QPushButton* patchButton_;
    // What is current in the library, read without its channels; null for a folder.
    std::unique_ptr<CZFLFixture> libraryFixture_;

    QTabBarPatch* universes_;
    QStackedLayout* pages_;
    QControlPatch* grid_;
    QControlPatchList* list_;
    QControlDipSwitch* dipSwitch_;
    PatchTools* tools_;
};
