#pragma once

#include <QBuffer>
#include <QByteArray>
#include <QImage>

/// Pictures are stored behind the name of their kind.
inline QByteArray storedLogo()
{
    QImage logo(40, 20, QImage::Format_RGB32);
    logo.fill(Qt::red);
    QByteArray bytes;
    QBuffer buffer(&bytes);
    logo.save(&buffer, "PNG");
    return (QByteArray("\x09TPngImage") + bytes).toHex();
}

/// 58 x 40 mm with a script, a logo, a turned text and things that no label needs.
inline QByteArray labelTemplate()
{
    return R"(<?xml version="1.0" encoding="utf-8" standalone="no"?>
<!-- шаблон склада -->
<TfrxReport Version="5.6" DotMatrixReport="False" ScriptLanguage="PascalScript" ScriptText.Text="procedure Memo1OnBeforePrint(Sender: TfrxComponent);&#13;&#10;begin&#13;&#10;  if &#60;KM&#62; = '' then Halt;&#13;&#10;end;&#13;&#10;begin&#13;&#10;end.">
  <Datasets>
    <item DataSet="frxUserDataSet1" DataSetName="frxUserDataSet1"/>
  </Datasets>
  <TfrxDataPage Name="Data" Height="1000" Left="0" Top="0" Width="1000"/>
  <TfrxReportPage Name="Page1" PaperWidth="58" PaperHeight="40" PaperSize="256" LeftMargin="0" RightMargin="0" TopMargin="0" BottomMargin="0" ColumnWidth="0" ColumnPositions.Text="">
    <TfrxMasterData Name="MasterData1" FillType="ftBrush" Height="151,18120000" Left="0" Top="18,89765" Width="219,21274" ColumnWidth="0" ColumnGap="0" DataSet="frxUserDataSet1" DataSetName="frxUserDataSet1" RowCount="0">
      <TfrxPictureView Name="Picture1" Left="7.55906" Top="7.55906" Width="83.14966" Height="83.14966"/>
      <TfrxMemoView Name="Memo1" OnBeforePrint="Memo1OnBeforePrint" Left="3.77953" Top="96.37802" Width="94.48825" Height="14.36221" Font.Charset="1" Font.Color="0" Font.Height="-8" Font.Name="Arial" Font.Style="1" ParentFont="False" Memo.UTF8W="(01) [GTIN]"/>
      <TfrxMemoView Name="Memo7" Left="3.77953" Top="109.98432" Width="94.48825" Height="14.36221" Font.Height="-8" Font.Style="1" ParentFont="False" Memo.UTF8W="(21) [KM]"/>
      <TfrxPictureView Name="Picture2" Left="113.3859" Top="7.55906" Width="94.48825" Height="22.67718" Picture.PropData=")" +
           storedLogo() + R"("/>
      <TfrxMemoView Name="Memo3" Left="98.26778" Top="37.7953" Width="86.92919" Height="60.47248" Font.Height="-11" Font.Style="1" Frame.Typ="15" HAlign="haCenter" VAlign="vaCenter" ParentFont="False" Memo.UTF8W="Шина летняя 205/55 R16 91V"/>
      <TfrxMemoView Name="Memo4" Left="188.9765" Top="37.7953" Width="26.45671" Height="109.60637" Font.Height="-11" Font.Color="255" HAlign="haCenter" Rotation="270" ParentFont="False" Memo.UTF8W="Сделано в РФ"/>
      <TfrxBarCodeView Name="BarCode1" Align="baBottom" Left="90" Top="0" Width="95" Height="45" BarType="bcCodeEAN13" Expression="" Rotation="0" ShowText="True" Text="4601234567893" WideBarRatio="2" Zoom="1"/>
      <TfrxChartView Name="Chart1" Left="0" Top="0" Width="10" Height="10" ChartData="00FF"/>
    </TfrxMasterData>
  </TfrxReportPage>
</TfrxReport>
)";
}
