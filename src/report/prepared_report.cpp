#include "prepared_report.h"

#include "dates.h"
#include "page_range.h"
#include "report_layout.h"
#include "report_painter.h"
#include "report_source.h"
#include "report_text.h"

#include <QBitArray>
#include <QPainter>

#include <algorithm>
#include <set>
#include <tuple>

namespace
{
/// An object with the places of its values among those of a record; −1: none.
struct Prepared {
    ReportObject object;
    QList<TextPiece> pieces = {};
    QList<int> variables = {}; ///< of each piece
    QImage picture = {};
    int symbol = -1;
    int barcode = -1;
    int visibility = -1;
};

int numberOf(QStringList &names, const QString &name)
{
    const qsizetype known = names.indexOf(name);
    if (known >= 0)
        return int(known);
    names << name;
    return int(names.size()) - 1;
}

/// How high a text that grows may get before it meets what stands below it.
double mostHeight(const ReportObject &text, const ReportBand &band, double pageHeight)
{
    const QRectF place = text.place;
    double bottom = qMin(band.height, pageHeight);
    for (const ReportObject &other : band.objects) {
        const bool isBelow = other.place.top() >= place.bottom() - 0.1;
        if (isBelow && other.visible && other.place.left() < place.right() &&
            other.place.right() > place.left())
            bottom = qMin(bottom, other.place.top());
    }
    return bottom - place.top();
}

/// What the source answers for each of a few names, record after record.
template <class Answer>
struct Answers {
    QStringList names;
    QList<Answer> values;

    const Answer &at(int record, int name) const { return values.at(record * names.size() + name); }
};
} // namespace

struct PreparedReport::Data {
    ReportTemplate layout;
    QList<PlannedPage> pages;
    QList<QList<QList<Prepared>>> objects; ///< of the template's pages and their bands

    Answers<QString> variables;
    Answers<std::optional<QString>> symbols;
    Answers<std::optional<QString>> barcodes;
    Answers<bool> visibilities;
    QStringList codes;
    int firstNumber = 1;        ///< of the records
    bool hasLabelPages = false; ///< each is one label
    QDateTime prepareTime = now();

    Prepared prepare(const ReportObject &object)
    {
        Prepared prepared{object};
        prepared.pieces = piecesOfText(object.text);
        for (TextPiece &piece : prepared.pieces) {
            prepared.variables << (piece.kind == TextPiece::Kind::Variable
                                       ? numberOf(variables.names, piece.text)
                                       : -1);
            if (piece.kind == TextPiece::Kind::Date)
                piece = {TextPiece::Kind::Plain, dateText(prepareTime.date())};
            else if (piece.kind == TextPiece::Kind::Time)
                piece = {TextPiece::Kind::Plain, prepareTime.toString("hh:mm:ss")};
        }
        prepared.picture = QImage::fromData(object.picture);
        prepared.object.picture.clear();
        if (object.name.isEmpty())
            return prepared;
        if (object.kind == ReportObject::Kind::Picture)
            prepared.symbol = numberOf(symbols.names, object.name);
        if (object.kind == ReportObject::Kind::Barcode || object.kind == ReportObject::Kind::Symbol)
            prepared.barcode = numberOf(barcodes.names, object.name);
        prepared.visibility = numberOf(visibilities.names, object.name);
        return prepared;
    }

    void ask(ReportSource &source, int recordCount)
    {
        for (int record = 0; record < recordCount; ++record) {
            for (const QString &name : std::as_const(variables.names))
                variables.values << source.value(record, name).value_or(QString());
            for (const QString &name : std::as_const(symbols.names))
                symbols.values << source.symbol(record, name);
            for (const QString &name : std::as_const(barcodes.names))
                barcodes.values << source.barcode(record, name);
            for (const QString &name : std::as_const(visibilities.names))
                visibilities.values << source.isVisible(record, name);
            codes << source.code(record);
        }
    }

