/*
 * Writes formulas into one cell of a small document, one after another, and compares the text that
 * the cell then shows with tables of expected texts. A case passes through the whole document,
 * from the written formula to the shown result, so parsing, calculating and formatting are all
 * tested together. One table crosses formulas with five kinds of cells, and the other gives a
 * single result for a formula. The cases share the document and its one result cell, but as each
 * writes before it reads, they may run in any order.
 */
import { expect, test } from 'vitest';
import { readName } from '../../cells/addresses';
import { SheetDocument } from '../../SheetDocument';

/**
 * A line with "# " begins a sheet, and the lines below are its rows. The values are chosen for
 * edge cases: "Bread" twice and "tea" in small letters, an item with a real "*" in its name,
 * "free" among the amounts, and gaps in A5 and B6. Many results rest on them. The "B*" sum is 12.5
 * + 0 + 100 = 112.5. No row has both of its first two cells empty, so COUNTIFS over the whole
 * columns gives 1048576 rows less these 7, which is 1048569.
 */
const sheets = `# Kinds
2.5,Tea,2024-02-29,,=NA()
# Sales
Item,Sold,Amount,Paid
Bread,2024-01-31,12.5,TRUE
tea,2024-02-29,-3,FALSE
Bread,2023-12-31,0,TRUE
,2024-05-17,7.25,FALSE
Salt,,free,TRUE
Buns*,2024-02-01,100,FALSE
# Hours
08:30,17:15,0:45
8:00 AM,5:30 PM,22:00`;

/**
 * Built once for all cases. They write nothing but H9, so the data above stay as they are, and no
 * formula in the tables reads H9 or a range around it, which would make the formula depend on
 * itself.
 */
const document = new SheetDocument('test', sheets, () => 1);

/**
 * What a formula shows, as text. The formula has to come with its "=", which both tests put in
 * front. The result of the case before is simply overwritten, so nothing has to be cleared.
 */
function resultOf(formula: string): string {
	// The "!" holds because H9 is a valid name. The cell lies outside the first row, which is all
	// that the formulas read of this sheet.
	document.writeCells({}, 0, [[readName('H9')!, formula]]);
	// The first sheet is Kinds. That is why the formulas name its cells without a sheet, as in A1
	// or C1, while those of the others need "Sales." or "Hours.".
	const [sheet] = document.sheets;
	// A time is preferred to the plain text of the cell. With "??", only a missing time leads on
	// to the other one. An empty text counts as a result as well: T of a number is expected to
	// show nothing.
	return sheet.timeAt(readName('H9')!) ?? sheet.shownAt(readName('H9')!);
}

/**
 * Cuts a table into lines, and these at each "|". The outer trim removes the line breaks at both
 * ends, which would otherwise become rows of their own. A blank column stays as an empty text, so
 * T(?) yields "T(?)", "", "Tea", "", "", "#N/A". No formula or result may contain "|", and blanks
 * at the ends of a result can't be tested here.
 */
const rowsOf = (table: string) =>
	table
		.trim()
		.split('\n')
		.map((line) => line.split('|').map((text) => text.trim()));

