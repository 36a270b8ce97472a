/*
 * Shows a mode's channels as rows and the beams as columns, through a table model that reads the
 * mode directly and copies nothing. The dialog sets the sizes of the columns first and then
 * derives its own width from them.
 */
#include "editor/dialogs/channel/CChanBeamsAssignDlg.h"

#include "editor/controls/basic/Pictures.h"
#include "editor/dialogs/DialogButtons.h"
#include "editor/model/ChannelBeams.h"
#include "editor/support/Words.h"

#include <QBoxLayout>
#include <QHeaderView>
#include <QPushButton>
#include <QScreen>
#include <QTableView>

namespace zephora {
namespace {

constexpr int kRowHeight = 19;
constexpr int kNarrowColumn = 26;
constexpr int kNameColumnWidth = 150;

// FirstBeam is also the number of columns before the beams: beam 0 is in column 2, beam 1 in
// column 3.
enum Column { Number, Name, FirstBeam };

class CChannelList : public QAbstractTableModel
{
public:
    CChannelList(int beamCount, const CZFLMode& mode, QObject* parent)
        : QAbstractTableModel(parent), beamCount_(beamCount), mode_(mode)
    {
    }

    int rowCount(const QModelIndex& = {}) const override { return mode_.channelCount(); }
    int columnCount(const QModelIndex& = {}) const override { return FirstBeam + beamCount_; }

    // The orientation can be ignored because the dialog hides the vertical header.
    QVariant headerData(int column, Qt::Orientation, int role) const override
    {
        if (role != Qt::DisplayRole) return {};
        if (column >= FirstBeam) return column - FirstBeam + 1;
        return column == Number ? "#" : getWordText(Word::Channels);
    }

    QVariant data(const QModelIndex& cell, int role) const override
    {
        const CZFLChannel& channel = *mode_.channelAt(cell.row());
        if (cell.column() >= FirstBeam) {
            // Beams count from 0 here but from 1 in the header: column 5 asks for beam 3 and is
            // headed 4.
            const bool acts = actsOnBeam(channel, cell.column() - FirstBeam);
            return acts && role == Qt::DecorationRole ? tickIcon_ : QVariant();
        }
        if (role == Qt::TextAlignmentRole && cell.column() == Number) return Qt::AlignCenter;
        if (role != Qt::DisplayRole) return {};
        return cell.column() == Number ? QString::number(cell.row() + 1) : channel.name;
    }

private:
    const int beamCount_;
    const CZFLMode& mode_;
    // Loaded once for the model, since data() runs again for each cell that is painted.
    const QVariant tickIcon_ = editorPicture("marks/tick");
};

} // namespace

CChanBeamsAssignDlg::CChanBeamsAssignDlg(int beamCount, const CZFLMode& mode, QWidget* parent) : QDialog(parent)
{
    setWindowTitle(getWordText(Word::BeamAssignment));
    // A fixture with a count of 0 still gets one beam column.
    beamCount = qBound(1, beamCount, kMaxBeamCount);
    auto* table = new QTableView;
    // A view doesn't own its model, so the table is also made the model's parent and deletes it.
    table->setModel(new CChannelList(beamCount, mode, table));
    table->setSelectionMode(QAbstractItemView::NoSelection);
    table->setFocusPolicy(Qt::NoFocus);
    table->setVerticalScrollMode(QAbstractItemView::ScrollPerPixel);
    table->verticalHeader()->hide();
    for (QHeaderView* header : {table->verticalHeader(), table->horizontalHeader()}) {
        // Lowered before the default size is set, as a style's own minimum can be larger than
        // these sections.
        header->setMinimumSectionSize(kRowHeight);
        header->setDefaultSectionSize(header->orientation() == Qt::Vertical ? kRowHeight : kNarrowColumn);
    }
    table->setColumnWidth(Number, kNarrowColumn + 8);
    table->setColumnWidth(Name, kNameColumnWidth);

    QPushButton* const close = makeDialogButton(getWordText(Word::Close));
    connect(close, &QPushButton::clicked, this, &QDialog::accept);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(table);
    layout->addWidget(close, 0, Qt::AlignRight);

    constexpr int kMarginsAndScrollBar = 44;
    // With 4 beams the columns take 34 + 150 + 4 * 26 = 288 pixels, so 332 are wanted and the
    // lower limit of 360 applies. The length is known only once the model and the widths are set.
    const int wanted = table->horizontalHeader()->length() + kMarginsAndScrollBar;
    const int available = screen()->availableSize().width() - 60;
    // The name column takes up spare width only if the table fits. In a table that is too wide,
    // stretching would squeeze the names instead of letting it scroll.
    if (wanted <= available) table->horizontalHeader()->setSectionResizeMode(Name, QHeaderView::Stretch);
    resize(qBound(360, wanted, available), 400);
}

} // namespace zephora
