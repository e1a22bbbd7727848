#include "phone_typing.h"

#include "caps_lock.h"
#include "marking_code.h"

#include <QGuiApplication>
#include <QHash>

// Last: its macros take the names of others.
#include <X11/XKBlib.h>
#include <X11/extensions/XTest.h>
#include <X11/keysym.h>

namespace
{
struct Key {
    KeyCode code;
    int layout;
    bool shift;
    bool control = false;
};

::Display *display()
{
    auto *x11 = qApp->nativeInterface<QNativeInterface::QX11Application>();
    return x11 ? x11->display() : nullptr;
}

KeySym symbolOf(QChar c)
{
    static const QString cyrillic = u"юабцдефгхийклмнопярстужвьызшэщчъ"
                                    u"ЮАБЦДЕФГХИЙКЛМНОПЯРСТУЖВЬЫЗШЭЩЧЪ"_qs;
    if (const qsizetype place = cyrillic.indexOf(c); place >= 0)
        return XK_Cyrillic_yu + KeySym(place);
    if (c == u'ё' || c == u'Ё')
        return c == u'ё' ? XK_Cyrillic_io : XK_Cyrillic_IO;
    if (c == u'\t')
        return XK_Tab;
    // Further up lie the symbols of keys such as Enter and Escape.
    return c.unicode() < 0x100 ? c.unicode() : NoSymbol;
}

QHash<KeySym, Key> keyboard(::Display *x)
{
    QHash<KeySym, Key> keys;
    int first = 0;
    int last = 0;
    XDisplayKeycodes(x, &first, &last);
    for (int layout = 0; layout < XkbNumKbdGroups; ++layout) {
        for (const bool shift : {false, true}) {
            for (int code = first; code <= last; ++code) {
                const KeySym symbol = XkbKeycodeToKeysym(x, KeyCode(code), layout, shift);
                if (symbol != NoSymbol && !keys.contains(symbol))
                    keys.insert(symbol, {KeyCode(code), layout, shift});
            }
        }
    }
    return keys;
}

void press(::Display *x, const Key &key, KeyCode shift, KeyCode control)
{
    XkbLockGroup(x, XkbUseCoreKbd, unsigned(key.layout));
    const KeyCode held = key.control ? control : key.shift ? shift : 0;
    if (held)
        XTestFakeKeyEvent(x, held, True, 0);
    XTestFakeKeyEvent(x, key.code, True, 0);
    XTestFakeKeyEvent(x, key.code, False, 0);
    if (held)
        XTestFakeKeyEvent(x, held, False, 0);
}
} // namespace

bool canTypeIntoPrograms()
{
    // Under Wayland only the few programs that still speak X11 would get the keys.
    int ignored = 0;
    return display() && qEnvironmentVariableIsEmpty("WAYLAND_DISPLAY") &&
           XTestQueryExtension(display(), &ignored, &ignored, &ignored, &ignored);
}

bool typeIntoFrontWindow(const QString &text, bool enterAfterwards)
{
    if (!canTypeIntoPrograms())
        return false;
    ::Display *x = display();
    const QHash<KeySym, Key> keys = keyboard(x);
    QList<Key> toPress;
    for (const QChar c : text) {
        // Keyboards have no GS; scanners that type send this in its place.
        const auto key = keys.constFind(c == GS ? XK_bracketright : symbolOf(c));
        if (key == keys.constEnd())
            return false;
        toPress << *key;
        toPress.last().control = c == GS;
    }
    if (enterAfterwards && keys.contains(XK_Return))
        toPress << keys.value(XK_Return);

    XkbStateRec before{};
    XkbGetState(x, XkbUseCoreKbd, &before);
    const bool wasLocked = setCapsLock(false); // it would turn the letters round
    const KeyCode shift = XKeysymToKeycode(x, XK_Shift_L);
    const KeyCode control = XKeysymToKeycode(x, XK_Control_L);
    for (const Key &key : std::as_const(toPress))
        press(x, key, shift, control);
    XkbLockGroup(x, XkbUseCoreKbd, before.locked_group);
    if (wasLocked)
        setCapsLock(true);
    XFlush(x);
    return true;
}
