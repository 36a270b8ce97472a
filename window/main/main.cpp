// Starts the main program.
#include <QApplication>
#include <QCommandLineParser>
#include <QLabel>
#include <QTimer>

int main(int argc, char** argv)
{
    QApplication application(argc, argv);
    QCommandLineParser parser;
    const QCommandLineOption quitAfter("quit-after", "Ends the program after this many milliseconds.", "milliseconds");
    parser.addOption(quitAfter);
    parser.addHelpOption();
    parser.process(application);

    QLabel window("Corvane");
    window.resize(400, 200);
    window.setAlignment(Qt::AlignCenter);
    window.show();
    if (parser.isSet(quitAfter)) QTimer::singleShot(parser.value(quitAfter).toInt(), &application, &QApplication::quit);
    return QApplication::exec();
}
