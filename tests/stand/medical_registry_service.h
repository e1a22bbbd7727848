#pragma once

#include "practice_server.h"

/// The health ministry's registry: it knows one certificate, of masks.
class MedicalRegistryService
{
public:
    static constexpr const char *UserKey = "5c1e7a90-0000-4000-8000-000000000538";
    static constexpr const char *Certificate = "РЗН 2015/3359";

    explicit MedicalRegistryService(PracticeServer &server);
};
