/*
 * Tests IniFile against one file in a temporary folder, comparing both the values it reads and the
 * bytes it leaves. Where the layout counts, a test lays down raw bytes with put(), works on them
 * through one or more IniFile objects and looks at the result with bytes(), which bypasses the
 * class. init() removes the file before each test function and each data row, so none finds what
 * another has left in it. The later tests go beyond the text, to file rights, failed writes and a
 * process killed while writing.
 */
#include "ini_file.h"

#include "secrets.h"
#include "test_registry.h"
#include "text.h"

#include <QTemporaryDir>

#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

class TestIniFile : public QObject
{
    Q_OBJECT

private:
    QTemporaryDir m_folder;
    QString m_name;

    // Truncates and rewrites the file in place, so it stays the same file for whoever watches it.
    // A QVERIFY that fails in here returns only from this helper: the test is marked as failed,
    // but its remaining lines still run.
    void put(const QByteArray &bytes) const
    {
        QFile file(m_name);
        QVERIFY(file.open(QIODevice::WriteOnly));
        file.write(bytes);
    }

    // A file that can't be opened gives the same empty array as an empty file.
    QByteArray bytes() const
    {
        QFile file(m_name);
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }

    // stat() follows links, so the rights are those of the target. The mask keeps the sticky bit
    // and drops the file type. If stat() fails, the zeroed struct gives 0, which matches none of
    // the expected rights.
    static int rightsOf(const QString &name)
    {
        struct stat file = {};
        ::stat(QFile::encodeName(name).constData(), &file);
        return int(file.st_mode & 07777);
    }

private slots:
    void init()
    {
        m_name = m_folder.filePath("Gondavel.ini");
        QFile::remove(m_name);
    }

    void readsWhatPeopleAndOlderProgramsWrote()
    {
        // The u prefix holds for both joined literals, so the whole text is converted to
        // Windows-1251. It has a key above the first section, blanks round names and values, and a
        // second section that differs from the first only in case.
        put(toWindows1251(u"above=all\r\n[Ovner]\r\n INN = 7701 \r\nUser=\"ООО \"Шина\"\"\r\n"
                          "Empty=\r\n;Old=1\r\nPart='a b'\r\n[OVNER]\r\nSecond=1"));
        const IniFile ini(m_name);
        QCOMPARE(ini.ReadString("ovner", "inn"), "7701");
        // Only the outer pair of quotes is taken off; those round the name inside belong to the
        // value.
        QCOMPARE(ini.ReadString("Ovner", "User"), "ООО \"Шина\"");
        // A key that is there with nothing after the equals sign counts as present, so the default
        // isn't used.
        QCOMPARE(ini.ReadString("Ovner", "Empty", "default"), "");
        QCOMPARE(ini.ReadString("Ovner", "Missing", "default"), "default");
        QCOMPARE(ini.ReadString("Ovner", "Old", "default"), "default");
        QCOMPARE(ini.ReadString("Ovner", "above", "default"), "default");
        QCOMPARE(ini.ReadString("Ovner", "Part"), "a b");
        // Names come without blanks but in the case they were written in. "Second" is absent,
        // because of two sections with one name the first is the one that is read.
        QCOMPARE(ini.ReadSection("Ovner"), QStringList({"INN", "User", "Empty", "Part"}));
        QCOMPARE(ini.ReadSectionValues("Ovner").mid(0, 3),
                 QStringList({"INN=7701", "User=ООО \"Шина\"", "Empty="}));
    }

