#pragma once

#include "edo_list.h"

class QWidget;

// What the user can have done with a document of EDO Lite, wherever he meets it. Each tells him how
// it went.

/// Opens the printed form in the program that the desktop has for PDF.
void ViewPDF_EDO(QWidget *asking, OperatorExchange &exchange, const ListedEdoDocument &document);

enum class EdoFile { Xml, Pdf, Zip };
/// Downloads the document into a file that the user chooses. The name is the one proposed.
void saveEdoFile(QWidget *asking, OperatorExchange &exchange, const ListedEdoDocument &document,
                 EdoFile file, const QString &name);

/// Asks who signs, and accepts an incoming document. True when it is signed.
bool acceptFromUser(QWidget *asking, OperatorExchange &exchange, const ListedEdoDocument &document);
