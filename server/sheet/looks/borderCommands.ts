/** The commands for the borders of the selected cells, and the states that tell of them. */

import { argumentIn } from '../../messages/arguments';
import type { Edit } from '../../undo/edits';
import type { CellRange } from '../cells/addresses';
import type { SheetView } from '../SheetView';
import type { Borders, Line, Place } from './Borders';

type BorderCommand = [name: string, run: (view: SheetView, args?: unknown) => boolean];

/** Twips. */
export const WIDEST = 90;

const places: Place[] = ['left', 'right', 'bottom', 'top', 'horizontal', 'vertical'];

export const borderCommands: BorderCommand[] = [
	[
		'.vyx:SetBorderStyle',
		(view, args) => {
			// The place 'left' is read from the argument 'Left', and anything but the text 'true'
			// leaves that place out.
			const isWanted = (place: Place) =>
				argumentIn(
					args,
					place.replace(/^./, (letter) => letter.toUpperCase()),
				) === 'true';
			const colour = argumentIn(args, 'Color');
			// A colour that is turned down ends the command before any edit is made.
			if (colour !== undefined && !choose(view, { colour: Number(colour) })) return false;
			const wanted = new Set(places.filter(isWanted));
			// With no place wanted this takes away all lines of the cells, since drawing also
			// removes those in places that are not named.
			change(view, (borders, edit, range) => borders.draw(edit, range, wanted, view.borderLine));
			return true;
		},
	],
	[
		'.vyx:FrameLineColor',
		(view, args) => {
			// A missing colour becomes NaN here, which `choose` turns down.
			const colour = Number(argumentIn(args, 'FrameLineColor.Color'));
			// The automatic colour is black.
			return restyle(view, { colour: colour === -1 ? 0 : colour });
		},
	],
	[
		'.vyx:LineStyle',
		(view, args) => {
			const line = argumentIn(args, 'LineStyle');
			return restyle(view, {
				outer: Number(argumentIn(line, 'OuterLineWidth')),
				distance: Number(argumentIn(line, 'LineDistance')),
				inner: Number(argumentIn(line, 'InnerLineWidth')),
			});
		},
	],
];

export function restyle(view: SheetView, look: Partial<Line>): boolean {
	if (!choose(view, look)) return false;
	// Passes only what was asked for, not the whole line of the view, so a new colour leaves each
	// line its own widths.
	change(view, (borders, edit, range) => borders.restyle(edit, range, look));
	return true;
}

/** The lines that the person draws next look like that too. */
function choose(view: SheetView, look: Partial<Line>): boolean {
	const { colour, ...widths } = { ...view.borderLine, ...look };
	const isColour = Number.isInteger(colour) && colour >= 0 && colour <= 0xffffff;
	// NaN fails both checks, so widths that could not be read are refused like those below 0 or
	// above 90.
	if (!isColour || !Object.values(widths).every((width) => width >= 0 && width <= WIDEST)) return false;
	view.borderLine = { colour, ...widths };
	return true;
}

function change(view: SheetView, apply: (borders: Borders, edit: Edit, range: CellRange) => void): void {
	view.writing.stop();
	view.history.close();
	// All selected ranges share this one edit, so their borders are undone together.
	const edit = view.history.edit('borders');
	for (const range of view.selections) apply(view.sheet.borders, edit, range);
	view.document.noteBorders(edit, view.part);
	view.history.close();
}

export function borderStates({ sheet, selection }: SheetView): Record<string, string> {
	// Looks at one selection, though changes go to all of them. A place is true only if lines run
	// all along it, so a single cell has both inner ones false.
	const { places, line } = sheet.borders.describe(selection);
	const which = (...names: Place[]) =>
		JSON.stringify(Object.fromEntries(names.map((name) => [name, places.has(name)])));
	return {
		'.vyx:BorderOuter': which('left', 'right', 'bottom', 'top'),
		'.vyx:BorderInner': which('horizontal', 'vertical'),
		'.vyx:LineStyle': line ? 'enabled' : 'disabled',
		'.vyx:FrameLineColor': String(line?.colour ?? -1),
	};
}
