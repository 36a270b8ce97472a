// The main function of the benchmarks. Run them in the folder of a release build, beside the fixture library.
#include "app/ORV.h"
#include "support/style/QORVStyle.h"

#include <QStyleFactory>

#include <benchmark/benchmark.h>

int main(int argc, char** argv)
{
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
    ORV application(argc, argv);
    QORVStyle::applyWhiteLook(QStyleFactory::create("windows"));
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 1;
    benchmark::RunSpecifiedBenchmarks();
    return 0;
}
