/** Paints pages of objects: tiles, small pictures and files show what the client would draw itself. */

import './canvas';
import type { SKRSContext2D } from '@napi-rs/canvas';
import { Range2D } from '../../src/geometry/Range2D';
import type { VectorEntry } from '../../src/protocol/vectors/pages';
import type { RunPrimitive } from '../../src/protocol/vectors/primitives';
import { keepState } from '../../src/vector/canvases';
import { view } from '../../src/vector/colors/VectorColors';
import { matrixOf } from '../../src/vector/effects/scratch';
import {
	type Bitmap,
	type ParagraphFilter,
	VectorPrimitiveRenderer,
} from '../../src/vector/VectorPrimitiveRenderer';
import { fontFileOf } from '../layout/fonts';
import { log } from '../log';
import { DARK_GROUND } from '../tiles/darkGround';
import { imageOf } from './graphics';
import type { DrawnPage } from './pages';
import { isPlain, piecesForPrint, renderAsPicture } from './print';

const renderer = new VectorPrimitiveRenderer(
	(checksum) => imageOf(checksum) as unknown as Bitmap | undefined,
	(fontId) => fontFileOf(fontId) !== undefined,
);

/** Objects that can't be drawn are told once. */
const reported = new Set<string>();

/** An object, or some paragraphs of it. */
export type PartOfPage = VectorEntry & { paragraphs?: ParagraphFilter };

/** The colour of letters on the page that was painted last. */
export const inkOf = (run: RunPrimitive): string => renderer.ownTextColor(run);

interface PaintLooks {
	onDark?: boolean;
	withAids?: boolean;
	/** Only these, which look as they do among the others. */
	only?: readonly PartOfPage[];
}

/** Its corner is that of the canvas. */
export function paintPage(
	target: SKRSContext2D,
	page: DrawnPage,
	pixelsPerTwip: number,
	{ onDark = false, withAids = false, only }: PaintLooks = {},
): void {
	const context = target as unknown as CanvasRenderingContext2D;
	const { width, height } = page;
	const all = page.entries().map(({ entry }) => entry);
	view.background = () => (onDark ? DARK_GROUND : '#FFFFFF');
	renderer.setSlideBounds(width, height);
	renderer.setUpPageColors(all.find(({ kind }) => kind === 'page'));
	keepState(context, () => {
		context.beginPath();
		context.rect(0, 0, Math.round(width * pixelsPerTwip), Math.round(height * pixelsPerTwip));
		context.clip();
		context.scale(pixelsPerTwip, pixelsPerTwip);
		renderer.notePage(context);
		const seen = areaInSight(context);
		for (const entry of only ?? all)
			if (!seen || reachesInto(entry, seen)) {
				paintEntry(context, entry);
				if (withAids && entry.aids) paintEntry(context, { ...entry, primitives: entry.aids });
			}
		renderer.notePage(null);
	});
}

/** What the canvas shows of the page: a tile has a small part of it. */
function areaInSight(context: CanvasRenderingContext2D): Range2D | undefined {
	const { canvas } = context;
	const toPage = canvas && matrixOf(context.getTransform()).invert();
	return toPage && new Range2D(0, 0, canvas.width, canvas.height).transform(toPage);
}

function reachesInto({ x, y, width = 0, height = 0 }: VectorEntry, seen: Range2D): boolean {
	if (x === undefined || y === undefined) return true;
	return x < seen.maxX && x + width > seen.minX && y < seen.maxY && y + height > seen.minY;
}

/** What throws costs that object only. */
function paintEntry(context: CanvasRenderingContext2D, entry: PartOfPage): void {
	const { id, primitives = [], paragraphs } = entry;
	renderer.noteObject(id);
	// Pages of a PDF have no canvas, and that of an SVG only writes down what is drawn.
	const isOfFile = !context.canvas || 'getContent' in context.canvas;
	try {
		for (const primitive of isOfFile ? piecesForPrint(primitives) : primitives) {
			renderer.setParagraphFilter(paragraphs ?? null);
			keepState(context, () => {
				if (!isOfFile || isPlain(primitive)) renderer.renderPrimitive(context, primitive);
				else renderAsPicture(renderer, context, primitive, entry);
			});
		}
	} catch (error) {
		const { message } = error as Error;
		if (!reported.has(message)) log(`Failed to paint object ${id}: ${(error as Error).stack}`);
		reported.add(message);
	}
	renderer.noteObject(null);
	renderer.setParagraphFilter(null);
}
