#pragma once

#include "upd_document.h"

/// The document in a УПД file of any maker, in windows-1251 or UTF-8; nothing when it is no such
/// file.
std::optional<UpdDocument> readUpd(const QByteArray &xml);
