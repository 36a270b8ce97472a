#include "scenebuilder/effects/EffectRegistries.h"

#include "scenebuilder/effects/matrix/QEffectMovie.h"
#include "support/QtTralex.h"
#include "support/style/QORVStyle.h"

#include <QApplication>
#include <QFile>
#include <gtest/gtest.h>

namespace {

// Japanese writes none of these words as English does, and LanguageFilesTest keeps the other languages in step with it.
TEST(EffectRegistriesTest, NamesOfEffectsAndParametersAreTranslated)
{
    constexpr int kJapanese = 6;
    const auto expectTranslated = [](const QString& name) {
        EXPECT_TRUE(QtTralex::tr(name, kJapanese) != name) << qPrintable(name);
    };
    for (const EffectRegistry* registry : {&curveEffects(), &matrixEffects(), &positionEffects()})
        for (const EffectEntry& entry : *registry) {
            expectTranslated(entry.name);
            if (qstrcmp(entry.name, QEffectMovie::kName) == 0) continue; // it would ask for a file
            const std::unique_ptr<QEffect> effect = entry.factory();
            expectTranslated(effect->name());
            for (const EffectParameter& parameter : effect->parameters())
                expectTranslated(parameter.name);
        }
}

// A button without one would be blank.
TEST(EffectRegistriesTest, EveryEffectHasAPicture)
{
    QORVStyle::applyWhiteLook(QApplication::style());
    for (const EffectRegistry* registry : {&curveEffects(), &matrixEffects(), &positionEffects()})
        for (const EffectEntry& entry : *registry)
            EXPECT_TRUE(QFile::exists(entry.icon)) << entry.icon;
}

} // namespace
