/** Engine commands, and what the client asks about them. */

import { commandValues, vyxCommandResult } from '../../src/protocol/commands';
import { changesCommand, commentsCommand } from '../../src/protocol/comments';
import { dialogEvent } from '../../src/protocol/dialogs/windows';
import { unescapeToken } from '../../src/protocol/forms';
import { callScript, clipboardHasContents, commandValuesRequest, vyx } from '../../src/protocol/input';
import { repairCommand } from '../../src/protocol/repair';
import { signatureCommand } from '../../src/protocol/signing';
import { type ThemeIcon, themeIcon } from '../../src/protocol/themeIcon';
import { GRAPHICS_COMMAND, PRIMITIVES_COMMAND, TILES_COMMAND } from '../../src/protocol/vectors/pages';
import { rememberComments } from '../comments/cutComments';
import { dialogCommands, textDialogCommands } from '../dialogs/messages';
import { languageStatus, languages, setLanguage } from '../languages';
import { log } from '../log';
import { sendGraphics } from '../objects/graphics';
import { forgetPages, takePage } from '../objects/pages';
import { repair, repairSteps } from '../repair';
import { canonicalIdOf } from '../reports';
import { remoteCheckers, sentencePackages, translators } from '../settings/checks';
import { digestOf, signatureLine, signingCommands } from '../signing/commands';
import { applySuggestion } from '../text/contextMenu';
import { paste } from '../text/copying/pasting';
import { removeLink } from '../text/fields/links';
import { alignmentCommands } from '../text/looks/alignment';
import { colourCommands } from '../text/looks/colours';
import { fontValues, letterFormats } from '../text/looks/letterFormats';
import { listCommands } from '../text/looks/lists';
import { takeBrush } from '../text/looks/paintbrush';
import { paragraphStyles } from '../text/looks/paragraphStyles';
import { spacingCommands } from '../text/looks/spacing';
import { selectedWithNotes } from '../text/notes/notes';
import { PAGE_STYLE } from '../text/pageSetup';
import { formatCommands } from '../text/reports';
import { search } from '../text/search';
import { SPELL_ONLINE } from '../text/spelling';
import { isBetween } from '../text/TextModel';
import type { PartPosition, TextView as View } from '../text/TextView';
import { removeSelection, toggleMark, withFormatAtCaret } from '../text/writing/editing';
import { insertions } from '../text/writing/insertions';
import { caseCommands } from '../text/writing/letterCase';
import type { View as AnyView } from '../View';
import { Answer, argumentIn, clipboardIn } from './arguments';
import { pasteIntoText } from './clipboard';
import { askForPicture, exportAs } from './files';
import { type MessageHandler, on } from './handler';
import { openAnyDialog, otherCommands, tellOfMissing } from './otherCommands';
import { selectAll } from './typing';

/** Their lists come as they are. */
const unnamed = [commentsCommand, changesCommand, PRIMITIVES_COMMAND];

/** A command that gives false has failed. */
export type Command<Viewed> = (view: Viewed, args?: unknown) => unknown;

/** The commands of one type of document, and what its clients ask about them. */
export function commandsOf<Viewed extends AnyView>(
	table: Iterable<readonly [name: string, Command<Viewed>]>,
	values: Iterable<readonly [name: string, (view: Viewed, query: string) => unknown]> = [],
): MessageHandler[] {
	// Of two entries with the same name a Map keeps the later one, so a type of document can
	// replace a shared command or value with its own.
	const [commands, valuesOf] = [
		new Map([...sharedCommands, ...table]),
		new Map([...sharedValues, ...values]),
	];
	// Runs one command and reports on it. Arguments sent beside the command win over those in its
	// name. While a window's text is being written in, writing commands go to that text, and all
	// others still go to the document.
	const run = (view: Viewed, command: string, args?: unknown) => {
		const [commandName, inline] = command.split('?');
		const values = args ?? readInline(inline);
		const { windowText } = view;
		const write = windowText && writingCommands.get(commandName);
		const act = commands.get(commandName) ?? openAnyDialog(commandName);
		if (!write && !act) log(`Unknown command: ${command}`);
		// Starts as failed, so that an unknown command, or one that throws, is reported as such. A
		// command that returns nothing has worked, as only `false` itself counts as failure.
		let result: unknown = false;
		try {
			if (write) result = write(windowText, values);
			else if (act) result = act(view, values);
		} finally {
			// In `finally`, so that the client hears of the end even when the command throws. The
			// error then goes on to the caller.
			const more = result instanceof Answer ? { result: result.content } : {};
			view.client.send(vyxCommandResult.write({ commandName, success: result !== false, ...more }));
		}
	};
	return [
		on(vyx, (view: Viewed, { command, arguments: args }) => run(view, command, args)),

		// The buttons in windows and panels stand for commands. Events of a window that has just closed are passed over.
		on(dialogEvent, (view: Viewed, event) => {
			const { windowId, type, cmd, data } = event;
			// Where the window is gone, neither branch below does anything.
			const window = view.dialogs.get(windowId);
			if (window && type === 'toolbutton' && cmd === 'click' && data.startsWith('.vyx:')) run(view, data);
			else window?.take(event);
		}),

		on(callScript, (view, { file }) => {
			log(`Documents have no scripts here: ${file}`);
			// Refused, but still answered, so that the client learns that the call has failed.
			view.client.send(vyxCommandResult.write({ commandName: callScript.prefix, success: false }));
		}),

		on(commandValuesRequest, (view: Viewed, { command }) => {
			const iconPath = themeIcon.read(command);
			// Splitting with a group keeps what it matched: "a?b?c" gives "a" and "b?c". So a
			// query may have question marks and line breaks of its own.
			const [asked, query = ''] = command.split(/\?(.*)/s);
			const commandName = iconPath ? themeIcon.commandName : asked;
			// The document's own answer comes first. The fixed one steps in where there is no
			// function for the name, or where it returns nothing.
			const values = iconPath
				? drawThemeIcon(iconPath)
				: (valuesOf.get(commandName)?.(view, query) ?? knownValues.get(commandName));
			// Some requests only have an effect, or send their answer themselves. No values are
			// sent for those.
			if (values === undefined) return;
			// It gets the merged table, so that shared commands don't count as missing.
			if (commandName === '.vyx:StyleApply') tellOfMissing(view, commands);
			const { inputSequence } = view;
			const named = unnamed.includes(commandName) ? '' : commandName;
			view.client.send(commandValues.write({ commandName: named, commandValues: values, inputSequence }));
		}),
	];
}

