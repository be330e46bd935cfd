/** The commands that make objects: where they say, or in the middle of the page. */

import { Range2D } from '../../../src/geometry/Range2D';
import { MessageError } from '../../../src/protocol/forms';
import {
	RESERVE_IDS_COMMAND,
	SHAPE_GHOST_COMMAND,
	STYLE_KEY_COMMAND,
} from '../../../src/protocol/objects/creating';
import { readPath } from '../../../src/protocol/objects/paths';
import { argumentIn } from '../../messages/arguments';
import type { SlidesView } from '../../slides/SlidesView';
import type { Edit } from '../../undo/edits';
import { DESIGN_MODE } from '../controls/switches';
import { editObjects } from '../editing';
import type { ObjectFields } from '../fields';
import type { ObjectsView } from '../ObjectsView';
import type { PageObject } from '../PageObject';
import { ghostOf, styleKeyFor } from './ghosts';
import { reserveIds, useReserved } from './ids';
import { controlNumbered, type DrawnPlace, makers, usualSize } from './newObjects';

export const creatingCommands = [
	...[...makers.keys()].map(
		(name) => [`.vyx:${name}`, (view: SlidesView, args?: unknown) => create(view, name, args)] as const,
	),
	[
		'.vyx:CreateControl',
		(view: SlidesView, args?: unknown) => {
			// The number stands for one of the makers' names. An unknown one makes nothing and
			// answers false.
			const name = controlNumbered(Number(argumentIn(args, 'Identifier')));
			return name !== undefined && create(view, name, args);
		},
	] as const,
];

export const creatingValues = [
	[RESERVE_IDS_COMMAND, reserveIds],
	[STYLE_KEY_COMMAND, ({ language }: ObjectsView) => ({ styleKey: styleKeyFor(language) })],
	[SHAPE_GHOST_COMMAND, ghostOf],
] as const;

/** The object is selected then. Nothing where there is no page for it. */
export function createObject(
	view: ObjectsView,
	name: string,
	args: unknown,
	more: Partial<ObjectFields> = {},
): { object: PageObject; edit: Edit } | undefined {
	// `name` has to be a key of `makers`. The place is read before the edit begins, so a path or
	// ties that can't be read throw while the page is still untouched. Fields in `more` win over
	// those of the maker.
	const { objectPage: page } = view;
	if (!page) return undefined;
	const fields = makers.get(name)!({ ...(placeIn(args) ?? usualPlace(view, name)), language: view.language });
	const id = useReserved(view, argumentIn(args, 'ObjectId'));
	const edit = editObjects(view);
	const object = page.insert(edit, { ...fields, ...more }, id);
	view.objectSelection.select([object.id]);
	return { object, edit };
}

function create(view: SlidesView, name: string, args: unknown): boolean {
	// Without a page there is neither object nor edit, and the command answers false before any
	// switch or form is touched.
	const { object, edit } = createObject(view, name, args) ?? {};
	if (!object || !edit) return false;
	const { fields } = object;
	if (fields.kind === 'control') {
		view.document.beginForm();
		// Who adds to a form isn't filling it in.
		view.switches.set(DESIGN_MODE, true);
	}
	// A text box is there to be written in.
	if (fields.kind === 'text') {
		view.write(view.slide.textOf(object));
		// Kept together with the edit that made it, since a box left empty is taken away again
		// without a trace in Undo.
		view.newTextBox = { object, edit };
	}
	return true;
}

/** Nothing where the command says none, or one that can't be. */
function placeIn(args: unknown): DrawnPlace | undefined {
	// A path goes before two ends, and two ends before a box.
	const path = argumentIn(args, 'Path');
	if (typeof path === 'string') return placeOfPath(path);
	const numbers = (...names: string[]) => {
		// A missing argument becomes NaN and fails the whole group, so three of four numbers count
		// as none.
		const values = names.map((name) => Number(argumentIn(args, name) ?? Number.NaN));
		return values.every(Number.isFinite) ? values : undefined;
	};
	const ends = numbers('StartX', 'StartY', 'EndX', 'EndY');
	if (ends) {
		const [start, end] = [
			{ x: ends[0], y: ends[1] },
			{ x: ends[2], y: ends[3] },
		];
		// The box no longer tells which end was first, so both ends go along with it. A line drawn
		// from 3000 to 1000 still points left.
		return { start, end, box: Range2D.fromPoints([start, end]), ties: tiesIn(args) };
	}
	const box = numbers('X', 'Y', 'Width', 'Height');
	if (!box) return undefined;
	const [x, y, width, height] = box;
	const isClicked = String(argumentIn(args, 'Grow')) === 'true';
	// A drag without width or height still gets a box of 1: X 1000 with Width 0 reaches to 1001.
	return { box: new Range2D(x, y, x + Math.max(width, 1), y + Math.max(height, 1)), isClicked };
}

/** Of each end the id of its object and the number of the glue point there. */
function tiesIn(args: unknown): DrawnPlace['ties'] {
	const ties = argumentIn(args, 'Ties');
	if (ties === undefined) return undefined;
	// '7 1 0 -1' ties the start to glue point 1 of object 7, and gives 0 and -1 for an end that
	// lies freely on the page.
	const numbers = String(ties).split(' ').map(Number);
	// Fractions, words and a wrong count are refused as a whole. A doubled space is too, as it
	// adds a fifth number.
	if (numbers.length !== 4 || !numbers.every(Number.isSafeInteger)) {
		throw new MessageError(`No ends of a connector: ${String(ties).slice(0, 80)}`);
	}
	const [start, startGlue, end, endGlue] = numbers;
	return [
		{ objectId: start, glueIndex: startGlue },
		{ objectId: end, glueIndex: endGlue },
	];
}

export function placeOfPath(json: string): DrawnPlace {
	const path = readPath(json);
	if (!path) throw new MessageError(`No path: ${json.slice(0, 80)}`);
	// The box encloses the points of all parts of the path: 500,600 with 900,600 and 900,800 give
	// 400 by 200 at 500,600.
	return { path, box: Range2D.fromPoints(path.flatMap(({ points }) => points)) };
}

function usualPlace(view: ObjectsView, name: string): DrawnPlace {
	const { width: across, height: high } = usualSize(name);
	// The answer is a transform of six numbers, with the size first and fourth and the place at
	// the end. 2400, 0, 0, 2400, 6720, 3255 becomes a box from 6720, 3255 to 9120, 5655.
	const [width, , , height, x, y] = view.placeForNew(across, high);
	return { box: new Range2D(x, y, x + width, y + height) };
}