    void readsWhatAnEditorSavedAsUtf8()
    {
        put("\xEF\xBB\xBF[Ovner]\r\nINN=7701\r\nUser=ООО «Шина»\r\n;Владелец\r\n");
        IniFile ini(m_name);
        QCOMPARE(ini.ReadString("Ovner", "INN"), "7701");
        QCOMPARE(ini.ReadString("Ovner", "User"), "ООО «Шина»");
        // From the next write on older versions can read it too.
        QVERIFY(ini.WriteString("Ovner", "Size", "РЁ"));
        // The write turns the whole file into Windows-1251 and drops the byte order mark. The new
        // key goes after the section's last key, ahead of the comment that ends the file.
        QCOMPARE(bytes(), toWindows1251(u"[Ovner]\r\nINN=7701\r\nUser=ООО «Шина»\r\nSize=РЁ\r\n"
                                        ";Владелец\r\n"));
        // In Windows-1251 "РЁ" is the bytes D0 A8, which read as UTF-8 would be "Ш". Without the
        // mark the value must not be taken for UTF-8.
        QCOMPARE(IniFile(m_name).ReadString("Ovner", "Size"), "РЁ");

        // The mark promises UTF-8, yet the byte C0 can't occur in it. That line is read as
        // Windows-1251, where C0 is the Cyrillic "А", while the line above is still read as UTF-8.
        put("\xEF\xBB\xBF[A]\r\nhouse=5А\r\nolder=5\xC0\r\n"); // an older version has added one
        QCOMPARE(IniFile(m_name).ReadSectionValues("A"), QStringList({"house=5А", "older=5А"}));
    }

    void leavesForeignLinesAlone()
    {
        // Mixes LF and CRLF, and ends in bytes without a line break. 0x98 has no character in
        // Windows-1251, so it would be lost if untouched lines were decoded and encoded again.
        put("; by hand\n\r\n[A]\r\n#x\r\nk = 1\r\nlast=2\r\n\r\n; about B\r\n[ B ]\nz=\x98\xff");
        IniFile ini(m_name);
        // Matches "[A]" and "k" regardless of case. What stands before the equals sign stays, so
        // "k = 1" becomes "k =3".
        QVERIFY(ini.WriteString("a", "K", "3"));
        QVERIFY(ini.WriteString("A", "new", "4"));
        // "[ B ]" is found without its blanks. Its last line has no line break, so one has to be
        // added first, or the new key would run on from the value of z.
        QVERIFY(ini.WriteString("b", "more", "5"));
        QVERIFY(ini.WriteString("C", "c", "6"));
        QVERIFY(ini.DeleteKey("A", "last"));
        QCOMPARE(bytes(), "; by hand\n\r\n[A]\r\n#x\r\nk =3\r\nnew=4\r\n\r\n; about B\r\n"
                          "[ B ]\nz=\x98\xff\r\nmore=5\r\n[C]\r\nc=6\r\n");
        // The section goes from its header on. The comment "; about B" stands above the header and
        // therefore stays.
        QVERIFY(ini.EraseSection("B"));
        QCOMPARE(bytes(), "; by hand\n\r\n[A]\r\n#x\r\nk =3\r\nnew=4\r\n\r\n; about B\r\n"
                          "[C]\r\nc=6\r\n");
    }

    void writesManyValuesAtOnce()
    {
        put("[A]\r\nk=1\r\nold=2\r\n");
        IniFile ini(m_name);
        // A null value removes the key, an empty one is written as "x=". Removing "none", which
        // isn't there, still counts as success.
        QVERIFY(
            ini.WriteAll({{"A", "k", "3"}, {"A", "old", {}}, {"B", "x", ""}, {"A", "none", {}}}));
        QCOMPARE(bytes(), "[A]\r\nk=3\r\n[B]\r\nx=\r\n");
    }

