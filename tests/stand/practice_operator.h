/*
 * Builds the operator's services around one server and one set of books, so that what one service
 * writes there the others can read. Members are built in the order of their declaration, so each
 * has to stand below all that its initializer names: edo below monitoring, cards below catalogue.
 */
#pragma once

#include "card_workshop.h"
#include "edo_service.h"
#include "medical_registry_service.h"
#include "monitoring_service.h"
#include "operator_books.h"
#include "practice_server.h"
#include "sign_in_service.h"
#include "station_reports.h"
#include "station_service.h"

/// All services of the operator on one practice server:
///
///     PracticeOperator stand;
///     stand.server.writeHosts(settings);
///     stand.books.addCard({.gtin = "04601234567893", .name = "Шина"});
///     connection.setClientToken(stand.signIn.giveClientToken(inn));
///     connection.setOmsId(StationService::omsId(inn));
struct PracticeOperator {
    // With port 0 the system picks a free one, which server.url() then contains.
    explicit PracticeOperator(quint16 port = 0)
        : server(port)
    {
    }

    PracticeServer server;
    SignInService signIn{server};
    OperatorBooks books;
    StationService station{server, signIn, books};
    StationReports reports{server, signIn, books};
    MonitoringService monitoring{server, signIn, books};
    CatalogueService catalogue{server, signIn, books};
    EdoService edo{server, signIn, books, monitoring};
    CardWorkshop cards{server, signIn, catalogue, books};
    MedicalRegistryService medicalRegistry{server};
};
