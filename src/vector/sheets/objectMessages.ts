/**
 * What people do to the drawing objects of a sheet names places on the tiles, as the objects are drawn there. The engine
 * hears them in its print twips: each place goes back the way on which its object has come.
 */

import { Bounds } from '../../geometry/Bounds';
import { Matrix2D } from '../../geometry/Matrix2D';
import { Point } from '../../geometry/Point';
import type { MatrixValues } from '../../protocol/vectors/primitives';
import type { ObjectPlacing } from './objectPlacing';

/** How the objects of the sheet that shows stand. Placings are from print twips of the sheet. */
export interface ObjectPlacement {
	placingOf(id: number): ObjectPlacing | undefined;
	/** The placing that the object would have with the corner of its box there. */
	placingAt(id: number, corner: { x: number; y: number }): ObjectPlacing | undefined;
	/** The outermost group around it; without one, itself. */
	outermostOf(id: number): number;
	membersOf(id: number): readonly number[];
}

/** Messages with places, and the tokens that hold them: across and down in turn. */
export const tavloPositionKeys: ReadonlyMap<string, readonly string[]> = new Map([
	['setobjecthandle', ['x', 'y']],
	['setobjectcontrolpoint', ['x', 'y']],
	['cropobject', ['x1', 'y1', 'x2', 'y2']],
	['setobjectpoints', []],
	['setobjecttransform', []],
]);

/** Halves up, and never "-0". */
const whole = (value: number) => Math.floor(value + 0.5) + 0;

export function tavloPointInPrintTwips(
	{ scaleX, scaleY, moveX, moveY }: ObjectPlacing,
	x: number,
	y: number,
): Point {
	return new Point((x - moveX) / scaleX, (y - moveY) / scaleY);
}

export function tavloMatrixInPrintTwips(
	placing: ObjectPlacing,
	[a, b, c, d, e, f]: MatrixValues,
): MatrixValues {
	const { scaleX, scaleY } = placing;
	const { x, y } = tavloPointInPrintTwips(placing, e, f);
	return [a / scaleX, b / scaleY, c / scaleX, d / scaleY, x, y];
}

/** The caret in the text of an object; any other stays where it is. */
export function tavloPlacedCaret(
	rectangle: Bounds,
	objectId: number | string | undefined,
	placingOf: ObjectPlacement['placingOf'],
): Bounds {
	const placing = objectId === undefined ? undefined : placingOf(Number(objectId));
	if (!placing) return rectangle;
	const { scaleX, scaleY, moveX, moveY } = placing;
	const placed = ({ x, y }: Point) => new Point(scaleX * x + moveX, scaleY * y + moveY);
	return new Bounds(placed(rectangle.min), placed(rectangle.max));
}

export function tavloMessageHasPositions(message: string): boolean {
	return tavloPositionKeys.has(message.split(' ', 1)[0]);
}

export function tavloMessageInPrintTwips(message: string, placement: ObjectPlacement): string {
	const words = message.split(' ');
	const keys = tavloPositionKeys.get(words[0]);
	if (!keys) return message;
	if (words[0] === 'setobjecttransform') {
		const rewrite = (word: string) =>
			word.startsWith('to=') ? `to=${transformsInPrintTwips(word.slice(3), placement)}` : word;
		return words.map(rewrite).join(' ');
	}
	const id = words.find((word) => word.startsWith('id='))?.slice(3);
	const placing = id === undefined ? undefined : placement.placingOf(Number(id));
	if (!placing) return message;
	const rewrite = (word: string) => {
		const [key] = word.split('=', 1);
		const value = word.slice(key.length + 1);
		if (key === 'changes' && words[0] === 'setobjectpoints')
			return `${key}=${pointsInPrintTwips(value, placing)}`;
		const at = keys.indexOf(key);
		if (at < 0) return word;
		const { x, y } = tavloPointInPrintTwips(placing, Number(value), Number(value));
		return `${key}=${whole(at % 2 ? y : x)}`;
	};
	return words.map(rewrite).join(' ');
}

function pointsInPrintTwips(changes: string, placing: ObjectPlacing): string {
	const rewrite = (change: string) => {
		const fields = change.split(',');
		const at = change.startsWith('+') ? 2 : 3;
		if (change.startsWith('-') || fields.length < at + 2) return change;
		const { x, y } = tavloPointInPrintTwips(placing, Number(fields[at]), Number(fields[at + 1]));
		return fields.toSpliced(at, 2, String(whole(x)), String(whole(y))).join(',');
	};
	return changes.split(';').map(rewrite).join(';');
}

/** A group that moves as a whole is tied to the cell at its new corner, with all of its members. */
function transformsInPrintTwips(list: string, placement: ObjectPlacement): string {
	const entries = list.split(';').map((text) => {
		const values = text.split(',').map(Number);
		const isReadable = values.length === 7 && values.every(Number.isFinite);
		return isReadable
			? { text, id: values[0], matrix: values.slice(1) as unknown as MatrixValues }
			: { text };
	});
	const moved = new Map(entries.flatMap(({ id, matrix }) => (matrix ? [[id, matrix] as const] : [])));
	const rewrite = ({ text, id, matrix }: (typeof entries)[number]) => {
		if (!matrix) return text;
		const members = placement.membersOf(id);
		const isWhole = members.every((member) => moved.has(member));
		const corner = cornerOf(isWhole ? members.map((member) => moved.get(member)!) : [matrix]);
		const placing = (!isWhole && placement.placingOf(id)) || placement.placingAt(id, corner);
		if (!placing) return text;
		return [id, ...tavloMatrixInPrintTwips(placing, matrix).map((value) => (value + 0).toFixed(4))].join(',');
	};
	return entries.map(rewrite).join(';');
}

function cornerOf(matrices: readonly MatrixValues[]): Point {
	const corners = matrices.flatMap((values) => {
		const matrix = Matrix2D.fromArray(values)!;
		return [matrix.apply(0, 0), matrix.apply(1, 0), matrix.apply(0, 1), matrix.apply(1, 1)];
	});
	return new Bounds(corners).min;
}
