#include "scanned_code_input.h"

#include "caps_lock.h"
#include "marking_code.h"

#include <QKeyEvent>

#include <algorithm>

namespace
{
bool hasCyrillicLetter(QStringView text)
{
    return std::any_of(text.begin(), text.end(),
                       [](QChar c) { return (c >= u'А' && c <= u'я') || c == u'Ё' || c == u'ё'; });
}

QString typedText(const QObject *editor)
{
    return editor->property("text").toString();
}
} // namespace

QWidget *ScannedCodeInput::createEditor(QWidget *parent, const QStyleOptionViewItem &option,
                                        const QModelIndex &index) const
{
    QWidget *editor = QStyledItemDelegate::createEditor(parent, option, index);
    new CapsLockOff(editor);
    return editor;
}

void ScannedCodeInput::setModelData(QWidget *editor, QAbstractItemModel *model,
                                    const QModelIndex &index) const
{
    const QString text = typedText(editor);
    const bool refused = hasCyrillicLetter(text);
    model->setData(index,
                   refused ? QString() : splitAfterIdentifier(withoutMarker(text)).identifier);
    if (refused)
        emit wrongLayout();
}

bool ScannedCodeInput::eventFilter(QObject *editor, QEvent *event)
{
    if (event->type() == QEvent::KeyPress) {
        const int key = static_cast<QKeyEvent *>(event)->key();
        if (key == Qt::Key_Return || key == Qt::Key_Enter) {
            // Qt would close the editor a moment later. By then a fast scanner has typed the first
            // characters of its next code into it.
            auto *field = static_cast<QWidget *>(editor);
            const bool accepted = !hasCyrillicLetter(typedText(editor));
            emit commitData(field);
            emit closeEditor(field);
            if (accepted)
                emit entered();
            return true;
        }
    }
    return QStyledItemDelegate::eventFilter(editor, event);
}
