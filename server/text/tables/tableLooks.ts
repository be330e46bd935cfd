/** The styles of tables: a colour behind the first row, and another one behind every second of the rest. */

import { argumentIn } from '../../messages/arguments';
import { hexOf } from '../looks/letterLooks';
import type { TextView } from '../TextView';
import { borderStates } from './borderCommands';
import { changeTable, type Table, tableAt } from './tables';

/**
 * A part that is left out means that such rows have no ground of their own.
 */
interface TableLook {
	head?: number;
	stripe?: number;
}

/**
 * The names are both what the client is shown and what `setTableLook` accepts. `lookAt` takes the
 * first entry whose colours fit, so their order counts.
 */
const looks: Record<string, TableLook> = {
	'No Style': {},
	Blue: { head: 0x9cc4ff, stripe: 0xe8f1fe },
	Green: { head: 0xa3d9b1, stripe: 0xe9f6ec },
	Orange: { head: 0xffc48a, stripe: 0xfff1e3 },
	Violet: { head: 0xd3b5e5, stripe: 0xf5edf9 },
	Grey: { head: 0xc9cdd3, stripe: 0xf1f2f4 },
	'Blue Header': { head: 0x9cc4ff },
	'Grey Header': { head: 0xc9cdd3 },
};

export const tableLookNames = Object.keys(looks);

/**
 * Counted from the first row of the table: row 0 is the head, row 1 has no colour, row 2 has the
 * stripe, row 3 none again.
 */
function groundOf({ head, stripe }: TableLook, row: number): number | undefined {
	if (row === 0) return head;
	return row % 2 ? undefined : stripe;
}

/** Four rows of it. */
function pictureOf(look: TableLook): string {
	// The rows are 6 high and begin at 2.5, 8.5, 14.5 and 20.5.
	const rows = [0, 1, 2, 3].map((row) => {
		const ground = groundOf(look, row);
		const fill = ground === undefined ? 'white' : hexOf(ground);
		return `<rect x="8.5" y="${2.5 + row * 6}" width="39" height="6" fill="${fill}" stroke="#8a929e"/>`;
	});
	const lines = '<path d="M21.5 3v23M34.5 3v23" stroke="#8a929e"/>';
	const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="56" height="28">${rows.join('')}${lines}</svg>`;
	// Encoded because the # of the colours would otherwise end the data of the address.
	return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}

/**
 * The same for every view, so it is written once when the module loads.
 */
const list = JSON.stringify({
	TableStyles: Object.entries(looks).map(([Name, look]) => ({ Name, Image: pictureOf(look) })),
});

/** Nothing before the caret is in a table for the first time. */
export function tableLookStates(view: TextView): Record<string, string> {
	const table = tableAt(view);
	if (!table) return {};
	return {
		'.vyx:TableStyleList': list,
		'.vyx:SetTableStyle': lookAt(view, table),
		...borderStates(view, table),
	};
}

/**
 * No look is stored with a table; it is recognised by the grounds of its rows. If one row differs
 * from all looks, the name is empty.
 */
function lookAt({ text }: TextView, { first, last }: Table): string {
	const rows = text.paragraphs.slice(first, last + 1);
	const known = Object.entries(looks).find(([, look]) =>
		rows.every(({ ground }, row) => ground === groundOf(look, row)),
	);
	return known?.[0] ?? '';
}

export function setTableLook(view: TextView, args: unknown): boolean {
	// `hasOwn` keeps out names that every object inherits, such as `toString`. An unknown name
	// changes nothing.
	const table = tableAt(view);
	const name = String(argumentIn(args, 'SetTableStyle'));
	if (!table || !Object.hasOwn(looks, name)) return false;
	const { first, last } = table;
	changeTable(view, (text, edit) => {
		for (let row = first; row <= last; row++) {
			text.formatParagraphs(edit, row, row, { ground: groundOf(looks[name], row - first) });
		}
	});
	return true;
}
