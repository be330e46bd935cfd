/**
 * What the server says in its windows and bars, in the states that the status bar shows and in its notices, beside what
 * the client says too. Each is translated when it leaves (`Translator.ts`). "%n" and "%1" stand for numbers; a text that has
 * "%n" comes in both of its English forms.
 */

import { failures } from '../scripts/failures';
import { argumentNames, functionList } from '../sheet/formulas/functions';
import { presets } from '../slides/effects/presets';
import { transitions } from '../slides/transitions';

const windows = `
Above paragraph
Accepted or rejected changes
After Previous
After text
Angle
Apply
Before text
Below paragraph
Between them
Blue Header
Bold Italic
Bottom margin
Categories
Cell Appearance
Change
Character
Characters
Colour
Column Width
Column type:
Columns and rows
Comma
Conditional Formats
Correct
Currencies
Cyrillic letters
Dashed
Data of the chart
Data Ranges
Date (DMY)
Date (MDY)
Deletion
Dotted
Double
Earlier
Effects
Fading
Find and Replace
Find:
First line
Fit on one page
Fixed width
Footer
From row:
Go to Paragraph
Go to:
Greek letters
Grey Header
Header
Heading:
Headings
Hebrew letters
Height
Height:
Highest value
Ignore
Ignore All
Insert Section
Insert Text
Later
Latin letters
Left margin
Light of a 3D object
Line spacing
Lowest value
Match case
Merged cells cannot be sorted or filled in.
Name of the document
Name:
New paragraph
Next
No Style
Objects of the master
On Click
Only the first text stays, and all others are deleted.
Orientation
Page Properties
Page Style
Page number
Paper
Paragraph Styles
Paragraphs
Phonetic letters
Pie
Places
Plain
Position and Size
Preformatted
Previous
Protected Sheet
Quotation
Regular
Rename Page
Rename Slide
Replace
Replace All
Replace with:
Replacement
Right margin
Row Height
Second value
Semicolon
Separated by
Separators
Shown
Signs
Single
Slide Properties
Solid
Somebody else is changing these cells just now.
Somebody has deleted what you were writing in.
Somebody took over the text while you had no connection. What you have typed there since is lost.
Space
Special Characters
Start
Strikeout
Style:
Subtitle
Suggestions
Tab
Text:
There are no more mistakes in the text.
There is nothing to set here: the documents of this server are plain.
This sheet is protected. The menu of its tab ends that.
Timing
Title and Description
Top margin
Transparency
Typing
Underlined
Value
Violet
Whole words only
Width:
With Previous
Words and characters
Write notes for the speaker
`;

/** "%1" stands for what people have written, or for an object. */
const withNames = ['Deleted %1', 'Inserted %1', 'a picture', 'Unknown author', 'On Click of %1'];

const withNumbers = [
	'%1 lines',
	'%1 of %2',
	'Heading %1',
	'Page %1 of %2',
	'Replaced: %1',
	'Selected: %1 × %2',
	'Sheet %1 of %2',
	'Slide %1 of %2',
	'Sum: %1',
	'%n word\0%n words',
	'%n character\0%n characters',
	'Selected: %n cell\0Selected: %n cells',
];

const textsOfEffects = (effects: Readonly<Record<string, { text: string; ways?: { text: string }[] }>>) =>
	Object.values(effects)
		.flatMap(({ text, ways = [] }) => [text, ...ways.map((way) => way.text)])
		.filter(Boolean);

/** By what they are, for those who translate them. */
export const serverTexts: Readonly<Record<string, readonly string[]>> = {
	'windows and bars': windows.trim().split('\n'),
	'recorded changes, and effects in a show': withNames,
	'why a script of an extension has failed': Object.values(failures),
	'with numbers': withNumbers,
	'how a slide comes in a show': textsOfEffects(transitions),
	'what an object does in a show': textsOfEffects(presets),
	'what goes into a function in a cell': argumentNames,
	'what a function in a cell gives': functionList.flatMap(({ description = '' }) => description),
};