/** What each function makes of a cell. 2024-02-29 is day 45351. */
const ofKinds = rowsOf(`
	?                        | 2.5   | Tea     | 2024-02-29 | 0     | #N/A
	?+1                      | 3.5   | #VALUE! | 2024-03-01 | 1     | #N/A
	?&"!"                    | 2.5!  | Tea!    | 2/29/2024! | !     | #N/A
	?=""                     | FALSE | FALSE   | FALSE      | TRUE  | #N/A
	?>100                    | FALSE | TRUE    | TRUE       | FALSE | #N/A
	SUM(?,1)                 | 3.5   | 1       | 45352      | 1     | #N/A
	AVERAGE(?,1.5)           | 2     | 1.5     | 22676.25   | 1.5   | #N/A
	MIN(?,100)               | 2.5   | 100     | 100        | 100   | #N/A
	MAX(?,1)                 | 2.5   | 1       | 2024-02-29 | 1     | #N/A
	MEDIAN(?,1,2)            | 2     | 1.5     | 2          | 1.5   | #N/A
	LARGE(?,1)               | 2.5   | #NUM!   | 2024-02-29 | #NUM! | #N/A
	RANK(?,A1:C1)            | 2     | #VALUE! | 1          | #N/A  | #N/A
	COUNT(?)                 | 1     | 0       | 1          | 0     | 0
	COUNTA(?)                | 1     | 1       | 1          | 0     | 1
	COUNTBLANK(?)            | 0     | 0       | 0          | 1     | 0
	COUNTIF(?,"<>tea")       | 1     | 0       | 1          | 1     | 1
	SUMIF(?,">0")            | 2.5   | 0       | 45351      | 0     | 0
	SUMIFS(?,?,">0")         | 2.5   | 0       | 45351      | 0     | 0
	SUMPRODUCT(?,2)          | 5     | 0       | 90702      | 0     | #N/A
	ROUND(?,0)               | 3     | #VALUE! | 45351      | 0     | #N/A
	ROUNDUP(-?,0)            | -3    | #VALUE! | -45351     | 0     | #N/A
	INT(?)                   | 2     | #VALUE! | 45351      | 0     | #N/A
	MOD(?,2)                 | 0.5   | #VALUE! | 1          | 0     | #N/A
	ABS(-?)                  | 2.5   | #VALUE! | 45351      | 0     | #N/A
	IF(?,"yes","no")         | yes   | #VALUE! | yes        | no    | #N/A
	IFERROR(?,"none")        | 2.5   | Tea     | 2024-02-29 | 0     | none
	IFNA(?,"none")           | 2.5   | Tea     | 2024-02-29 | 0     | none
	IFS(?=0,"no",TRUE,?)     | 2.5   | Tea     | 2024-02-29 | no    | #N/A
	SWITCH(?,"tea",1,2.5,2,3)| 2     | 1       | 3          | 3     | #N/A
	CHOOSE(1,?,0)            | 2.5   | Tea     | 2024-02-29 | 0     | #N/A
	AND(?,TRUE)              | TRUE  | TRUE    | TRUE       | TRUE  | #N/A
	OR(?,FALSE)              | TRUE  | FALSE   | TRUE       | FALSE | #N/A
	NOT(?)                   | FALSE | #VALUE! | FALSE      | TRUE  | #N/A
	ISNUMBER(?)              | TRUE  | FALSE   | TRUE       | FALSE | FALSE
	ISTEXT(?)                | FALSE | TRUE    | FALSE      | FALSE | FALSE
	ISODD(?)                 | FALSE | #VALUE! | TRUE       | FALSE | #N/A
	ISBLANK(?)               | FALSE | FALSE   | FALSE      | TRUE  | FALSE
	ISERROR(?)               | FALSE | FALSE   | FALSE      | FALSE | TRUE
	MATCH(?,A1:D1,0)         | 1     | 2       | 3          | #N/A  | #N/A
	HLOOKUP(?,A1:D1,1,FALSE) | 2.5   | Tea     | 2024-02-29 | #N/A  | #N/A
	XLOOKUP(?,A1:C1,A1:C1,0) | 2.5   | Tea     | 2024-02-29 | 0     | #N/A
	LEFT(?,2)                | 2.    | Te      | 2/         |       | #N/A
	LEN(?)                   | 3     | 3       | 9          | 0     | #N/A
	UPPER(?)                 | 2.5   | TEA     | 2/29/2024  |       | #N/A
	SUBSTITUTE(?,"e","o")    | 2.5   | Toa     | 2/29/2024  |       | #N/A
	TEXTJOIN("-",TRUE,?,"x") | 2.5-x | Tea-x   | 2/29/2024-x | x   | #N/A
	TEXT(?,"0.00")           | 2.50  | Tea     | 45351.00   | 0.00  | #N/A
	T(?)                     |       | Tea     |            |       | #N/A
	N(?)                     | 2.5   | 0       | 45351      | 0     | #N/A
	VALUE(?)                 | 2.5   | #VALUE! | 45351      | 0     | #N/A
	YEAR(?)                  | 1900  | #VALUE! | 2024       | 1899  | #N/A
	EDATE(?,12)              | 1901-01-01 | #VALUE! | 2025-02-28 | 1900-12-30 | #N/A
	DAYS("2024-03-01",?)     | 45350 | #VALUE! | 1          | 45352 | #N/A
`);

// The first column of a row becomes the formula and the title, and the remaining five are gathered
// as the expected results.
test.each(ofKinds)('%s of a number, a text, a date, an empty cell and an error', (formula, ...results) => {
	// In the order of the table's columns: a cell that moves here needs its column moved, too.
	const cells = ['A1', 'B1', 'C1', 'D1', 'E1'];
	// Every "?" becomes the cell, also when there are several: for C1, SUMIFS(?,?,">0") is written
	// as =SUMIFS(C1,C1,">0") and shows 45351. So a "?" that is meant as a wildcard, as in SEARCH,
	// belongs in the other table. All five results are gathered before they are compared, so a
	// failure shows the whole row, and a row with too few or too many columns fails as well.
	expect(cells.map((cell) => resultOf(`=${formula.replaceAll('?', cell)}`))).toEqual(results);
});

