/**
 * What clients that draw sheets themselves are sent: the blocks that they ask for, and from then on each change in them.
 * After changes of a whole sheet they ask again for what they show.
 */

import { commandValues } from '../../src/protocol/commands';
import { invalidateTiles, WHOLE_PART } from '../../src/protocol/tiles';
import { MOST_BLOCKS, readPartRequest } from '../../src/protocol/vectors/pages';
import type {
	SheetBlockUpdate,
	SheetPrimitives,
	SheetPrimitivesDelta,
	SheetTextEdit,
} from '../../src/protocol/vectors/sheets';
import type { Sheet } from '../sheet/Sheet';
import type { SheetView } from '../sheet/SheetView';
import { drawnEdit, plainText } from './cellPrimitives';
import { BLOCK_COLUMNS, BLOCK_ROWS, blocksOf, readKey } from './SheetBlocks';
import { objectsOn } from './sheetObjects';
import { countOfStyles, stylesSince } from './textStyles';

/** What a client has of a sheet. */
export interface HeldSheet {
	version: number;
	/** The blocks that it hears of. */
	readonly keys: Set<string>;
	/** As JSON, with this view's caret in them. */
	textEdits: string;
	/** Of its drawing objects. */
	objects: number;
}

export function takeBlocks(view: SheetView, query: string): SheetPrimitives | undefined {
	const { partId: asked, mode, requestId, blocks: keys = [], since, epoch: known } = readPartRequest(query);
	const { sheets, openedAt: epoch } = view.document;
	const sheet = sheets.find(({ hash }) => hash === asked) ?? sheets[Number(asked)];
	if (!sheet) return undefined;
	// The answer has a version that must hold for all that the client has.
	tellOfBlocks(view, sheet);
	const { told, showsCodes } = view;
	const drawn = blocksOf(sheet);
	const textEdits = textEditsOn(sheet, view);
	const { caretPlace: caret } = view;
	told.sheets ??= new Map();
	const held = told.sheets.get(sheet.hash) ?? { version: 0, keys: new Set(), textEdits: '', objects: 0 };
	const blocks: SheetBlockUpdate[] = [];
	for (const key of keys.slice(0, MOST_BLOCKS)) {
		const block = drawn.block(...readKey(key), showsCodes);
		if (!block) continue;
		blocks.push(block);
		held.keys.add(key);
	}
	const { version } = drawn;
	told.sheets.set(
		sheet.hash,
		Object.assign(held, {
			version,
			textEdits: JSON.stringify([textEdits, caret]),
			objects: sheet.objects.version,
		}),
	);
	const shifts = epoch === known ? drawn.shifts.filter((shift) => shift.version > (since ?? version)) : [];
	return {
		type: 'vectorprimitives',
		partId: sheet.hash,
		mode,
		requestId,
		epoch,
		version,
		blockRows: BLOCK_ROWS,
		blockColumns: BLOCK_COLUMNS,
		blocks,
		textStyles: newStyles(view),
		...objectsOn(sheet),
		textEdits,
		shifts,
		plainText,
		caret,
	};
}

/** The client draws from tiles again. */
export function forgetBlocks({ told }: SheetView): void {
	told.sheets = undefined;
	told.textStyles = undefined;
}

/**
 * Ahead of the carets: one would stand beside a letter that isn't there yet. Other sheets wait until somebody goes there:
 * with each number that is written, their sums would be worked out again.
 */
export function tellOfBlocks(view: SheetView, shown = view.sheet): void {
	const { told, document, client, inputSequence, showsCodes, caretPlace: caret } = view;
	for (const [partId, held] of told.sheets ?? []) {
		const part = document.sheets.findIndex(({ hash }) => hash === partId);
		// One that was deleted may come back.
		if (part < 0) continue;
		const sheet = document.sheets[part];
		if (sheet !== shown) continue;
		const drawn = blocksOf(sheet);
		const textEdits = textEditsOn(sheet, view);
		const written = JSON.stringify([textEdits, caret]);
		const { version: since } = held;
		const { version } = drawn;
		const { version: objects } = sheet.objects;
		if (version === since && written === held.textEdits && objects === held.objects) continue;
		const { isWhole, blocks } = drawn.newsSince(since, held.keys, showsCodes);
		const shifts = drawn.shifts.filter((shift) => shift.version > since);
		const textStyles = newStyles(view);
		const change: SheetPrimitivesDelta = {
			type: 'vectorprimitivesdelta',
			partId,
			mode: 0,
			epoch: document.openedAt,
			since,
			version,
			...(blocks.length && { blocks }),
			...(Object.keys(textStyles).length && { textStyles }),
			...(written !== held.textEdits && { textEdits }),
			...(shifts.length && { shifts }),
			...(objects !== held.objects && objectsOn(sheet)),
			caret,
		};
		Object.assign(held, { version, textEdits: written, objects });
		client.send(commandValues.write({ commandName: '', commandValues: change, inputSequence }));
		if (!isWhole) continue;
		held.keys.clear();
		const whole = { x: 0, y: 0, width: WHOLE_PART, height: WHOLE_PART };
		client.send(invalidateTiles.write({ part: String(part), mode: 0, ...whole }));
	}
}

function newStyles({ told }: SheetView) {
	const styles = stylesSince(told.textStyles ?? 0);
	told.textStyles = countOfStyles();
	return styles;
}

function textEditsOn(sheet: Sheet, { document }: SheetView): SheetTextEdit[] {
	return Array.from(document.views.values()).flatMap(({ id, isWriting, writing: { cell } }) =>
		isWriting && cell.sheet === sheet ? [{ viewId: id, ...drawnEdit(sheet, cell.at) }] : [],
	);
}
