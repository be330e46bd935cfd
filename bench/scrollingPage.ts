/** The page's side of the scrolling measurements: turns the pages of the client that runs there. */

import type { ScrollSection } from '../src/canvas/sections/scrolling/ScrollSection';
import type { TilesSection } from '../src/canvas/sections/tiles/TilesSection';
import type { AppState } from '../src/core/app';
import { Bounds } from '../src/geometry/Bounds';
import { Point } from '../src/geometry/Point';

/** What tiles hold at one moment. */
export interface Held {
	bitmaps: number;
	/** Tiles that are not in view, and the bytes of their compressed content. */
	tiles: number;
	content: number;
}

/** So many pages pass between two looks at the tiles. */
const PAGES_BETWEEN = 10;

/** Goes to the document's end, page by page, and back to its beginning. Each page is waited for. */
export async function measure(): Promise<Held[]> {
	const { app } = window as unknown as { app: AppState };
	while (!isComplete(app)) await nextFrame();
	const scroll = app.sectionContainer.getSectionWithName<ScrollSection>('scroll')!;
	const pages = app.file.pennar.pageRectangleList.length;
	const pageHeight = Math.round(app.activeDocument.fileSize.pY / pages);
	const samples: Held[] = [];
	for (const direction of [1, -1]) {
		for (let page = 1; page <= pages; page++) {
			scroll.scrollVerticalWithOffset(direction * pageHeight);
			do await nextFrame();
			while (!isComplete(app));
			if (page % PAGES_BETWEEN === 0) samples.push(heldTiles(app));
		}
	}
	return samples;
}

export const nextFrame = () => new Promise<number>(requestAnimationFrame);

/** The browser handles messages after the frame that it is in. */
export function afterPaint(): Promise<void> {
	const { port1, port2 } = new MessageChannel();
	return new Promise((done) => {
		port1.onmessage = () => done();
		port2.postMessage(undefined);
	});
}

export function isComplete(app: AppState): boolean {
	const panes = app.activeDocument?.activeLayout.getPanes() ?? [];
	let complete = panes.length > 0;
	for (const pane of panes) {
		tilesOf(app).forEachTileInView(pane, (tile) => {
			if (!tile?.image) complete = false;
		});
	}
	return complete;
}

function heldTiles(app: AppState): Held {
	const held: Held = { bitmaps: 0, tiles: 0, content: 0 };
	const { pX, pY } = app.activeDocument.fileSize;
	const [pane] = app.activeDocument.activeLayout.getPanes();
	const whole = { ...pane, area: new Bounds(new Point(0, 0), new Point(pX, pY)) };
	tilesOf(app).forEachTileInView(whole, (tile) => {
		if (tile?.image) held.bitmaps++;
		if (!tile || tile.distanceFromView === 0) return;
		held.tiles++;
		held.content += tile.heldBytes;
	});
	return held;
}

function tilesOf(app: AppState): TilesSection {
	return app.sectionContainer.getSectionWithName<TilesSection>('tiles')!;
}
