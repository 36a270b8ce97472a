/*
 * Drives the gobo editor as a user would: actions are triggered by their text, the mouse draws on
 * the canvas, and the pixels, the undo steps and the files in a temporary folder are checked.
 * Answers to dialogs must be queued with `user` before the action that opens them, in the order in
 * which they appear. The mouse works in canvas points, two for each pixel of the picture, while
 * at() takes pixels. The last tests call import and export directly, with icon and bitmap files
 * that the helpers build byte by byte.
 */
#include "editor/goboeditor/CKORGoboEditorDlg.h"
#include "editor/goboeditor/CKORImageEditorPicker.h"
#include "editor/goboeditor/GoboFiles.h"
#include "editor/support/WholeFile.h"
#include "tests/editor/EditorTest.h"
#include "tests/editor/PopupUser.h"
#include "tests/support/dialogs/DialogUser.h"

#include <QAction>
#include <QBuffer>
#include <QComboBox>
#include <QDataStream>
#include <QLineEdit>
#include <QMenuBar>
#include <QTemporaryDir>
#include <QTest>

namespace zephora {
namespace {

constexpr QRgb kRed = qRgb(255, 0, 0);

// Fills before converting, because fill takes a raw pixel value, which is a colour in a 32-bit
// format but a mere bit in Format_Mono.
QImage filled(int size, QRgb color, QImage::Format format = QImage::Format_RGB32)
{
    QImage image(size, size, QImage::Format_RGB32);
    image.fill(color);
    return image.convertToFormat(format);
}

QByteArray encoded(const QImage& image, const char* format)
{
    // The buffer needs no opening, as the image writer opens a closed device itself.
    QBuffer file;
    image.save(&file, format);
    return file.data();
}

// An icon file in which each picture is a bitmap, which Qt doesn't write.
QByteArray iconOf(const QVector<QImage>& pictures)
{
    // The list of pictures comes first in the file and needs the size and place of each bitmap, so
    // both parts grow side by side and are joined at the end.
    QByteArray places, bitmaps;
    QDataStream stream(&places, QIODevice::WriteOnly);
    stream.setByteOrder(QDataStream::LittleEndian);
    stream << quint16(0) << quint16(1) << quint16(pictures.size());
    for (const QImage& picture : pictures) {
        // An icon stores a bitmap without its 14-byte file header, so the bytes now start at the
        // info header, which keeps the height at byte 8.
        QByteArray bitmap = encoded(picture, "bmp").mid(14);
        // The height counts picture and mask together. For 200 rows it is 400, stored as 144 and
        // 1.
        bitmap[8] = char(picture.height() * 2 % 256); // with the mask, which follows
        bitmap[9] = char(picture.height() * 2 / 256);
        // The mask has one bit for each pixel, in rows filled up to 4 bytes: 48 pixels take 8
        // bytes a row. Zeros mean that nothing is masked out.
        bitmap += QByteArray((picture.width() + 31) / 32 * 4 * picture.height(), 0);
        // An entry takes 16 bytes. The offset counts the 6 bytes of the header, all entries and
        // the bitmaps before this one, so it must be written before `bitmap` is appended. With
        // three pictures the first bitmap starts at 54.
        stream << quint8(picture.width()) << quint8(picture.height()) << quint16(0) << quint16(1)
               << quint16(bitmap.at(14)) << quint32(bitmap.size())
               << quint32(6 + 16 * pictures.size() + bitmaps.size());
        bitmaps += bitmap;
    }
    return places + bitmaps;
}

// A bitmap with the short header and 32 bits for each pixel.
QByteArray bitmapOf(const QImage& image)
{
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    stream.setByteOrder(QDataStream::LittleEndian);
    stream.writeRawData("BM", 2);
    // 54 is the file header of 14 bytes plus the info header of 40. The negative height says that
    // the rows run from top to bottom.
    stream << quint32(54 + image.sizeInBytes()) << quint32(0) << quint32(54) << quint32(40) << image.width()
           << -image.height() << quint16(1) << quint16(32);
    // The rest of the info header, from the compression to the colour counts. Zeros stand for
    // plain, uncompressed pixels.
    for (int i = 0; i < 6; ++i)
        stream << quint32(0);
    for (int i = 0; i < image.width() * image.height(); ++i)
        stream << image.pixel(i % image.width(), i / image.width());
    return bytes;
}

// The order of the members matters: the dialog is built from the path of the folder, and the
// canvas is looked up inside the dialog.
class GoboEditorTest : public ContextTest
{
protected:
    GoboEditorTest() { dialog.show(); }

