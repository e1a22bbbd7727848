/*
 * Turns a certificate number into the text that a card keeps for it, the number and a model joined
 * by three colons. searchCertificate drops a model from the text it is given, asks the registry
 * for the models, and then either shows the failure or opens ModelChoice. The dialog copies what
 * it shows into its grid and hands back the name in the current row.
 */
#include "certificate_search.h"

#include "busy.h"
#include "dialogs.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "string_grid.h"

#include <QDialogButtonBox>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

namespace
{
// Must agree with the rows built in the constructor: cell 0 is the running number, cell 1 the
// name.
constexpr int NameColumn = 1;
const QString ModelSeparator = ":::";
} // namespace

ModelChoice::ModelChoice(const MedicalModels &found, QWidget *parent)
    : QDialog(parent)
    , m_models(new StringGrid)
{
    setWindowTitle("Выбор модели из регистрационного удостоверения");
    m_models->setObjectName("sgModelZdrav");
    GridModel &grid = m_models->grid();
    std::vector<GridModel::Row> rows;
    for (const MedicalModel &model : found.models)
        rows.push_back({QString::number(rows.size() + 1), model.name, model.russianStatus,
                        model.status, model.producer, model.excludedOn});
    grid.replaceRows(std::move(rows), 6);
    grid.setTitles({"№", "Модель", "Статус RU", "Статус", "Производитель", "Дата исключения"});
    m_models->CorrektColumn();
    // With a row current from the start, accepting at once takes the first model.
    m_models->setCurrentRow(0);

    auto *layout = new QVBoxLayout(this);
    layout->addWidget(m_models);
    // The registry may count more models than it returned, so the user is told how to enter one
    // that isn't listed.
    if (found.total > found.models.size()) {
        auto *more = new QLabel(QString("Реестр показал %1 моделей из %2. Если нужной здесь нет, "
                                        "впишите её название в карточку сами после трёх двоеточий.")
                                    .arg(found.models.size())
                                    .arg(found.total));
        more->setWordWrap(true);
        layout->addWidget(more);
    }
    auto *buttons = new QDialogButtonBox;
    buttons->addButton("&Выбрать", QDialogButtonBox::AcceptRole);
    buttons->addButton("&Закрыть", QDialogButtonBox::RejectRole);
    layout->addWidget(buttons);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    connect(m_models, &QAbstractItemView::doubleClicked, this, &QDialog::accept);
    resize(1100, 400);
}

QString ModelChoice::model() const
{
    return m_models->text(m_models->currentRow(), NameColumn);
}

std::optional<QString> searchCertificate(QWidget &window, OperatorExchange &exchange,
                                         const QString &certificate)
{
    // A model chosen before gives way to the new one.
    const QString number = certificate.section(ModelSeparator, 0, 0).trimmed();
    MedicalModels found;
    {
        // Lives only for the request: the braces end it before a message or the dialog opens.
        const Busy busy(&window);
        found = findMedicalModels(exchange.http(), exchange.state().settings, number);
    }
    if (!found.failure.isEmpty()) {
        showMessage(&window, found.failure);
        return {};
    }
    ModelChoice choice(found, &window);
    // An accepted dialog without a name counts as no choice, so that no number is returned with
    // nothing behind its colons.
    if (choice.exec() != QDialog::Accepted || choice.model().isEmpty())
        return {};
    return number + ModelSeparator + choice.model();
}
