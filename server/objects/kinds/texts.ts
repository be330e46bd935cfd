/** The text in an object. It stands upright in it, and turns with it. */

import type { Backdrop, Primitive, Transform } from '../../../src/protocol/vectors/primitives';
import { drawnText } from '../../layout/primitives';
import type { SlideLayout } from '../../slides/SlideLayout';
import type { ObjectFields } from '../fields';
import type { Place } from '../places';
import { primitive } from '../primitive';

export function textOf({ fill }: ObjectFields, { turn }: Place, layout?: SlideLayout): Primitive[] {
	if (!layout) return [];
	// The text is told which colour lies behind it, and how transparent that is. Fills without a
	// colour give it no backdrop.
	const behind: Backdrop = fill?.color
		? { backdrop: fill.color, backdropTransparency: fill.transparency }
		: {};
	const text = drawnText(layout.pages, layout.place, behind);
	// The layout knows nothing of the turn, so a turned object needs the transform around its
	// text.
	return [
		turn ? primitive<Transform>({ type: 'transform', matrix: turn.toArray(), children: [text] }) : text,
	];
}
