#pragma once

#include "operator_books.h"
#include "practice_server.h"

class SignInService;

/// The national catalogue, as far as orders need it: the product cards in the operator's books.
class CatalogueService
{
public:
    CatalogueService(PracticeServer &server, const SignInService &signIn,
                     const OperatorBooks &books);
};