    /// Pages are counted from 0.
    QString text(const Prepared &prepared, int record, int page) const
    {
        if (prepared.barcode >= 0) {
            if (const auto &answer = barcodes.at(record, prepared.barcode))
                return *answer;
        }
        QString text;
        for (qsizetype i = 0; i < prepared.pieces.size(); ++i) {
            const TextPiece &piece = prepared.pieces.at(i);
            if (prepared.variables.at(i) >= 0)
                text += variables.at(record, prepared.variables.at(i));
            else if (piece.kind == TextPiece::Kind::Plain)
                text += piece.text;
            else if (piece.kind == TextPiece::Kind::PageNumber)
                text += QString::number(page + 1);
            else if (piece.kind == TextPiece::Kind::PageCount)
                text += QString::number(pages.size());
        }
        return text;
    }

    bool isVisible(const Prepared &prepared, int record) const
    {
        return prepared.visibility < 0 || visibilities.at(record, prepared.visibility);
    }

    /// The objects of a band as they stand with the values of a record: texts that find no room
    /// push down what stands below them. Returns by how much the band grows.
    double arrange(QList<Prepared> &band, double room, int record, int page) const
    {
        QList<double> tops, shifts(band.size(), 0);
        QList<qsizetype> downwards;
        for (const Prepared &prepared : std::as_const(band)) {
            downwards << tops.size();
            tops << prepared.object.place.top();
        }
        std::stable_sort(downwards.begin(), downwards.end(),
                         [&](qsizetype a, qsizetype b) { return tops.at(a) < tops.at(b); });
        double growth = 0;
        for (const qsizetype i : std::as_const(downwards)) {
            ReportObject &object = band[i].object;
            const double bottom = object.place.bottom();
            object.place.translate(0, shifts.at(i));
            if (!object.growsHigh || !isVisible(band.at(i), record))
                continue;
            const double free = qMax(object.mostHeight, object.place.height());
            object.mostHeight = free + room - shifts.at(i);
            const double missing = grownHeight(object, text(band.at(i), record, page)) - free;
            if (missing <= 0)
                continue;
            const double shift = qMin(room, shifts.at(i) + missing);
            growth = qMax(growth, shift);
            for (qsizetype other = 0; other < band.size(); ++other) {
                if (tops.at(other) >= bottom - 0.1)
                    shifts[other] = qMax(shifts.at(other), shift);
            }
        }
        return growth;
    }

    double growth(int page, int band, int record) const
    {
        const ReportPage &sheet = layout.pages.at(page);
        const double room = roomToGrow(sheet, sheet.bands.at(band));
        QList<Prepared> arranged = objects.at(page).at(band);
        return room > 0 ? arrange(arranged, room, record, 0) : 0;
    }

    /// What stands in a band of a page of the report.
    QList<Prepared> objectsOf(const PlacedBand &placed, int page) const
    {
        const int sheet = pages.at(page).page;
        QList<Prepared> arranged = objects.at(sheet).at(placed.band);
        const double room =
            roomToGrow(layout.pages.at(sheet), layout.pages.at(sheet).bands.at(placed.band));
        if (room > 0)
            arrange(arranged, room, placed.record, page);
        return arranged;
    }

    void paint(QPainter &painter, const Prepared &prepared, int record, int page) const
    {
        if (!isVisible(prepared, record))
            return;
        ObjectContent content;
        if (prepared.symbol >= 0)
            content.symbol = symbols.at(record, prepared.symbol);
        if (!content.symbol) {
            content.text = text(prepared, record, page);
            content.picture = prepared.picture;
        }
        paintObject(painter, prepared.object, content);
    }
};

