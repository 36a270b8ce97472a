// What the show needs from the program around it. The application object implements it and registers itself; without
// one, as in tests, nothing is refreshed and no question is asked.
#pragma once

#include <QString>

class CORVShow;
class QUndoStack;

class ShowHost
{
public:
    virtual ~ShowHost();

    // Null while no application runs.
    static ShowHost* instance();
    static void setInstance(ShowHost* host);

    // Null before the first show.
    virtual CORVShow* currentShow() const = 0;
    // Where the edits of the show are pushed.
    virtual QUndoStack* undoStack() const = 0;

    // Records what the user is changing by hand at the moment. Called before every other edit, and before other steps
    // are selected.
    virtual void finishChanges() = 0;

    // After a change of fixtures or universes, and after one of scenes or steps.
    virtual void refreshAll() = 0;
    virtual void refreshView() = 0;

    // Asks the user for a library file that a show names and that isn't there. Called from the thread that reads the
    // show, which waits for the answer: the chosen file's path, empty when the user gave up.
    virtual QString askForMissingLibrary(const QString& libraryName) = 0;

    // Tells the user about something that went wrong with an edit. Returns at once; the message appears when the edit
    // is through and the playback mutex free. GUI thread.
    virtual void warn(const QString& title, const QString& text) = 0;

    // The folder of the fixture library.
    virtual QString libraryFolder() const = 0;

    // Whether a level set by hand in the Live tab may take the place of the scene's.
    virtual bool allowsLtp() const = 0;

    // What a saved show names as the program that wrote it.
    virtual QString versionText() const = 0;

    // Lines of the debug information; wanted only while it is on the screen. Called from any thread.
    virtual bool wantsDebugLines() const = 0;
    virtual void setDebugLine(int line, const QString& text, double milliseconds) = 0;
};