// Text behind a second "|" is only a note. Results joined with "&" stand side by side without a
// gap: "024" is 0 whole years, then 24 days from the 15th of February, 13 months after the start,
// to the 10th of March. Dates that are joined turn into text such as 1/5/2024. In the WORKDAY case
// with a holiday, one step from Friday the 5th leads to Monday the 8th, which is free, so a second
// step leads to the 9th. The sum with INDEX and OFFSET is the whole third column, 116.75, and C2
// once more, 12.5: 129.25.
test.each(
	rowsOf(`
	SUMIF(Sales.A:A,"bread",Sales.C:C)                                        | 12.5
	SUMIF(Sales.A2:A7,"B*",Sales.C2)                                          | 112.5
	SUMIF(Sales.A2:A7,"Buns~*",Sales.C2:C7)                                   | 100
	SUMIF(Sales.B2:B7,">="&DATE(2024,2,1),Sales.C2:C7)                        | 104.25
	SUMIFS(Sales.C:C,Sales.A:A,"Bread",Sales.D:D,TRUE)                        | 12.5
	SUMIFS(Sales.C2:C7,Sales.B2:B7,">=2024-01-01",Sales.B2:B7,"<2024-03-01")  | 109.5
	SUMIFS(Sales.C2:C7,Sales.B2:B6,">1")                                      | #VALUE!
	COUNTIFS(Sales.A:A,"",Sales.B:B,"")                                       | 1048569
	AVERAGEIFS(Sales.C2:C7,Sales.A2:A7,"Bread")                               | 6.25
	AVERAGEIFS(Sales.C2:C7,Sales.A2:A7,"Milk")                                | #DIV/0!
	MAXIFS(Sales.B2:B7,Sales.A2:A7,"bread")                                   | 2024-01-31
	MINIFS(Sales.C2:C7,Sales.D2:D7,FALSE)                                     | -3
	SUMPRODUCT((MONTH(Sales.B2:B5)=2)*Sales.C2:C5)                            | -3
	SUMPRODUCT(--ISNUMBER(SEARCH("b",Sales.A2:A7)))                           | 3
	SUMPRODUCT(Sales.C2:C4,Sales.C2:C3)                                       | #VALUE!
	VLOOKUP("SALT",Sales.A2:D7,3,FALSE)                                       | free
	VLOOKUP("tea",Sales.A2:D7,9,FALSE)                                        | #REF!
	VLOOKUP(9,{1,"a";5,"b";20,"c"},2)                                         | b
	XLOOKUP("Milk",Sales.A2:A7,Sales.C2:C7,"none")                            | none
	XLOOKUP(5,Sales.C2:C7,Sales.B2:B7,,1)                                     | 2024-05-17
	XLOOKUP("bread",Sales.A2:A7,Sales.B2:B7,,0,-1)                            | 2023-12-31
	INDEX(Sales.C2:C7,MATCH("tea",Sales.A2:A7,0))                             | -3
	SUM(INDEX(Sales.A1:D7,0,3),OFFSET(Sales.C1,1,0))                          | 129.25
	SUM(Sales.C2:INDEX(Sales.C:C,3))                                          | 9.5
	MATCH(10,{20,15,5},-1)                                                    | 2
	RANK(7.25,Sales.C2:C7)                                                    | 3
	MODE(1,3,2,3,2)                                                           | 3
	PERCENTILE({1,2,3,4},0.9)                                                 | 3.7
	STDEV(2,4,4,4,5,5,7,9)                                                    | 2.1380899353
	STDEVP(2,4,4,4,5,5,7,9)                                                   | 2
	SUM(1,"2",TRUE)&COUNT(1,"2","x")                                          | 42
	ROUND(1.005,2)&" "&ROUND(-2.5,0)&" "&ROUND(1250,-2)                       | 1.01 -3 1300
	ROUNDUP(1.1,1)&" "&ROUNDDOWN(0.29,2)&" "&TRUNC(-4.35,1)&" "&INT(-1.5)     | 1.1 0.29 -4.3 -2
	MOD(-3,2)&" "&MOD(3,-2)&" "&MOD(0.3,0.1)                                  | 1 -1 0
	CEILING(2.1,0.5)&" "&FLOOR(-2.5,-2)&" "&MROUND(7.5,5)                     | 2.5 -2 10
	-2^2&" "&2^3^2&" "&200*10%&" "&1.5e2&" "&.5                               | 4 64 20 150 0.5
	0.1+0.2=0.3                                                               | TRUE
	SUM(0.1,0.2,-0.3)                                                         | 0
	AND(5<"a","a"<TRUE,"a"="A","5"<>5)                                        | TRUE
	"0x10"+1                                                                  | #VALUE!
	"1,240"+"50%"+"1e3"                                                       | 2240.5
	SQRT(-1)                                                                  | #NUM!
	SUBSTITUTE("a-b-c","-","+",2)&SUBSTITUTE("a-b","-","")                    | a-b+cab
	SEARCH("?c*e","abcde")&FIND("b","aBb")                                    | 23
	MID("abcdef",2,3)&RIGHT("abc",9)&REPLACE("abcdef",2,3,"X")                | bcdabcaXef
	PROPER("o'neil müller")&TRIM("  a   b ")                                  | O'Neil Müllera b
	TEXT(1234.567,"#,##0.00")&TEXT(0.256," 0%")                               | 1,234.57 26%
	TEXT(Kinds.C1,"dd.mm.yyyy")                                               | 29.02.2024
	DATE(2024,2,30)                                                           | 2024-03-01
	DATE(2024,3,1)-DATE(2024,2,28)                                            | 2
	EDATE("2024-01-31",1)                                                     | 2024-02-29
	EOMONTH("2023-12-15",2)                                                   | 2024-02-29
	DATEDIF("2024-02-29","2025-02-28","Y")&DATEDIF("2023-01-15","2024-03-10","MD") | 024
	DAYS360("2024-02-29","2024-03-31")&" "&DAYS360("2024-02-29","2024-03-31",TRUE) | 30 31 | from the 30th to the 30th, in Europe from the 29th
	DAYS360("2023-02-28","2023-03-31")&" "&DAYS360("2024-02-28","2024-03-31") | 30 33 | a leap year's 28th is no last day: to the 31st
	DAYS360("2024-02-29","2025-02-28")                                        | 358   | from the 30th to the 28th
	YEARFRAC("2024-02-29","2025-02-28")                                       | 1     | from the 30th to the 30th
	YEARFRAC("2023-02-28","2024-02-28")                                       | 0.9944444444 | 358 days: only the start is a last day
	YEARFRAC("2024-08-31","2024-02-29")&" "&YEARFRAC("2024-02-29","2024-08-31",2) | 0.5 0.5111111111 | 180 days, and 184 real ones
	NETWORKDAYS("2024-01-01","2024-01-31","2024-01-01")                       | 22
	WORKDAY("2024-01-06",-1)&WORKDAY("2024-01-05",1,"2024-01-08")             | 1/5/20241/9/2024
	WEEKNUM("2024-01-07")&WEEKNUM("2024-01-07",2)&ISOWEEKNUM("2021-01-03")    | 2153
	WEEKDAY(C1)&WEEKDAY(C1,2)                                                 | 54
	(Hours.B1-Hours.A1-Hours.C1)*24                                           | 8
	Hours.B1-Hours.A1-Hours.C1                                                | 8:00
	Hours.B2-Hours.A2                                                         | 9:30
	Hours.A1-Hours.B1                                                         | -8:45
	Hours.B2+Hours.C1                                                         | 6:15 PM
	Hours.A1+1-Hours.C2                                                       | 10:30
	MOD(Hours.A1-Hours.C2,1)                                                  | 10:30
	SUM(Hours.A1:C1,0)                                                        | 26:30
	SUM(Hours.A1,5)                                                           | 5.3541666667
	SUMIF(Hours.A1:C1,">1:00",Hours.A1:C1)                                    | 25:45
	SUBTOTAL(9,Hours.A1:C1)                                                   | 26:30
	AVERAGE(Hours.A1:B1)                                                      | 12:52:30
	MAX(Hours.A2:B2)                                                          | 5:30 PM
	MAX(0,Hours.B2-Hours.A2-"8:00")                                           | 1:30
	IF(Hours.A1<Hours.B1,Hours.B1-Hours.A1,"")&" h"                           | 8:45 h
	TIME(8,30,0)                                                              | 8:30
	TIME(8,30)                                                                | #NUM!
	Hours.B1/Hours.A1+HOUR(Hours.A1)+COUNT(Hours.A1:C2)                       | 16.0294117647
	C1+0.5                                                                    | 2024-02-29 12:00
	MAX(C1+0.5,C1)                                                            | 2024-02-29 12:00
	AVERAGE(C1,C1+1)                                                          | 2024-02-29
	PMT(0.05/12,360,200000)                                                   | -1073.6432460243
	FV(0.05/12,120,-100,-100)                                                 | 15692.9288943358
	NPER(0.07/12,-150,8000)                                                   | 64.0733487707
	ROUND(RATE(48,-200,8000)*12,6)                                            | 0.092418
	IPMT(0.1/12,1,36,8000)&" "&PPMT(0.1/12,1,24,2000)                         | -66.6666666667 -75.6231860084
	NPV(0.1,-10000,3000,4200,6800)                                            | 1188.4434123352
	ROUND(IRR({-70000,12000,15000,18000,21000}),6)                            | -0.021245
	IRR({1,2,3})                                                              | #NUM!
`),
)('%s gives %s', (formula, result) => {
	// Compared as exact text, so the way a number is shown is tested, too: 358 / 360 has to appear
	// as 0.9944444444, with ten decimals.
	expect(resultOf(`=${formula}`)).toBe(result);
});
