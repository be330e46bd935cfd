/** An empty document canvas on a real page, for unit tests of sections. */

import { initDocumentState } from '../src/app/state/documentState';
import { CanvasSectionContainer } from '../src/canvas/CanvasSectionContainer';
import { IdleHandler } from '../src/control/IdleHandler';
import { app } from '../src/core/app';
import { setPageGlobals } from '../src/initialization/pageGlobals';

/** A section container of this size, in CSS pixels, and a filled `app` without a map. */
export function createTestCanvas(width = 800, height = 600): CanvasSectionContainer {
	document.body.innerHTML = '<div id="document-container"><canvas id="document-canvas"></canvas></div>';
	document.body.style.margin = '0';
	resizeDocumentArea(width, height);
	setPageGlobals();
	initDocumentState();
	app.idleHandler = new IdleHandler();
	Object.assign(app, { map: undefined, activeDocument: undefined });
	const canvas = document.querySelector('canvas') as HTMLCanvasElement;
	canvas.style.position = 'absolute';
	app.sectionContainer = new CanvasSectionContainer(canvas);
	app.sectionContainer.onResize(width, height);
	return app.sectionContainer;
}

/** The page gives the document another place; `app.events` tells who has to follow. */
export function resizeDocumentArea(width: number, height: number): void {
	const container = document.getElementById('document-container') as HTMLElement;
	Object.assign(container.style, { width: `${width}px`, height: `${height}px`, overflow: 'hidden' });
}
