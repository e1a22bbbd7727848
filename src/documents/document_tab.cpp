#include "document_tab.h"

#include "document_checks.h"
#include "program_state.h"
#include "upload_file.h"

DocumentTab::DocumentTab(const DocumentParts &parts, QWidget *parent)
    : QWidget(parent)
    , m_parts(parts)
    , m_state(parts.state)
    , m_fields(parts.state,
               [this](const QStringList &codes) { return haveLeft(m_parts.exchange, codes); })
{
    connect(&m_fields, &DocumentFields::edited, this, &DocumentTab::edited);
}

bool DocumentTab::saveFile(const UploadFile &file, const QByteArray &document)
{
    if (!saveUploadFile(this, file, document))
        return false;
    documentTried(true);
    return true;
}

void DocumentTab::documentTried(bool isGone)
{
    m_fields.tried(identifiers(m_state.codeTable), isGone);
    afterSending();
}
