/** What a script may do in a document, on behalf of one view. All that it writes is one step to undo. */

import { consoleMessage, type ExtensionCall } from '../../src/protocol/extensions';
import { writeInSelected } from '../objects/keys';
import { tellViews } from '../reports';
import { isSame, readName } from '../sheet/cells/addresses';
import { SheetView } from '../sheet/SheetView';
import { copyCells, pasteCells } from '../sheet/writing/editing';
import { SlidesView } from '../slides/SlidesView';
import { readPlain, writePlain } from '../text/copying/html';
import { fitToCell } from '../text/copying/pasting';
import { TextView } from '../text/TextView';
import { withoutDeleted } from '../text/writing/changes';
import { type } from '../text/writing/editing';
import type { Edit } from '../undo/edits';
import { EditRefused } from '../undo/History';
import type { View } from '../View';
import { failures } from './failures';
import type { Host } from './sandbox/Sandbox';

/** Of what goes in at once: others wait while the text is laid out, or the sheet worked out. */
const MOST_LETTERS = 500_000;
const MOST_LINES = 5000;
/**
 * Tabs and line breaks are counted, not the cells between them.
 */
const MOST_CELLS = 50_000;

/**
 * The script calls `host` with the name of a method. What reads is answered at once; what writes
 * passes `checkRight` and then `write`, which gathers all changes of the run into one edit and
 * tells the views after each.
 */
export class Run {
	/**
	 * The step as far as it has got. Each `write` hands it back to `together`, so that later
	 * changes join it; it is unset until the first one succeeds.
	 */
	private edit?: Edit;

	constructor(
		private readonly view: View,
		private readonly call: ExtensionCall,
		/** Nobody has asked for anything: it only says what it offers. */
		private readonly isUnasked = false,
	) {}

	/**
	 * An arrow function, so that it keeps its `this` when it is handed on alone. Missing arguments
	 * become empty strings, but the page gets the rest of them as they came, not as text.
	 */
	readonly host: Host = (method, ...args) => {
		const [first = '', second = ''] = args.map(String);
		switch (method) {
			case 'log': {
				const { extensionId } = this.call;
				return this.view.client.send(consoleMessage.write({ extensionId, text: first }));
			}
			case 'language':
				return this.view.language || 'en';
			case 'selection':
				return this.selection;
			case 'insert':
				return this.insert(first);
			case 'cell':
				return this.writeCell(first, second);
			case 'tellPage':
				return this.view.proxies.tell(this.proxyId, first, args.slice(1));
			case 'askPage':
				return this.view.proxies.ask(this.proxyId, first, args.slice(1));
			default:
				throw new Error(`There is no "${method}" here`);
		}
	};

	/**
	 * Throws only when the page is needed, so a script without one can still do everything else.
	 */
	private get proxyId(): string {
		if (this.call.proxyId === null) throw new Error('No page answers this script');
		return this.call.proxyId;
	}

	/** In a window, the text there. */
	private get writtenView(): View {
		return this.view.windowText ?? this.view;
	}

	/**
	 * Empty for views that are neither sheet nor text, and where nothing is selected. What is
	 * marked as deleted is left out, so a script doesn't work on words that are on their way out.
	 */
	private get selection(): string {
		const view = this.writtenView;
		if (view instanceof SheetView) return copyCells(view);
		if (!(view instanceof TextView) || !view.hasSelection) return '';
		const { from, to } = view.selection;
		return writePlain(withoutDeleted(view.text.read(from, to)));
	}

	/**
	 * Rights and size are checked before anything changes, so a text that is too long leaves the
	 * document as it was.
	 */
	private insert(text: string): void {
		this.checkRight();
		const view = this.writtenView;
		if (view instanceof SheetView) {
			checkSize(text, /[\t\n]/g, MOST_CELLS, 'cells');
			this.write(() => pasteCells(view, text));
		} else if (view instanceof TextView && hasTextAtCaret(view)) {
			checkSize(text, /\n/g, MOST_LINES, 'lines');
			view.pictures?.letGo();
			// Where no caret shows, it follows what is there.
			if (!view.isWriting) view.moveTo(view.text.end);
			this.write(() => type(view, fitToCell(view, readPlain(text))));
		} else throw new Error(failures.noText);
	}

	/**
	 * Goes by the view itself, even while a window with text is open. An address counts only if
	 * `nearest` gives back the same cell; otherwise the text would land in another one than the
	 * script named.
	 */
	private writeCell(address: string, text: string): void {
		this.checkRight();
		const at = readName(address);
		const { view } = this;
		if (!(view instanceof SheetView)) throw new Error('Only spreadsheets have cells');
		const { sheet, document, history, part } = view;
		if (!at || !isSame(sheet.nearest(at), at)) throw new Error(`Not a cell: ${address}`);
		this.write(() => document.writeCells(history.edit('cell'), part, [[at, text]]));
	}

	private checkRight(): void {
		if (this.isUnasked) throw new Error('Nobody has asked for it yet');
		if (!this.writtenView.history.mayWrite || this.view.isReadOnly) {
			throw new Error(failures.readOnly);
		}
	}

	private write(change: () => void): void {
		try {
			this.edit = this.writtenView.history.together('script', change, this.edit);
		} catch (error) {
			throw error instanceof EditRefused ? new Error(failures.inUse) : error;
		} finally {
			// Also after a failure, so that no view misses what was done before it. The message of
			// the script isn't input of the person, hence false.
			tellViews(this.view.document, this.view, false);
		}
	}
}

/** On slides, as for typed letters. */
function hasTextAtCaret(view: TextView): boolean {
	if (!(view instanceof SlidesView)) return true;
	// The order matters: `writeInSelected` is tried only when no text is being written and
	// something is selected. If it fails, `insert` finds no text to write in.
	return view.isWriting || view.objectSelection.isEmpty || writeInSelected(view);
}

/**
 * Counts what ends a part: "a", "b" and "c" with two line breaks count as 2. No match at all gives
 * null, which counts as 0.
 */
function checkSize(text: string, ends: RegExp, most: number, what: string): void {
	if (text.length <= MOST_LETTERS && (text.match(ends)?.length ?? 0) <= most) return;
	const [letters, parts] = [MOST_LETTERS, most].map((count) => count.toLocaleString('en'));
	throw new Error(`Too long: insert ${letters} letters or ${parts} ${what} at most, and the rest after them`);
}
