// The main function of the benchmarks. Only the figures of a release build mean anything.
#include "app/ORV.h"
#include "support/style/QORVStyle.h"

#include <QDir>
#include <QStyleFactory>

#include <benchmark/benchmark.h>

int main(int argc, char** argv)
{
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
    ORV application(argc, argv);
    QDir::setCurrent(QCoreApplication::applicationDirPath()); // where the fixture library is
    QORVStyle::applyWhiteLook(QStyleFactory::create("windows"));
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 1;
    benchmark::RunSpecifiedBenchmarks();
    return 0;
}
