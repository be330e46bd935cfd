/** What can be set of the selected objects in dialogs: where they lie, their looks, and what they are called. */

import { choice, degrees, distance, type Field, FormDialog, length, words } from '../../dialogs/FormDialog';
import { ObjectLinkDialog } from '../../dialogs/ObjectLinkDialog';
import { TWIPS_PER_INCH } from '../../dialogs/ownUnit';
import { argumentIn } from '../../messages/arguments';
import { shadesOf } from '../../text/looks/colours';
import { editObjects } from '../editing';
import type { ObjectFields } from '../fields';
import type { ObjectsView } from '../ObjectsView';
import { placeOf, squareOf } from '../places';
import { changeLooks } from './looks';
import type { ObjectCommand, ObjectCommands, Selected } from './ObjectCommand';
import { allSelectedIn } from './selected';
import { putInPlace } from './transforms';

const TWIPS_PER_POINT = 20;

/**
 * Base of the dialogs for selected objects. Fields are built from the selection as it is at that
 * moment, and their setters hold on to it, so a subclass describes its fields in `fieldsOf` and
 * needn't look for the selection itself.
 */
export abstract class ObjectDialog extends FormDialog<ObjectsView> {
	protected abstract fieldsOf(selected: Selected): Field[];

	protected override fields(): Field[] {
		const selected = allSelectedIn(this.view);
		return selected ? this.fieldsOf(selected) : [];
	}

	override onDocumentChange(): void {
		// With nothing selected any more there is nothing to set, so the dialog goes away.
		if (allSelectedIn(this.view)) super.onDocumentChange();
		else this.close();
	}
}

class PositionDialog extends ObjectDialog {
	protected override readonly name = 'TransformDialog';
	protected override readonly title = 'Position and Size';

	protected override fieldsOf(selected: Selected): Field[] {
		const { page, objects } = selected;
		const box = page.boxOf(objects);
		// A single object shows the lengths of its own sides, also when it is turned: 1000 by 500
		// at 30 degrees still says 1000, though it takes up about 1116 across the page. Several
		// objects have the box around them instead.
		const own = objects.length === 1 ? placeOf(squareOf(objects[0])) : undefined;
		const sides = own?.upright ?? box;
		const field = (label: string, member: 'x' | 'y' | 'width' | 'height', twips = 0) => {
			// Places may lie up to 100 inches before the edge of the page, but sizes stay above
			// zero, at a hundredth of an inch or more.
			const least = TWIPS_PER_INCH * (member === 'x' || member === 'y' ? -100 : 0.01);
			const put = (length: number) => putInPlace(selected, { [member]: length });
			return distance(this.view, TWIPS_PER_INCH, label, twips, put, least);
		};
		const { minX: left = 0, maxX: right = 0 } = box ?? {};
		// Counted from the right, so the right edge is shown negated and the left one is worked
		// out from what is typed. For a box from 1000 to 3000 it shows -3000; typing -3500 gives
		// 1000 - 3000 + 3500 = 1500, which puts the right edge at 3500.
		const fromRight = distance(this.view, TWIPS_PER_INCH, '~Right', -right, (length) =>
			putInPlace(selected, { x: left - right - length }),
		);
		// Rounded to tenths of a degree, and negated because y points down: a rotation of -π/6
		// shows as 30. Several objects show 0. Below, negative angles are brought into 0 to 360,
		// and go back as hundredths.
		const angle = Math.round((-(own?.turn?.rotation() ?? 0) * 1800) / Math.PI) / 10;
		return [
			selected.view.isRightToLeft ? fromRight : field('~Left', 'x', box?.minX),
			field('~Top', 'y', box?.minY),
			field('~Width', 'width', sides?.width),
			field('~Height', 'height', sides?.height),
			degrees('~Angle', (angle + 360) % 360, (degrees) => putInPlace(selected, { angle: degrees * 100 })),
		];
	}
}

const colours = ['Grey', 'Red', 'Orange', 'Yellow', 'Green', 'Teal', 'Blue', 'Purple'];
const colourOf = (name: string) => `#${shadesOf(name)[2]}`;

/** A list of colours. An object's colour that isn't among them stays until one of them is chosen. */
function colourChoice(
	label: string,
	chosen: string | undefined,
	set: (colour: string | undefined) => void,
): Field {
	// 0 is "None", and the colours start at 1. A colour that isn't in the list gives -1 + 1 = 0 as
	// well, which is why `chosen` is looked at again below.
	const place =
		chosen === undefined ? 0 : colours.findIndex((name) => colourOf(name) === chosen.toUpperCase()) + 1;
	const entries = ['None', ...colours, ...(chosen !== undefined && !place ? ['Other'] : [])];
	return choice(label, entries, place || (chosen === undefined ? 0 : entries.length - 1), (at) => {
		// "Other" comes after the eight colours, at 9, and choosing it changes nothing.
		if (at <= colours.length) set(at ? colourOf(colours[at - 1]) : undefined);
	});
}

/**
 * Parts of one. An object whose transparency isn't among them is shown as 0 %, and keeps its own
 * until something is chosen.
 */
const transparencies = [0, 0.25, 0.5, 0.75];

class AreaDialog extends ObjectDialog {
	protected override readonly name = 'FormatArea';
	protected override readonly title = 'Area';