/** Arguments may stand in the name of a command: ".vyx:TrackChanges?TrackChanges:bool=false". */
function readInline(text: string | undefined): object | undefined {
	// "TrackChanges:bool=false" becomes `{ TrackChanges: { type: 'bool', value: 'false' } }`, the
	// shape that `argumentIn` reads. The type isn't applied: values stay strings, and "false" is a
	// true value to a bare condition. Pieces without "=" are passed over, and a command without
	// "?" has no arguments at all.
	const entries = text?.matchAll(/([\w.]+)(?::(\w+))?=([^&]*)/g);
	return (
		entries &&
		Object.fromEntries(
			Array.from(entries, ([, name, type, value]) => [name, { type, value: unescapeToken(value) }]),
		)
	);
}

const sharedCommands: [string, Command<AnyView>][] = [
	['.vyx:Save', ({ document }) => document.save()],
	[languageStatus, setLanguage],
	['.vyx:ExportDirectToPDF', (view) => exportAs(view, 'pdf')],
	['.vyx:ExportToPDF', (view) => exportAs(view, 'pdf')],
	['.vyx:ExportToEPUB', (view) => exportAs(view, 'epub')],
	['.vyx:ChangeTheme', changeTheme],
	['.vyx:InvertBackground', changeGround],
	[repairCommand, repair],
	...dialogCommands,
	...otherCommands,
	...signingCommands,
];

const sharedValues: [string, (view: AnyView, query: string) => unknown][] = [
	[PRIMITIVES_COMMAND, takePage],
	[TILES_COMMAND, forgetPages],
	[GRAPHICS_COMMAND, sendGraphics],
	[signatureCommand, digestOf],
	[repairCommand, repairSteps],
	['.vyx:SentenceCheckingPackages', ({ checks }) => sentencePackages(checks)],
	['.vyx:RemoteGrammarCheckers', ({ checks }) => remoteCheckers(checks)],
	['.vyx:TranslationProviders', ({ checks }) => translators(checks)],
];

function changeTheme(view: AnyView, args: unknown): void {
	// Anything but "Dark" counts as light, a missing argument too. The flag is set before the
	// windows are told, so that they find the new theme when they ask the view.
	view.onDarkPage = argumentIn(args, 'NewTheme') === 'Dark';
	for (const window of view.dialogs.values()) window.onThemeChange?.();
}

function changeGround(view: AnyView, args: unknown): void {
	// Kept apart from `onDarkPage`, though both commands name their argument alike: one can be
	// dark while the other is light. The id is made after the flag is set, and from the same view.
	view.onDark = argumentIn(args, 'NewTheme') === 'Dark';
	view.client.send(canonicalIdOf(view));
}

/** What selected text looks like. */
export const formattingCommands: readonly (readonly [name: string, Command<View>])[] = [
	...formatCommands.map(([name, mark]) => [name, (view: View) => toggleMark(view, mark)] as const),
	...letterFormats,
	...colourCommands,
	...alignmentCommands,
	...spacingCommands,
	...listCommands,
	...caseCommands,
];

