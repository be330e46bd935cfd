/** The page's side of the redraw measurement: works with the client that runs there. */

import type { Tile } from '../src/app/tiles/Tile';
import type { TilesSection } from '../src/canvas/sections/tiles/TilesSection';
import type { AppState } from '../src/core/app';
import { ratio } from './rounds';

export async function measure(): Promise<number> {
	const { app } = window as unknown as { app: AppState };
	let tiles = tilesInView(app);
	while (!tiles.length || tiles.some(({ image }) => !image)) {
		// A page without the focus gives its pictures back, until somebody wants to see it.
		app.sectionContainer?.requestReDraw();
		await new Promise((resolve) => setTimeout(resolve, 50));
		tiles = tilesInView(app);
	}

	// Until the surroundings of the view have been fetched too, the browser has other things to do.
	await new Promise((resolve) => setTimeout(resolve, 2000));
	tiles = tilesInView(app);

	const { sectionContainer } = app;
	const { x1, y1 } = app.activeDocument.activeLayout.viewedRectangle;
	const left = Math.round(x1 * app.twipsToPixels);
	const top = Math.round(y1 * app.twipsToPixels);
	const canvas = document.createElement('canvas');
	canvas.width = sectionContainer.getWidth();
	canvas.height = sectionContainer.getHeight();
	const context = canvas.getContext('2d')!;

	const drawWithClient = () => {
		sectionContainer.redrawNow();
		finish(sectionContainer.getContext());
	};
	const drawBare = () => {
		for (const { image, coords } of tiles) context.drawImage(image!, coords.x - left, coords.y - top);
		finish(context);
	};
	return ratio(drawWithClient, drawBare);
}

function tilesInView(app: AppState): Tile[] {
	const section = app.sectionContainer?.getSectionWithName<TilesSection>('tiles');
	const tiles: Tile[] = [];
	for (const pane of app.activeDocument?.activeLayout.getPanes() ?? []) {
		section?.forEachTileInView(pane, (tile) => tile && tiles.push(tile));
	}
	return tiles;
}

/** Drawing is only noted down until somebody wants to see it. */
function finish(context: CanvasRenderingContext2D): void {
	context.getImageData(0, 0, 1, 1);
}