	protected override fieldsOf(selected: Selected): Field[] {
		// The dialog shows the looks of the first object, while changes go to the whole selection.
		// A new colour takes the first one's transparency along; a new transparency keeps each
		// object's own colour, and makes no fill where there is none.
		const { fill } = selected.objects[0].fields;
		return [
			colourChoice('~Colour', fill?.color, (color) =>
				changeLooks(selected, () => ({
					fill: color ? { color, transparency: fill?.transparency } : undefined,
				})),
			),
			choice(
				'~Transparency',
				transparencies.map((part) => `${part * 100} %`),
				Math.max(0, transparencies.indexOf(fill?.transparency ?? 0)),
				(at) =>
					changeLooks(
						selected,
						({ fill }) => fill && { fill: { ...fill, transparency: transparencies[at] } },
					),
			),
		];
	}
}

/** Dashes and gaps, in widths of the line. */
const dashes: [name: string, pattern?: number[]][] = [['Solid'], ['Dashed', [4, 3]], ['Dotted', [1, 2]]];

class LineDialog extends ObjectDialog {
	protected override readonly name = 'FormatLine';
	protected override readonly title = 'Line';

	protected override fieldsOf(selected: Selected): Field[] {
		const { line } = selected.objects[0].fields;
		// Works on each object's own line, so setting one thing leaves the others as they differ.
		// An object without a line starts from an empty one.
		const change = (changed: (line: NonNullable<ObjectFields['line']>) => ObjectFields['line']) =>
			changeLooks(selected, ({ line = {} }) => ({ line: changed(line) }));
		const pattern = line?.stroke?.dotDashArray;
		// Told apart by their proportions, since the stored lengths depend on the width: a dash
		// longer than its gap is "Dashed", otherwise it is "Dotted".
		const style = pattern ? (pattern[0] > pattern[1] ? 1 : 2) : 0;
		return [
			colourChoice('~Colour', line?.color, (color) =>
				change((line) => (color ? { ...line, color } : undefined)),
			),
			length('~Width', 'pt', (line?.width ?? 0) / TWIPS_PER_POINT, (points) =>
				change((line) => ({ ...line, width: points * TWIPS_PER_POINT })),
			),
			choice(
				'~Style',
				dashes.map(([name]) => name),
				style,
				(at) =>
					change(({ stroke, ...line }) => {
						// A line without a width, or a very thin one, counts as one point here, or
						// its dashes would have next to no length. At a width of 40, [4, 3]
						// becomes [160, 120].
						const width = Math.max(line.width ?? 0, TWIPS_PER_POINT);
						const dotDashArray = dashes[at][1]?.map((part) => part * width);
						// `stroke` was taken out of `line` above, so "Solid" drops the dashes.
						return dotDashArray ? { ...line, stroke: { dotDashArray } } : line;
					}),
			),
		];
	}
}

/** Screen readers say it. */
class NameDialog extends ObjectDialog {
	protected override readonly name = 'NameGroup';
	protected override readonly title = 'Name';

	protected override fieldsOf({ view, page, objects: [object] }: Selected): Field[] {
		// With several selected, the first one alone is shown and named.
		const set = (name: string) => page.change(editObjects(view), object, { name });
		return [words('~Name', object.fields.name, set)];
	}
}

class DescriptionDialog extends ObjectDialog {
	protected override readonly name = 'ObjectTitleDescription';
	protected override readonly title = 'Title and Description';

	protected override fieldsOf({ view, page, objects: [object] }: Selected): Field[] {
		const { title, description } = object.fields;
		// Takes one field at a time, so that a new title leaves the description alone.
		const set = (fields: Partial<ObjectFields>) => page.change(editObjects(view), object, fields);
		return [
			words('~Title', title, (title) => set({ title })),
			words('~Description', description, (description) => set({ description })),
		];
	}
}

/**
 * Hands over the view and not the selection, because the dialog looks that up again whenever it
 * builds its fields.
 */
const opens = (Dialog: new (view: ObjectsView) => ObjectDialog): ObjectCommand => ({
	run: ({ view }) => new Dialog(view).open(),
});

/** Links are followed in shows. On a sheet nothing leads anywhere. */
export const linkCommands: ObjectCommands = {
	HyperlinkDialog: {
		run: (selected) => selected.view.document.type !== 'spreadsheet' && new ObjectLinkDialog(selected).open(),
	},
};

export const dialogCommands: ObjectCommands = {
	/** With a place or a size it needs no dialog. */
	TransformDialog: {
		run(selected, args) {
			const value = (name: string) => {
				// What is missing or isn't a number becomes `undefined`, which is different from
				// 0: moving to 0 is a valid request.
				const given = Number(argumentIn(args, `Transform${name}`) ?? Number.NaN);
				return Number.isFinite(given) ? given : undefined;
			};
			const place = {
				x: value('PosX'),
				y: value('PosY'),
				width: value('Width'),
				height: value('Height'),
				angle: value('Angle'),
			};
			const isGiven = Object.values(place).some((given) => given !== undefined);
			// Members that weren't given go along as `undefined`. One that was given is enough to
			// do without the dialog.
			return isGiven ? putInPlace(selected, place) : new PositionDialog(selected.view).open();
		},
	},
	FormatArea: opens(AreaDialog),
	FormatLine: opens(LineDialog),
	NameGroup: opens(NameDialog),
	ObjectTitleDescription: opens(DescriptionDialog),
};