PreparedReport::PreparedReport(const ReportTemplate &layout, ReportSource &source)
{
    source.setLayout(layout);
    const auto data = std::make_shared<Data>();
    data->layout = layout;
    data->layout.source.clear();
    data->pages = planPages(layout, source.count());
    data->firstNumber = source.firstNumber();
    data->hasLabelPages = layout.pages.size() == 1 && planPages(layout, 2).size() == 2;
    for (const ReportPage &page : layout.pages) {
        QList<QList<Prepared>> bands;
        for (const ReportBand &band : page.bands) {
            QList<Prepared> objects;
            for (const ReportObject &object : band.objects) {
                // A symbol shows even where the template hides its placeholder.
                const bool isShown = object.visible && object.printable;
                if (!isShown && object.kind != ReportObject::Kind::Picture)
                    continue;
                objects << data->prepare(object);
                if (object.growsHigh)
                    objects.last().object.mostHeight =
                        mostHeight(object, band, printableSize(page).height());
            }
            bands << objects;
        }
        data->objects << bands;
    }

    int recordCount = 0;
    for (const PlannedPage &page : std::as_const(data->pages)) {
        for (const PlacedBand &placed : page.bands)
            recordCount = qMax(recordCount, placed.record + 1);
    }
    data->ask(source, recordCount);
    // Only now it is known how high the texts get.
    data->pages = planPages(layout, source.count(), [&data](int page, int band, int record) {
        return data->growth(page, band, record);
    });
    m_data = data;
}

PreparedReport PreparedReport::onPaper(const QSizeF &paper, const QPointF &shift) const
{
    PreparedReport moved = *this;
    moved.m_paper = paper;
    moved.m_shift = shift;
    return moved;
}

int PreparedReport::pageCount() const
{
    return int(m_data->pages.size());
}

int PreparedReport::firstPage() const
{
    return m_data->hasLabelPages ? m_data->firstNumber : 1;
}

QList<int> PreparedReport::pagesOfRange(const QString &range) const
{
    QList<int> pages = numbersOfRange(range, firstPage(), lastPage());
    for (int &page : pages)
        page -= firstPage();
    return pages;
}

QSizeF PreparedReport::pageSize(int page) const
{
    return m_paper.isValid() ? m_paper : m_data->layout.pages.at(m_data->pages.at(page).page).paper;
}

void PreparedReport::paint(QPainter &painter, int page) const
{
    const PlannedPage &planned = m_data->pages.at(page);
    for (const PlacedBand &placed : planned.bands) {
        painter.save();
        painter.translate(placed.corner + m_shift);
        const QList<Prepared> objects = m_data->objectsOf(placed, page);
        for (const Prepared &prepared : objects)
            m_data->paint(painter, prepared, placed.record, page);
        painter.restore();
    }
}

QStringList PreparedReport::cutTexts() const
{
    // Thousands of labels share a few names.
    std::set<std::tuple<int, int, qsizetype, double, QString>> known;
    QStringList cut;
    for (int page = 0; page < pageCount(); ++page) {
        const PlannedPage &planned = m_data->pages.at(page);
        for (const PlacedBand &placed : planned.bands) {
            const QList<Prepared> objects = m_data->objectsOf(placed, page);
            for (qsizetype i = 0; i < objects.size(); ++i) {
                const Prepared &prepared = objects.at(i);
                if (prepared.object.kind != ReportObject::Kind::Text ||
                    !m_data->isVisible(prepared, placed.record))
                    continue;
                const QString text = m_data->text(prepared, placed.record, page);
                const bool isNew =
                    known.insert({planned.page, placed.band, i, prepared.object.mostHeight, text})
                        .second;
                if (isNew && !fitsItsPlace(prepared.object, text) && !cut.contains(text))
                    cut << text;
            }
        }
    }
    return cut;
}

QList<PrintedRecord> PreparedReport::records(int page) const
{
    const PlannedPage &planned = m_data->pages.at(page);
    const QList<ReportBand> &bands = m_data->layout.pages.at(planned.page).bands;
    const bool hasRecords = std::any_of(bands.begin(), bands.end(),
                                        [](const ReportBand &band) { return band.repeats; });
    QList<PrintedRecord> records;
    int last = -1;
    for (const PlacedBand &placed : planned.bands) {
        if (placed.record == last || (hasRecords && !bands.at(placed.band).repeats))
            continue;
        last = placed.record;
        records << PrintedRecord{m_data->firstNumber + last, m_data->codes.at(last)};
    }
    return records;
}