    void keepsTexts_data()
    {
        QTest::addColumn<QString>("section");
        QTest::addColumn<QString>("key");
        QTest::addColumn<QString>("value");
        QTest::addColumn<QString>("expected");
        // For values that must come back exactly as they were given.
        const auto same = [](const char *name, const QString &value) {
            QTest::newRow(name) << "S"
                                << "k" << value << value;
        };
        same("empty", "");
        same("blanks at the ends", "  a\t");
        same("only a blank", " ");
        same("quotes at the ends", "\"a\" and 'b'");
        same("one quote", "\"");
        same("a quoted name", "ООО \"Шина\"");
        same("a value like a section", "[S2]");
        same("equals signs and semicolons", "a=b;c");
        // The literal is split because a hex escape takes in all hex digits that follow:
        // "\x1D91EE11" would be read as one number too large for a char.
        same("a check part", "\x1D"
                             "91EE11\x1D"
                             "92=");
        same("32768 characters", QString(32768, u'щ'));
        // Each line break, CR LF counting as one, becomes a blank. Written as it is, the value
        // would add a key "Forged" and a section "T".
        QTest::newRow("line breaks") << "S"
                                     << "k"
                                     << "a\r\nForged=1\n[T]\rb"
                                     << "a Forged=1 [T] b";
        // The emoji takes two UTF-16 units but becomes a single question mark.
        QTest::newRow("not in the code page") << "S"
                                              << "k"
                                              << "Қазақ 😀 шина"
                                              << "?аза? ? шина";
        QTest::newRow("section with a bracket") << "a]b"
                                                << "k"
                                                << "v"
                                                << "v";
        QTest::newRow("section with a line break") << "a]\r\nForged=1"
                                                   << "k"
                                                   << "v"
                                                   << "v";
        // Written as it is, the line "Forged=1=v" would be read as the key "Forged" with the value
        // "1=v".
        QTest::newRow("key with an equals sign") << "S"
                                                 << "Forged=1"
                                                 << "v"
                                                 << "v";
        QTest::newRow("key like a section") << "S"
                                            << "[T]"
                                            << "v"
                                            << "v";
        QTest::newRow("key like a comment") << "S"
                                            << ";k"
                                            << "v"
                                            << "v";
        QTest::newRow("key with a line break") << "S"
                                               << "k\nForged"
                                               << "v"
                                               << "v";
    }

    // Writes the text between two plain keys, so damage to the lines around it shows as well.
    // Sections and keys are looked up by the names they were written with, whatever stands for
    // them in the file.
    void keepsTexts()
    {
        QFETCH(QString, section);
        QFETCH(QString, key);
        QFETCH(QString, value);
        QFETCH(QString, expected);
        IniFile ini(m_name);
        QVERIFY(ini.WriteString("S", "before", "1"));
        QVERIFY(ini.WriteString(section, key, value));
        QVERIFY(ini.WriteString("S", "after", "2"));

        // A second object has to get the values from the file, not from anything the writing
        // object remembers.
        const IniFile other(m_name);
        QCOMPARE(other.ReadString(section, key, "missing"), expected);
        QCOMPARE(other.ReadString("S", "before"), "1");
        QCOMPARE(other.ReadString("S", "after"), "2");
        // No part of a name or value may have turned into a key of its own, in whichever section.
        for (const QString &name : other.ReadSections())
            QCOMPARE(other.ReadString(name, "Forged", "none"), "none");
        QVERIFY(!other.ReadSections().contains("T"));
        // A second write finds the key again.
        QVERIFY(ini.WriteString(section, key, "x"));
        QCOMPARE(other.ReadString(section, key), "x");
        // Section "S" gives its header, "before", the key and "after", so 4 lines; another section
        // adds its own header, so 5. One more would mean that the second write had added the key
        // anew.
        QCOMPARE(bytes().count('\n'), section == "S" ? 4 : 5);
    }

