/**
 * A text document of letter pages in its normal view, for unit tests of sections and view layouts: the real
 * section container, layout and zoom, a white section in place of the tiles, and no connection.
 */

import { DocumentBase } from '../src/app/view/DocumentBase';
import type { CanvasSectionContainer } from '../src/canvas/CanvasSectionContainer';
import { CanvasSectionObject } from '../src/canvas/CanvasSectionObject';
import { CSections } from '../src/canvas/CSections';
import { app } from '../src/core/app';
import { Evented } from '../src/core/Evented';
import { SimplePoint } from '../src/geometry/SimplePoint';
import type { CanvasTileLayer } from '../src/layer/tile/CanvasTileLayer';
import { containerSize } from '../src/layer/tile/size/containerSize';
import { zoom as layerZoom } from '../src/layer/tile/size/zoom';
import type { DocumentView } from '../src/map/DocumentView';
import type { MapEvents } from '../src/map/events';
import { zoom } from '../src/map/view/zoom';
import { noSelection } from '../src/selection/noSelection';
import { createTestCanvas } from './testCanvas';

export interface TestDocument {
	sections: CanvasSectionContainer;
	map: DocumentView;
	/** Stands in the tiles' place. */
	tiles: CanvasSectionObject;
	/** What the server would have got. */
	sent: string[];
}

export function openTestDocument(pages = 10, width = 800, height = 600): TestDocument {
	const sections = createTestCanvas(width, height);
	const sent: string[] = [];
	app.socket = {
		sendMessage: (message: string) => sent.push(message),
		connected: () => true,
	} as unknown as typeof app.socket;

	app.definitions.graphicSelection = noSelection;
	const map = Object.assign(new Evented<MapEvents>(), zoom, {
		options: { zoom: 10, minZoom: 1, maxZoom: 18 },
		_zoom: 10,
		_docLoaded: true,
		uiManager: { isBackgroundDark: () => false },
		tavloInputBarHasFocus: () => false,
	}) as unknown as DocumentView;
	app.map = map;
	map._docLayer = {
		...layerZoom,
		...containerSize,
		_map: map,
		_docType: 'text',
		_container: sections.canvas.parentElement,
		_firstFitDone: true,
		options: { tileWidthTwips: 3840 / app.dpiScale },
		getSelectedPart: () => '0',
		getSplitPanesContext: () => undefined,
		isTavloRTL: () => false,
		isTavlo: () => false,
		isPennar: () => true,
		_pageLinkAt: () => undefined,
		_openPageLink() {},
	} as unknown as CanvasTileLayer;

	const tiles = new CanvasSectionObject(CSections.Tiles.name);
	Object.assign(tiles, CSections.Tiles, {
		expand: ['top', 'left', 'bottom', 'right'],
		backgroundColor: 'white',
	});
	sections.addSection(tiles);
	sections.setDocumentAnchorSection(tiles.name);

	app.activeDocument = new DocumentBase();
	const layout = app.activeDocument.activeLayout;
	app.file.pennar.pageRectangleList = Array.from({ length: pages }, (_, page) => [
		0,
		page * 15840,
		12240,
		15840,
	]);
	app.activeDocument.fileSize = new SimplePoint(12240, pages * 15840);
	layout.viewSize = app.activeDocument.fileSize;
	layout.applyZoom(10);
	// On a busy machine, what the layout has queued would come in the middle of the test.
	while (app.layoutingService.runTheTopTask());
	return { sections, map, tiles, sent };
}
