#include "test_registry.h"
#include "xml_document.h"

class TestXmlDocument : public QObject
{
    Q_OBJECT

private slots:
    void writesWhatTheUploadPageTakes()
    {
        XmlDocument xml;
        xml.open("return", {{"version", "1"}, {"note", "a\"b<"}});
        xml.add("number", "№ 5 <&\" Ф");
        xml.open("list");
        xml.addCode("ki", "01046<&]]>\"x");
        xml.close();
        QCOMPARE(xml.bytes(), "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\r\n"
                              "<return version=\"1\" note=\"a&quot;b&lt;\">\r\n"
                              "  <number>№ 5 &lt;&amp;&quot; Ф</number>\r\n"
                              "  <list>\r\n"
                              "    <ki><![CDATA[01046<&]]]]><![CDATA[>\"x]]></ki>\r\n"
                              "  </list>\r\n"
                              "</return>\r\n");
    }

    void canLeaveOutTheDeclaration()
    {
        XmlDocument xml(4, XmlDocument::Declaration::No);
        xml.open("return");
        xml.add("paid", "true");
        QCOMPARE(xml.bytes(), "<return>\r\n    <paid>true</paid>\r\n</return>\r\n");
    }
};

REGISTER_TEST(TestXmlDocument)
#include "test_xml_document.moc"
