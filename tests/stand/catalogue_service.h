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

    /// The card that the request asks for.
    enum class Cards { Own, All };
    PracticeReply tell(const PracticeRequest &request, Cards cards) const;

private:
    Json describe(const ProductCard &card) const;

    PracticeServer &m_server;
    const SignInService &m_signIn;
    const OperatorBooks &m_books;
};
