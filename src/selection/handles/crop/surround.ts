/** What people see around a picture that they crop: what a crop has cut off, faintly, and what it is about to cut off. */

import { graphicExtentOf, isWhole } from '../../../geometry/handles/cropping';
import { Matrix2D } from '../../../geometry/Matrix2D';
import type { VectorEntry } from '../../../protocol/vectors/pages';
import type {
	Graphic,
	Hairline,
	Mask,
	MatrixValues,
	Primitive,
	UnifiedTransparence,
} from '../../../protocol/vectors/primitives';
import { layACrop } from './cropTo';

interface Change {
	readonly matrix: Matrix2D;
	/** Only the frame moves. The page leaves the picture out then, and it is drawn here. */
	readonly cropsOnly: boolean;
}

const FAINT = 0.8;
const GOING = 0.5;

const FAR = 1e7;
const everything = quadOf(new Matrix2D(2 * FAR, 0, 0, 2 * FAR, -FAR, -FAR));

export function aroundThePicture(picture: VectorEntry, outlineColour: string, change?: Change): Primitive[] {
	const square = Matrix2D.fromArray(picture.transform);
	const extent = graphicExtentOf(picture);
	const checksum = picture.graphicChecksum;
	const isCropped = change?.cropsOnly === true;
	if (!square || !extent || checksum === undefined || (isWhole(extent) && !isCropped)) return [];
	const known = Matrix2D.fromRange(extent).then(square);
	const whole = change && !isCropped ? known.then(change.matrix) : known;
	const window = change ? square.then(change.matrix) : square;
	const graphic: Graphic = {
		type: 'graphic',
		checksum,
		matrix: whole.toArray() as MatrixValues,
		mirror: picture.graphicMirror,
	};
	const surround = [
		seeThrough(FAINT, [masked(`${quadOf(whole)} ${quadOf(window)}`, [graphic])]),
		{ type: 'polygonHairline', path: quadOf(whole), color: outlineColour } as Hairline,
	];
	if (!isCropped) return surround;
	const left = layACrop(picture, change.matrix).primitives ?? [];
	const going = masked(`${everything} ${quadOf(window)}`, picture.primitives ?? []);
	return [...surround, ...left, seeThrough(GOING, [going])];
}

const masked = (clip: string, children: readonly Primitive[]): Mask => ({ type: 'mask', clip, children });

const seeThrough = (transparence: number, children: readonly Primitive[]): UnifiedTransparence => ({
	type: 'unifiedTransparence',
	transparence,
	children,
});

/** The outline of the unit square, put through the mapping. */
function quadOf(mapping: Matrix2D): string {
	const corners = [mapping.apply(0, 0), mapping.apply(1, 0), mapping.apply(1, 1), mapping.apply(0, 1)];
	return `M${corners.map(({ x, y }) => `${x} ${y}`).join(' L')} Z`;
}
