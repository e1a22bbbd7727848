#pragma once

#include <QString>

class QWidget;

/// A document that the user uploads himself in his account with the operator.
struct UploadFile {
    QString title = {};    ///< of the file dialog
    QString filter = {};   ///< "Файл ввода в оборот (*.xml)"
    QString fileName = {}; ///< proposed, without its suffix
    QString success = {};  ///< what was written, with the blanks before the file's name
};

/// Asks where the document is to lie, writes it there and tells the user. False when he cancelled
/// or it can't be written.
bool saveUploadFile(QWidget *asking, const UploadFile &file, const QByteArray &document);
