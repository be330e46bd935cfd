/** The colours and lines of objects. */

import { argumentIn } from '../../messages/arguments';
import { colourIn } from '../../text/looks/colours';
import { hexOf } from '../../text/looks/letterLooks';
import { editObjects } from '../editing';
import type { ObjectFields } from '../fields';
import type { ObjectCommands, Selected } from './ObjectCommand';

/** Hundredths of a millimetre. */
const TWIPS = 1440 / 2540;

/** Lines and groups have no area to fill. */
const withoutArea = new Set<ObjectFields['kind']>(['line', 'group']);

export const lookCommands: ObjectCommands = {
	FillColor: {
		run(selected, args) {
			const colour = colourIn(args);
			if (colour === undefined) return false;
			// Returning undefined passes an object over, while { fill: undefined } is a change
			// that takes the fill away. A colour below 0 asks for the latter.
			return changeLooks(selected, ({ kind, fill }) => {
				if (withoutArea.has(kind)) return undefined;
				if (colour < 0) return { fill: undefined };
				// The transparency is carried over by hand, since the new fill replaces the old
				// one whole.
				return { fill: { color: hexOf(colour), transparency: fill?.transparency } };
			});
		},
		// Shows the first object that has a fill, even if others differ; without any it is -1.
		state: (selected) => numberOf(fieldsIn(selected).find(({ fill }) => fill)?.fill?.color),
	},
	XLineColor: {
		run(selected, args) {
			const colour = colourIn(args);
			if (colour === undefined) return false;
			return changeLooks(selected, ({ kind, line }) => {
				if (kind === 'group') return undefined;
				// Taking the colour away drops the whole line, its width too; a new colour keeps
				// the width.
				return { line: colour < 0 ? undefined : { ...line, color: hexOf(colour) } };
			});
		},
		state: (selected) => numberOf(fieldsIn(selected).find(({ line }) => line)?.line?.color),
	},
	LineWidth: {
		run(selected, args) {
			// A missing width must become NaN, because Number(null) would pass as 0. NaN and
			// negative widths both fail the comparison below.
			const width = Number(argumentIn(args, 'LineWidth') ?? Number.NaN);
			if (!(width >= 0)) return false;
			return changeLooks(selected, ({ kind, line }) =>
				kind === 'group' ? undefined : { line: { ...line, width: Math.round(width * TWIPS) } },
			);
		},
		// Turns twips back into the unit of the command: 254 is stored as 254 * 1440 / 2540 = 144
		// twips and shown as 254 again. No line shows as 0.
		state: (selected) =>
			String(Math.round((fieldsIn(selected).find(({ line }) => line)?.line?.width ?? 0) / TWIPS)),
	},
};

/** Those of everything in a group count. */
const fieldsIn = ({ page, objects }: Selected) => page.withMembers(objects).map(({ fields }) => fields);

/** As commands have it; -1 is none. */
const numberOf = (colour?: string) => String(colour ? Number.parseInt(colour.slice(1), 16) : -1);

/**
 * Asks `changed` about the selected objects and the members of groups, and makes one change of all
 * the answers, so one undo key covers them. False means that no object took it.
 */
export function changeLooks(
	{ view, page, objects }: Selected,
	changed: (fields: ObjectFields) => Partial<ObjectFields> | undefined,
): boolean {
	const changes = page.withMembers(objects).flatMap((object) => {
		const fields = changed(object.fields);
		return fields ? [[object, fields] as const] : [];
	});
	if (changes.length) page.changeAll(editObjects(view), new Map(changes));
	return changes.length > 0;
}