    // Must return void for the sake of FAIL, which leaves only this method. The test itself runs
    // on.
    void run(const QString& text)
    {
        for (QAction* action : dialog.findChildren<QAction*>())
            if (action->text() == text) return action->trigger();
        FAIL() << text.toStdString();
    }
    // Draws the outline from pixel 10 to pixel 29 both ways. The drag ends at canvas point 60,
    // which is pixel 30, and the end isn't included.
    void drawRedSquare()
    {
        for (auto* swatch : dialog.findChildren<CKORImageEditorPicker*>())
            if (swatch->color() == kRed) swatch->click();
        run("Rectangle");
        mouse.drag(canvas, {20, 20}, canvas, {60, 60});
    }
    QRgb at(int x, int y) const { return canvas.picture().PixelAt({x, y}); }

    QTemporaryDir folder;
    CKORGoboEditorDlg dialog{folder.path()};
    CKORImageEditorPicture& canvas = *dialog.findChild<CKORImageEditorPicture*>();
    DialogUser user;
};

TEST_F(GoboEditorTest, ToolsSetExactPixels)
{
    drawRedSquare();
    EXPECT_EQ(at(10, 10), kRed);
    EXPECT_EQ(at(29, 29), kRed);
    EXPECT_EQ(at(30, 29), kTransparentColor);
    EXPECT_EQ(at(11, 11), kTransparentColor);

    run("Fill");
    // Lands on pixel 20, 20 inside the square. The colour spreads up to the outline and must not
    // leak out to 9, 9.
    mouse.click(canvas, {40, 40});
    EXPECT_EQ(at(28, 11), kRed);
    EXPECT_EQ(at(9, 9), kTransparentColor);

    run("Circle");
    // Dragged backwards, from pixel 25 to 15, since a shape may start at any corner.
    mouse.drag(canvas, {50, 50}, canvas, {30, 30});
    EXPECT_EQ(at(20, 20), kTransparentColor) << "the inside is erased";
    EXPECT_EQ(at(15, 20), kRed);

    run("Line");
    mouse.drag(canvas, {100, 100}, canvas, {120, 110});
    EXPECT_EQ(at(50, 50), kRed);
    EXPECT_EQ(at(60, 55), kTransparentColor) << "without its end point";

    run("Pencil");
    run("Color");
    // The first click takes the red of the pixel and switches back to the pencil. The second one
    // then draws red on red, which erases.
    mouse.click(canvas, {20, 20});
    mouse.click(canvas, {20, 20});
    EXPECT_EQ(at(10, 10), kTransparentColor) << "back at the pencil, which erases its own colour";
}

TEST_F(GoboEditorTest, KeepsSixteenStepsAndSurvivesTheClipboard)
{
    drawRedSquare();
    const QImage drawn = canvas.picture().image();
    canvas.Copy();
    // Sixteen shifts fill the undo list exactly. With fewer steps kept, undoing would stop short
    // of the drawing; with more, it would go past it to the empty picture.
    for (int i = 0; i < 16; ++i)
        canvas.Shift({-1, 0});
    while (canvas.canUndo())
        canvas.Undo();
    EXPECT_EQ(canvas.picture().image(), drawn);
    canvas.ClearPicture();
    // A new change after undoing throws away the steps that could be redone.
    EXPECT_FALSE(canvas.canRedo());
    canvas.Paste();
    EXPECT_EQ(canvas.picture().image(), drawn);
}

TEST_F(GoboEditorTest, SavesAGoboWithItsIcon)
{
    // The folder has the ending of a gobo file, which must not be mistaken for the ending of the
    // name. "star" still gets its G and its .evg.
    ASSERT_TRUE(QDir(folder.path()).mkdir("x.evg"));
    const QDir target(folder.filePath("x.evg"));
    drawRedSquare();
    user.expectFileDialog(target.filePath("star"));
    run("Save");
    EXPECT_EQ(target.entryList(QDir::Files), QStringList({"Gstar.evg", "Gstar.ico"}));
    EXPECT_EQ(readGoboFile(target.filePath("Gstar.evg")).image(), canvas.picture().image());
    EXPECT_EQ(QImage(target.filePath("Gstar.ico")).size(), QSize(48, 48));
    EXPECT_TRUE(dialog.wasSavedOnce());

    // An empty picture is not written.
    canvas.ClearPicture();
    user.expectMessage(QMessageBox::Ok);
    run("Save");
    canvas.Undo();
    EXPECT_FALSE(canvas.isChanged());
}

TEST_F(GoboEditorTest, AsksOnlyAboutWhatIsDrawn)
{
    drawRedSquare();
    const QString star = folder.filePath("Gstar.evg");
    // Writes the file without the dialog, so the canvas still counts as changed and New has to
    // ask.
    ASSERT_TRUE(writeGoboFile(canvas.picture(), star));
    user.expectMessage(QMessageBox::No);
    run("New");
    EXPECT_FALSE(canvas.isChanged());
    user.expectFileDialog(star);
    run("Open...");
    EXPECT_EQ(at(10, 10), kRed);
    EXPECT_FALSE(canvas.isChanged());

    run("Line");
    mouse.moveTo(canvas, {100, 100});
    mouse.press();
    mouse.moveTo(canvas, {120, 110});
    EXPECT_TRUE(canvas.isChanged());
    // Escape drops the unfinished line but leaves the dialog open. Moving on with the button still
    // held must not start the line again.
    pressKey(canvas, Qt::Key_Escape);
    mouse.moveTo(canvas, {140, 110});
    mouse.release();
    EXPECT_FALSE(canvas.isChanged());
    EXPECT_TRUE(dialog.isVisible());
    EXPECT_TRUE(dialog.close());
}

TEST_F(GoboEditorTest, SaysThatAFileIsNoPicture)
{
    ASSERT_TRUE(replaceFileContent(folder.filePath("list.bmp"), "nothing"));
    user.expectFileDialog(folder.filePath("list.bmp"));
    user.expectMessage(QMessageBox::Ok);
    run("Import");
    EXPECT_EQ(user.lastMessage, "list.bmp can't be opened. It is damaged, or no picture.");
}

TEST_F(GoboEditorTest, LosesNoPicture)
{
    drawRedSquare();
    // Yes leads to the file dialog, and choosing no file there has to stop the closing too.
    user.expectMessage(QMessageBox::Yes);
    user.expectFileDialog({});
    EXPECT_FALSE(dialog.close());
    user.expectDialog<QMessageBox>([](QMessageBox& box) { box.reject(); });
    EXPECT_FALSE(dialog.close());
    EXPECT_EQ(at(10, 10), kRed);

    // A line that is still being drawn counts as well.
    canvas.markSaved();
    run("Line");
    mouse.moveTo(canvas, {100, 100});
    mouse.press();
    mouse.moveTo(canvas, {120, 100});
    user.expectDialog<QMessageBox>([](QMessageBox& box) { box.reject(); });
    EXPECT_FALSE(dialog.close());
    mouse.release();

    // A file that failed to open doesn't become the one that Save overwrites.
    const QString damaged = folder.filePath("Gbad.evg");
    ASSERT_TRUE(replaceFileContent(damaged, "nothing"));
    // No gives up the drawing, then the file is chosen and the message says that it can't be
    // opened.
    user.expectMessage(QMessageBox::No);
    user.expectFileDialog(damaged);
    user.expectMessage(QMessageBox::Ok);
    run("Open...");
    // Save has to ask for a name here. If it had kept the damaged path, it would write without a
    // question.
    user.expectFileDialog({});
    run("Save");
    EXPECT_EQ(readFileContent(damaged), QByteArray("nothing"));
}

TEST_F(GoboEditorTest, ADrawingThatWasClearedIsNotLost)
{
    drawRedSquare();
    // More clearings than there are undo steps. Clearing an empty picture must not add a step, or
    // the drawing would be pushed out and the single Undo below couldn't bring it back.
    for (int i = 0; i < 20; ++i)
        canvas.ClearPicture(); // Delete is held down
    user.expectDialog<QMessageBox>([](QMessageBox& box) { box.reject(); });
    EXPECT_FALSE(dialog.close());
    canvas.Undo();
    EXPECT_EQ(at(10, 10), kRed);

    canvas.markSaved();
    canvas.ClearPicture();
    EXPECT_TRUE(dialog.close());
}

TEST_F(GoboEditorTest, ADrawingThatWasMovedAwayLeavesItsFileAlone)
{
    // Shifts the drawing out by one column at a time. That takes more than sixteen steps, so Undo
    // can't bring it back.
    const auto moveAway = [&] {
        for (int i = 0; i < kGoboSize; ++i)
            canvas.Shift({-1, 0});
    };
    drawRedSquare();
    user.expectFileDialog(folder.filePath("Gstar.evg"));
    run("Save");
    const QImage star = canvas.picture().image();
    moveAway();
    // The picture is empty now, but the drawing is in its file, so nothing would be lost. Saving
    // must not replace that file with an empty one.
    EXPECT_FALSE(canvas.isChanged());
    user.expectMessage(QMessageBox::Ok);
    run("Save");
    EXPECT_EQ(readGoboFile(folder.filePath("Gstar.evg")).image(), star);

    // What was drawn since then would be lost.
    drawRedSquare();
    moveAway();
    // Yes asks to save, but an empty picture is refused with a second message, so the dialog stays
    // open.
    user.expectMessage(QMessageBox::Yes);
    user.expectMessage(QMessageBox::Ok);
    EXPECT_FALSE(dialog.close());
    EXPECT_EQ(readGoboFile(folder.filePath("Gstar.evg")).image(), star);
}

TEST_F(GoboEditorTest, EscapeClosesItAfterTheMenuBarWasUsed)
{
    dialog.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&dialog, 30000));
    dialog.findChild<QMenuBar*>()->setFocus();
    // Click and key go to the window and not to a widget, so that the real focus decides who gets
    // the Escape. The click draws as well, hence the question.
    QTest::mouseClick(dialog.windowHandle(), Qt::LeftButton, {}, canvas.geometry().center());
    user.expectMessage(QMessageBox::No);
    QTest::keyClick(dialog.windowHandle(), Qt::Key_Escape);
    EXPECT_FALSE(dialog.isVisible());
}