    void readsNumbers_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<int>("number");
        QTest::newRow("decimal") << "-12" << -12;
        QTest::newRow("hexadecimal") << "0x1F" << 31;
        // 7 is the default that readsNumbers() passes, so these rows expect the text to be
        // refused.
        QTest::newRow("no digits") << "0x" << 7;
        QTest::newRow("letters") << "abc" << 7;
        QTest::newRow("empty") << "" << 7;
    }

    void readsNumbers()
    {
        QFETCH(QString, text);
        IniFile ini(m_name);
        ini.WriteString("S", "k", text);
        QTEST(ini.ReadInteger("S", "k", 7), "number");
    }

    void keepsTypedValues()
    {
        IniFile ini(m_name);
        // Has no milliseconds, since the written form ends with the seconds and the value read
        // back must be equal.
        const QDateTime time(QDate(2026, 12, 25), QTime(14, 37, 52));
        ini.WriteBool("S", "bool", true);
        ini.WriteString("S", "two", "2");
        ini.WriteDate("S", "date", time.date());
        ini.WriteDateTime("S", "time", time);
        ini.WriteFloat("S", "float", 1234567.5);
        // The length is given because the first byte is zero and would otherwise end the array.
        ini.WriteBinaryStream("S", "bytes", QByteArray("\0\xAB", 2));
        // Fixes the written forms: day before month, a comma in fractions, bytes as capital hex
        // digits.
        QCOMPARE(ini.ReadSectionValues("S"),
                 QStringList({"bool=1", "two=2", "date=25.12.2026", "time=25.12.2026 14:37:52",
                              "float=1234567,5", "bytes=00AB"}));
        QVERIFY(ini.ReadBool("S", "two"));
        QVERIFY(ini.ReadBool("S", "none", true));
        QCOMPARE(ini.ReadDate("S", "date"), time.date());
        // "1" is no date, so the default comes back; below, a date with a time is no number
        // either.
        QCOMPARE(ini.ReadDate("S", "bool", time.date()), time.date());
        QCOMPARE(ini.ReadDateTime("S", "time"), time);
        QCOMPARE(ini.ReadFloat("S", "float"), 1234567.5);
        QCOMPARE(ini.ReadFloat("S", "time", 0.5), 0.5);
        QCOMPARE(ini.ReadBinaryStream("S", "bytes"), QByteArray("\0\xAB", 2));
    }

    void severalObjectsWorkOnOneFile()
    {
        IniFile first(m_name);
        IniFile second(m_name);
        // Each object must see the other's write at once. Most rounds replace a digit by another
        // and leave the file's size as it was, so the size alone wouldn't give the change away.
        for (int i = 0; i < 50; ++i) {
            QVERIFY(first.WriteInteger("S", "first", i));
            QCOMPARE(second.ReadInteger("S", "first"), i);
            QVERIFY(second.WriteInteger("S", "second", i));
            QCOMPARE(first.ReadInteger("S", "second"), i);
        }
        put("[S]\r\nfirst=77\r\n"); // in place, by a foreign editor
        QCOMPARE(first.ReadInteger("S", "first"), 77);
        // put() has replaced the whole file, so a key remembered from before must be gone too.
        QCOMPARE(first.ReadInteger("S", "second", -1), -1);
    }

    /// A network drive may tell of its files as they were a second ago.
    void aNumberIsGivenOutOnceThoughTheDriveTellsLate()
    {
        const timespec longAgo[2] = {{1'000'000'000, 0}, {1'000'000'000, 0}};
        // Sets the access and modification times back to the same old moment after each write. As
        // "Namber=5" and "Namber=6" are equally long, neither size nor modification time tells the
        // two files apart.
        const auto putUnseen = [&](const QByteArray &bytes) {
            put(bytes);
            QCOMPARE(::utimensat(AT_FDCWD, QFile::encodeName(m_name).constData(), longAgo, 0), 0);
        };
        putUnseen("[SSCC]\r\nNamber=5\r\n");
        IniFile file(m_name);
        QCOMPARE(file.ReadInteger("SSCC", "Namber"), 5);
        putUnseen("[SSCC]\r\nNamber=6\r\n"); // by another computer
        int given = 0;
        // The function given to Revise() reads the number and returns the changes to be written.
        // It must see the 6 from the file and not the 5 read before, or the same number would be
        // given out twice.
        QVERIFY(file.Revise([&] {
            given = file.ReadInteger("SSCC", "Namber");
            return QList<IniFile::Change>{{"SSCC", "Namber", QString::number(given + 1)}};
        }));
        QCOMPARE(given, 6);
    }

    void keepsTheRightsOfAFile()
    {
        put("[S]\r\n");
        ::chmod(QFile::encodeName(m_name).constData(), 0664);
        const QString link = m_folder.filePath("link.ini");
        QVERIFY(QFile::link(m_name, link));
        // Writing through the link must change its target and leave the link a link. Putting a new
        // file in the link's place would fail the next two checks.
        QVERIFY(IniFile(link).WriteString("S", "k", "v"));
        QVERIFY(QFileInfo(link).isSymLink());
        QCOMPARE(bytes(), "[S]\r\nk=v\r\n");
        QCOMPARE(rightsOf(m_name), 0664);
    }

    void aNewFileIsForThoseWhoMayWriteTheFolder_data()
    {
        QTest::addColumn<int>("folder");
        QTest::addColumn<int>("file");
        QTest::addColumn<int>("key");
        // Rights to write the folder carry over to the settings file, while the key file gives the
        // others only the right to read. With the sticky bit, as in 01777, both belong to the
        // owner alone.
        QTest::newRow("own") << 0755 << 0600 << 0600;
        QTest::newRow("of a group") << 0775 << 0660 << 0640;
        QTest::newRow("everybody's") << 0777 << 0666 << 0644;
        QTest::newRow("everybody's own files") << 01777 << 0600 << 0600;
    }
    void aNewFileIsForThoseWhoMayWriteTheFolder()
    {
        QFETCH(int, folder);
        // A folder for each row, as its rights are changed and m_folder is shared with the other
        // tests.
        const QTemporaryDir shared;
        ::chmod(QFile::encodeName(shared.path()).constData(), mode_t(folder));
        const QString settings = shared.filePath("Gondavel.ini");
        QVERIFY(IniFile(settings).WriteString("S", "k", "v"));
        QTEST(rightsOf(settings), "file");

        const QString keyFile = shared.filePath("Gondavel.key");
        // Sealing has to create the key file, as rightsOf() would give 0 for a missing one.
        QVERIFY(Secrets(keyFile, settings).seal("secret"));
        QTEST(rightsOf(keyFile), "key");
    }

    void tellsOfEachFailedWriteOnce()
    {
        QStringList messages;
        IniFile::setWriteFailureHandler([&](const QString &text) { messages << text; });
        // The handler is kept outside this function and refers to messages. The guard is declared
        // after messages and so runs before that list is destroyed, also when a check fails and
        // returns early.
        const auto restore = qScopeGuard([] { IniFile::setWriteFailureHandler({}); });

        // A folder in the place of the file makes the first write fail, a missing parent folder
        // the second.
        const QString folder = m_folder.filePath("a folder.ini");
        QVERIFY(QDir().mkpath(folder));
        QVERIFY(!IniFile(folder).WriteString("S", "k", "v"));
        const QString nowhere = m_folder.filePath("missing/x.ini");
        IniFile ini(nowhere);
        QVERIFY(!ini.WriteString("S", "k", "v"));
        QCOMPARE(ini.ReadString("S", "k", "none"), "none");
        // Each message is the path of the file, and the read from the missing file has added none.
        QCOMPARE(messages, QStringList({folder, nowhere}));
    }

    // Two processes write, one of them is killed again and again, at any moment.
    void aKilledWriteLosesNothing()
    {
        // Long, so that a write cut short would show as a value of the wrong length.
        const QString value(20000, 'x');
        IniFile ini(m_name);
        ini.WriteString("Keep", "token", "abc");
        ini.WriteString("Child", "round", "0 " + value);

        int changes = 0;
        // On a busy computer the other process may not get to write for a while.
        for (int i = 1; i <= 40 || (changes == 0 && i <= 2000); ++i) {
            const QString before = ini.ReadString("Child", "round");
            const pid_t child = ::fork();
            QVERIFY(child >= 0);
            if (child == 0) {
                // A lock that another thread held during the fork may stop it for ever, with the
                // folder locked, for which the parent then waits.
                ::alarm(10);
                IniFile own(m_name);
                // Never returns, so the child can't run on into the parent's checks; it ends by
                // the kill or by the alarm.
                for (int round = 1;; ++round)
                    own.WriteString("Child", "round", QString::number(round) + ' ' + value);
            }
            // Must succeed although the child killed in the round before may have been in the
            // middle of a write.
            QVERIFY(ini.WriteInteger("Parent", QString::number(i), i));
            QTest::qSleep(1 + std::rand() % 12);
            ::kill(child, SIGKILL);
            ::waitpid(child, nullptr, 0);

            QCOMPARE(ini.ReadString("Keep", "token"), "abc");
            // One key was added in each round, so a smaller count means that a write by the child
            // undid one by the parent.
            QCOMPARE(ini.ReadSection("Parent").size(), i);
            const QString after = ini.ReadString("Child", "round");
            QCOMPARE(after.section(' ', 1), value);
            // The child counts from 1 in each round, so a write that leaves the same number as
            // before isn't counted.
            changes += after != before;
        }
        // Without a single write by the child, the checks above would have proved nothing about
        // two writers.
        QVERIFY(changes > 0);
    }
};

REGISTER_TEST(TestIniFile)
#include "test_ini_file.moc"
