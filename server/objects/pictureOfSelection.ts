/** What the selected objects look like, for clients that draw from tiles: they show it while the objects are dragged. */

import { createCanvas } from '@napi-rs/canvas';
import { Range2D } from '../../src/geometry/Range2D';
import type { VectorEntry } from '../../src/protocol/vectors/pages';
import type { ObjectsView } from './ObjectsView';
import { paintPage } from './paint';
import { MOST_PIXELS, sendPicture } from './sendPicture';

export function sendPictureOfSelection(view: ObjectsView): void {
	const { objectSelection, objectPage, page: whole, twipsPerPixel, client } = view;
	if (!objectPage || objectSelection.isEmpty) return;
	const members = objectPage.withMembers(objectSelection.objects);
	// With lines and shadows, which reach further than the handles.
	const boxes = members.flatMap(({ drawing: { entry } }) =>
		entry.width === undefined ? [] : [boxOf(entry)],
	);
	// Entries without a width have no box, yet they are painted all the same. With no boxes left,
	// `reduce` would throw for want of a first value.
	if (!boxes.length) return;
	const { minX: x, minY: y, width, height } = boxes.reduce((whole, box) => whole.union(box));
	// The scale of the screen, or less where the longer side would pass `MOST_PIXELS`: 3000 twips
	// at 15 to the pixel make 200 pixels, if that many are allowed. The 1 keeps an empty box from
	// dividing by zero.
	const pixelsPerTwip = Math.min(1 / twipsPerPixel, MOST_PIXELS / Math.max(width, height, 1));
	const [across, down] = [width, height].map((twips) => Math.max(1, Math.ceil(twips * pixelsPerTwip)));
	const canvas = createCanvas(across, down);
	const context = canvas.getContext('2d');
	// In pixels, since the context isn't scaled here and `paintPage` gets the scale by itself.
	context.translate(-x * pixelsPerTwip, -y * pixelsPerTwip);
	const entries = members.map(({ version, drawing: { entry } }) => ({ version, entry }));
	const { id, version, width: pageWidth, height: pageHeight } = whole;
	const page = { id, version, width: pageWidth, height: pageHeight, entries: () => entries };
	paintPage(context, page, pixelsPerTwip, { onDark: view.onDark });
	// The place goes along in twips of the page.
	sendPicture(client, canvas, [x, y, width, height]);
}

const boxOf = ({ x = 0, y = 0, width = 0, height = 0 }: VectorEntry) =>
	new Range2D(x, y, x + width, y + height);
