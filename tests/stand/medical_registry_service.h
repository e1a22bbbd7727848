#pragma once

#include "practice_server.h"

/// The health ministry's registry: it knows one certificate, of masks.
class MedicalRegistryService
{
public:
    inline static const QString UserKey = "5c1e7a90-0000-4000-8000-000000000538";
    inline static const QString Certificate = "РЗН 2015/3359";

    explicit MedicalRegistryService(PracticeServer &server);
};