TEST_F(GoboEditorTest, ExportsWhatItCanImport)
{
    drawRedSquare();
    // Endings count in either case. JPEG couldn't pass this exact comparison, since it loses
    // detail and has no transparency.
    for (const char* name : {"a.bmp", "a.GIF", "a.png", "a.ico", "a.tif"}) {
        ASSERT_TRUE(exportPicture(canvas.picture(), folder.filePath(name))) << name;
        EXPECT_EQ(importPicture(folder.filePath(name)).image(), canvas.picture().image()) << name;
    }
    EXPECT_FALSE(exportPicture(canvas.picture(), folder.filePath("a.wmf")));
}

TEST_F(GoboEditorTest, NamesAPictureAfterItsType)
{
    drawRedSquare();
    // Only a known ending is replaced: the .5 in "Star 1.5" belongs to the name and gets the
    // chosen type added. A known ending that was typed wins over a type that nobody touched.
    const struct
    {
        const char* typed;
        bool choosesNextType;
        const char* written;
    } cases[] = {{"Star 1.5", false, "Star 1.5.bmp"},
                 {"Star 1.5", true, "Star 1.5.jpg"},
                 {"Star.bmp", true, "Star.jpg"},
                 {"Moon", true, "Moon.jpg"},
                 {"Moon.PNG", false, "Moon.PNG"}};
    for (const auto& row : cases) {
        user.expectDialog<QFileDialog>([&](QFileDialog& chooser) {
            chooser.findChild<QLineEdit*>("fileNameEdit")->setText(folder.filePath(row.typed));
            auto* types = chooser.findChild<QComboBox*>("fileTypeCombo");
            if (row.choosesNextType) QTest::keyClick(types, Qt::Key_Down);
            EXPECT_EQ(types->currentText(), row.choosesNextType ? "JPEG Files (*.jpg)" : "Bitmap Files (*.bmp)");
            // accept is protected in QFileDialog but public in QDialog.
            static_cast<QDialog&>(chooser).accept();
        });
        run("Save as picture...");
        // Removing the file shows that it was written under this name, and clears the folder for
        // the next row.
        EXPECT_TRUE(QFile::remove(folder.filePath(row.written))) << row.written;
    }
}