/** For any text, also one in a window. */
const writingCommands = new Map<string, Command<View>>([
	...formattingCommands,
	['.vyx:Undo', (view) => showChange(view, view.history.undo())],
	['.vyx:Redo', (view) => showChange(view, view.history.redo())],
	['.vyx:SelectAll', selectAll],
	[
		'.vyx:Cut',
		(view) => {
			// Copying and remembering the comments both need the selection, so they come before it
			// is removed.
			copy(view);
			rememberComments(view);
			removeSelection(view, 'cut');
		},
	],
	['.vyx:Copy', copy],
	['.vyx:Paste', pasteCopied],
	['.vyx:Delete', (view) => removeSelection(view)],
	...insertions,
	['.vyx:SpellCheckApplySuggestion', applySuggestion],
]);

/**
 * The writing commands stand here as well, for when no window's text is being written in. `run`
 * then finds them in this table and gives them the document's view.
 */
export const textTable: readonly (readonly [string, Command<View>])[] = [
	...writingCommands,
	['.vyx:FormatPaintbrush', takeBrush],
	['.vyx:InsertGraphic', (view) => askForPicture(view)],
	['.vyx:OpenHyperlink', goToHeading],
	['.vyx:RemoveHyperlink', removeLink],
	[SPELL_ONLINE, ({ switches }) => switches.set(SPELL_ONLINE, !switches.get(SPELL_ONLINE))],
	['.vyx:ExecuteSearch', search],
	...textDialogCommands,
	signatureLine,
];

/** "#Write" leads to the heading of that name. */
function goToHeading(view: View, args: unknown): boolean {
	// "#My Plan" becomes "my plan", so neither case nor blanks around the name matter. A missing
	// argument becomes an empty name instead of "undefined".
	const url = String((args as { URL?: { value?: unknown } } | undefined)?.URL?.value ?? '');
	const name = url.replace(/^#/, '').trim().toLowerCase();
	// Only styles with a level are headings, so body text with the same words isn't found. Of
	// several headings with one name the first is taken.
	const paragraph = view.text.paragraphs.findIndex(
		({ style, text }) => paragraphStyles[style].level > 0 && text.trim().toLowerCase() === name,
	);
	if (paragraph >= 0) view.moveTo({ paragraph, offset: 0 });
	// `false` tells the client that the command has failed, as there is no such heading.
	return paragraph >= 0;
}

/** Shows what undo or redo has changed. A selection around it stays. */
function showChange(view: View, place: PartPosition | undefined): void {
	// Without a place there is nothing to show, and the caret stays where it is.
	if (!place) return;
	const { part, position } = place;
	// The part comes first, since the position and the selection compared below count within it.
	view.show(part);
	const { from, to } = view.selection;
	// With offsets 2 to 8 selected, a change at 5 leaves the selection alone, while one at 12
	// moves the caret there. A place without a position only brings up its part.
	const isSelected = view.hasSelection && position && isBetween(from, position, to);
	if (position && !isSelected) view.moveTo(position);
}

function copy(view: View): void {
	// Without a selection, what was copied earlier is kept, and the client is told that there is
	// still something to paste.
	if (view.hasSelection) view.copied = selectedWithNotes(view);
	view.client.send(clipboardHasContents.write(String(view.copied.length > 0)));
}

function pasteCopied(view: View, args: unknown): void {
	const merge = argumentIn(args, 'MergeFormatting') === true;
	// What was copied here goes first, as it is held as paragraphs and needs no reading back from
	// HTML. The clipboard's content sent along is used only when nothing has been copied in this
	// view.
	if (view.copied.length) {
		paste(view, merge ? withFormatAtCaret(view, view.copied) : view.copied);
		return;
	}
	const held = clipboardIn(args);
	// `pasteIntoText` expects bytes, as they come in a message, so the text is encoded as UTF-8
	// and decoded again there. With nothing held either, the command does nothing and still counts
	// as done.
	if (held) pasteIntoText(view, { mimetype: held.mimetype, merge }, Buffer.from(held.content));
}

/** What the client wants to know before it counts as ready. */
const knownValues = new Map<string, unknown>([
	[languageStatus, languages],
	['.vyx:StyleApply', { HeaderFooter: [PAGE_STYLE] }],
	['.vyx:CharFontName', fontValues],
	[commentsCommand, { comments: [] }],
	['.vyx:SecurityLabel', { marking: '', supported: false }],
]);

/** The icon theme here is plain: the first letter of the icon's name in a frame. */
function drawThemeIcon(path: string): ThemeIcon {
	// Only the last part of the path counts: "cmd/bold.svg" gives "B". A name that begins with
	// another sign, or has another ending, gives no letter, and the answer is the path alone. As
	// nothing but a letter or digit can match, it needs no escaping in the SVG below.
	const letter = /(?:^|\/)([a-z0-9])[^/]*\.(?:png|svg)$/i.exec(path)?.[1].toUpperCase();
	if (!letter) return { path };
	return {
		path,
		svg:
			'<svg xmlns="http://www.w3.org/2000/svg" width="24" height="24" fill="none" stroke="#5b6470">' +
			'<rect x="2.5" y="2.5" width="19" height="19" rx="3"/>' +
			`<text x="12" y="16.5" fill="#5b6470" stroke="none" font-size="13" text-anchor="middle">${letter}</text></svg>`,
	};
}
