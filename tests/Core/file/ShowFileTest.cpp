/*
 * Saves a new show and loads it again from three scrambled forms: as ShowFile writes it, under the
 * legacy key, and under the show file key with an XML declaration in front. Text that is no show
 * must give a null show, while a cut-off one loads and is marked as damaged.
 */
#include "Core/file/ShowFile.h"
#include "support/ARACrypt.h"

#include <gtest/gtest.h>

namespace {

QByteArray scrambled(QByteArray text, const QString& key)
{
    ARACrypt().ApplyKeyStream(key, text);
    return text;
}

} // namespace

TEST(ShowFile, readsWhatItWroteAndTheCopiesOfInterfaces)
{
    const auto show = ShowFile::createNew();
    show->GetScene(0)->SetName(QStringLiteral("Été"));
    QByteArray text;
    ASSERT_TRUE(show->SaveFile(text));
    const QByteArray declaration = R"(<?xml version="1.0" encoding="UTF-8"?>)";
    for (const QByteArray& file : {ShowFile::scramble(text), scrambled(text, ARACrypt::legacyKey()),
                                   scrambled(declaration + text, ARACrypt::showFileKey())}) {
        const ShowFile::Loaded loaded = ShowFile::load(file);
        ASSERT_TRUE(loaded.show);
        EXPECT_FALSE(loaded.damaged);
        EXPECT_EQ(loaded.show->GetScene(0)->GetName(), show->GetScene(0)->GetName());
    }
    EXPECT_FALSE(ShowFile::load("no show").show);
    EXPECT_FALSE(ShowFile::load({}).show);

    // The text ends just before its scenes, so the scene with one step checked below cannot come
    // from the file.
    const ShowFile::Loaded broken = ShowFile::load(ShowFile::scramble(text.left(text.indexOf("<SCENES"))));
    ASSERT_TRUE(broken.show);
    EXPECT_TRUE(broken.damaged);
    EXPECT_EQ(broken.show->GetScene(0)->GetNumberofStep(), 1) << "there is something to go on with";
}
