/** Which command opens which window. */

import { stateChanged } from '../../src/protocol/commands';
import { argumentIn } from '../messages/arguments';
import { type Along, resizeNamed } from '../sheet/axes/headerCommands';
import type { SheetView } from '../sheet/SheetView';
import { choosePaper as choosePaperOfSheet } from '../sheet/wholeSheets/pageCommands';
import { choosePaper, type PageView } from '../text/pageSetup';
import type { TextView } from '../text/TextView';
import type { View } from '../View';
import { CellBordersDialog } from './CellBordersDialog';
import { ChangesDialog } from './ChangesDialog';
import { FieldDialog } from './FieldDialog';
import { FindInSheet } from './FindInSheet';
import { FindInText } from './FindInText';
import { FontDialog } from './FontDialog';
import { FunctionDialog } from './FunctionDialog';
import { GoToParagraphDialog } from './GoToParagraphDialog';
import { InsertSectionDialog } from './InsertSectionDialog';
import { PageDialog, SheetPageDialog } from './PageDialog';
import { ParagraphDialog } from './ParagraphDialog';
import { PrintRangesDialog } from './PrintRangesDialog';
import { InsertTextWindow } from './painted/InsertTextWindow';
import { SizeDialog } from './SizeDialog';
import { SpellingDialog } from './SpellingDialog';
import { SymbolsDialog } from './SymbolsDialog';
import { sheetDecks } from './sidebar/commands';
import { TableDialog } from './TableDialog';
import { TextLinkDialog } from './TextLinkDialog';
import { TextToColumnsDialog } from './TextToColumnsDialog';
import { WidgetTestDialog } from './WidgetTestDialog';
import { WordCountDialog } from './WordCountDialog';

/** In all documents. */
export const dialogCommands: [string, (view: View, args?: unknown) => void][] = [
	['.vyx:WidgetTestDialog', (view) => new WidgetTestDialog(view).open()],
	// No shape here has a line yet: the fields for its width are told what was chosen, and that is all.
	[
		'.vyx:LineWidth',
		({ client }, args) => {
			// The state is sent as text, so a width given as the number 50 is told as "50".
			const state = String(argumentIn(args, 'LineWidth'));
			client.send(stateChanged.write({ commandName: '.vyx:LineWidth', state }));
		},
	],
];

/**
 * Most of these ignore the arguments of the command and just open a window. The search passes them
 * on to `show`, which may then use them. The same command also stands in the list for sheets,
 * where it leads to another class, so the two lists can't simply be joined: one name would have
 * two handlers.
 */
export const textDialogCommands: [string, (view: TextView, args?: unknown) => void][] = [
	['.vyx:FontDialog', (view) => new FontDialog(view).open()],
	['.vyx:InsertFieldCtrl', (view) => new FieldDialog(view).open()],
	['.vyx:GoToParagraphDialog', (view) => new GoToParagraphDialog(view).open()],
	['.vyx:InsertSection', (view) => new InsertSectionDialog(view).open()],
	['.vyx:InsertSymbol', (view) => new SymbolsDialog(view).open()],
	['.vyx:InsertTextDialog', (view) => new InsertTextWindow(view).open()],
	['.vyx:ParagraphDialog', (view) => new ParagraphDialog(view).open()],
	['.vyx:SearchDialog', (view, args) => new FindInText(view).show(args)],
	['.vyx:SpellingAndGrammarDialog', (view) => new SpellingDialog(view).open()],
	['.vyx:WordCountDialog', (view) => new WordCountDialog(view).open()],
];

/** Of letters. */
export const textLinkCommands = ['HyperlinkDialog', 'EditHyperlink'].map(
	(name) => [`.vyx:${name}`, (view: TextView) => new TextLinkDialog(view).open()] as const,
);

/** For texts on pages. */
export const pageDialogCommands: (readonly [string, (view: PageView, args?: unknown) => void])[] = [
	['.vyx:AcceptTrackedChanges', (view) => new ChangesDialog(view).open()],
	['.vyx:TableDialog', (view) => new TableDialog(view).open()],
	['.vyx:PageDialog', (view) => new PageDialog(view).open()],
	// A size of one's own is chosen there.
	[
		'.vyx:AttributePageSize',
		(view, args) => {
			// The window is the fallback: it opens only if `choosePaper` returns something falsy.
			// When the arguments were enough to choose a paper, the command is done without any
			// window.
			if (!choosePaper(view, args)) new PageDialog(view).open();
		},
	],
];

/**
 * Width and height first try the arguments. The window for a size opens only when `resizeNamed`
 * returns null or undefined; any other result, even false or 0, counts as an answer and is
 * returned to the caller, which is why these handlers may return something. The entries of
 * `sheetDecks` are spread in at the end, so whoever reads this list finds them among the window
 * commands.
 */
export const sheetDialogCommands: [string, (view: SheetView, args?: unknown) => unknown][] = [
	['.vyx:ColumnWidth', (view, args) => resizeNamed(view, 'column', args) ?? openSizeDialog(view, 'column')],
	['.vyx:RowHeight', (view, args) => resizeNamed(view, 'row', args) ?? openSizeDialog(view, 'row')],
	['.vyx:SearchDialog', (view, args) => new FindInSheet(view).show(args)],
	['.vyx:PageFormatDialog', (view) => new SheetPageDialog(view).open()],
	// A size of one's own is chosen there.
	[
		'.vyx:TavloPageSize',
		(view, args) => {
			// Works as for texts, but with the sheet's own function, imported under another name
			// because both modules call theirs `choosePaper`.
			if (!choosePaperOfSheet(view, args)) new SheetPageDialog(view).open();
		},
	],
	['.vyx:EditPrintArea', (view) => new PrintRangesDialog(view).open()],
	['.vyx:TextToColumns', (view) => new TextToColumnsDialog(view).open()],
	['.vyx:FormatCellBorders', (view) => new CellBordersDialog(view).open()],
	['.vyx:FunctionDialog', (view) => new FunctionDialog(view).open()],
	...sheetDecks,
];

/**
 * Shared by column width and row height; `along` tells the window which of the two it is for. It
 * returns nothing, so the commands above give undefined once they have come here.
 */
function openSizeDialog(view: SheetView, along: Along): void {
	// Asked before the window is created, so that nobody fills in a size that can't be applied.
	// The result isn't used: only an exception thrown here keeps the window from opening.
	view.history.checkProtection();
	new SizeDialog(view, along).open();
}