TEST_F(GoboEditorTest, ImportsTheBestPictureOfAnIcon)
{
    constexpr auto kPoor = QImage::Format_Mono;
    // The picture that should win is red and the others are black. The biggest one isn't always
    // best, as 200 loses to 128, but 48 beats 32, and at equal size more colours win.
    const QVector<QImage> cases[] = {
        {filled(16, 0), filled(128, kRed), filled(200, 0)},
        {filled(16, 0), filled(48, kRed), filled(32, 0)},
        {filled(48, 0, kPoor), filled(48, kRed), filled(48, 0, kPoor)},
    };
    for (const QVector<QImage>& pictures : cases) {
        ASSERT_TRUE(replaceFileContent(folder.filePath("a.ico"), iconOf(pictures)));
        EXPECT_EQ(importPicture(folder.filePath("a.ico")).PixelAt({60, 60}), kRed) << pictures.last().width();
    }
}

TEST_F(GoboEditorTest, ImportsAPictureWhateverItsEnding)
{
    const QImage picture = filled(kGoboSize, kRed);
    for (const char* format : {"bmp", "png", "ico"}) {
        // The content decides about the format, so each one must load under endings that belong to
        // others, and under none.
        for (const char* name : {"a.bmp", "a.dib", "a.png", "a.gif", "a.jpg", "a.ico", "a.cur", "a"}) {
            ASSERT_TRUE(replaceFileContent(folder.filePath(name), encoded(picture, format)));
            EXPECT_EQ(importPicture(folder.filePath(name)).PixelAt({60, 60}), kRed) << format << " as " << name;
        }
    }
}

TEST_F(GoboEditorTest, ImportsTheTransparencyOfABitmap)
{
    // This format keeps colour and alpha apart. A premultiplied one would lose the red at alpha 0.
    QImage picture(kGoboSize, kGoboSize, QImage::Format_ARGB32);
    for (const int alpha : {0, 128}) {
        picture.fill(qRgba(255, 0, 0, alpha));
        ASSERT_TRUE(replaceFileContent(folder.filePath("a.bmp"), bitmapOf(picture)));
        // Where the fourth bytes are all 0, the program that wrote them knew no transparency.
        EXPECT_EQ(importPicture(folder.filePath("a.bmp")).image().pixel(60, 60), qRgba(255, 0, 0, alpha ? alpha : 255));
    }
}

} // namespace
} // namespace zephora
