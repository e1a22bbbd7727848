#pragma once

#include "json.h"
#include "operator_books.h"
#include "practice_server.h"

class SignInService;

/// The national catalogue: the product cards in the operator's books, with a page and a picture
/// each.
class CatalogueService
{
public:
    CatalogueService(PracticeServer &server, const SignInService &signIn,
                     const OperatorBooks &books);

private:
    Json describe(const ProductCard &card) const;

    PracticeServer &m_server;
};
