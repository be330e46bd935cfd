/*
 * Builds the display entries of the debug panel, chosen by the kind of document and by whether it
 * is drawn from tiles. Their handlers work through shared state: they put measuring objects or
 * flags on the debug manager, or add and remove canvas sections. The data overlay reads that state
 * through a callback, so a measurement shows up in it only while its object is there. Entries that
 * depend on 'Vector' are enabled and disabled by the handlers of that tool.
 */
import { RenderManager } from '../../../app/tiles/RenderManager';
import { CSections } from '../../../canvas/CSections';
import { DebugOverlaySection } from '../../../canvas/sections/debug/DebugOverlaySection';
import { ObjectFramesSection } from '../../../canvas/sections/debug/ObjectFramesSection';
import { PreloadMapSection } from '../../../canvas/sections/debug/PreloadMapSection';
import { SplitsSection } from '../../../canvas/sections/debug/SplitsSection';
import { TileOverlaysSection } from '../../../canvas/sections/debug/TileOverlaysSection';
import { TilePixelGridSection } from '../../../canvas/sections/debug/TilePixelGridSection';
import { app } from '../../../core/app';
import { Cursor } from '../../../layer/marker/Cursor';
import type { DebugManager } from '../DebugManager';
import { dumpServerLoadTimings } from '../measurements/loadTimings';
import { Ping } from '../measurements/Ping';
import { describeHeldTiles, TileData } from '../measurements/TileData';
import { TileInvalidations } from '../measurements/TileInvalidations';
import { vectorDataText } from '../measurements/vectorDataText';
import type { DebugTool } from '../panel/tool';
import { flag } from './flag';
import { sectionTool } from './sections';
import { type Situation, when } from './situation';
import { drawFromVectors } from './vectors';
import { withNumber } from './withNumber';

/**
 * Whatever is switched off is undefined on the manager and adds nothing. Texts may span several
 * lines and are split here, with empty lines dropped: 'a\n\nb' gives 'a' and 'b'.
 */
function overlayLines(debug: DebugManager): string[] {
	const texts = [
		...(debug.tileData ? [debug.tileData.describe(), describeHeldTiles()] : []),
		vectorDataText(debug.vectorData),
		...(debug.overlayMessages?.values() ?? []),
	];
	return texts.flatMap((text) => text.split('\n')).filter((line) => line);
}

export function displayTools(debug: DebugManager, situation: Situation): DebugTool[] {
	const { isText, isSheet, hasObjects, isFromTiles } = situation;
	const redraw = () => app.sectionContainer.requestReDraw();
	// Made once per list, so that both handlers of the overlay tool below can wrap the same pair
	// of section handlers.
	const overlay = sectionTool(
		CSections.Debug.DebugOverlay.name,
		() => new DebugOverlaySection(() => overlayLines(debug)),
	);
	return [
		{
			name: 'Data Overlay',
			startsOn: true,
			onAdd() {
				// Each switching on begins with an empty map. While the tool is off there is no
				// map, and overlayLines passes over these messages.
				debug.overlayMessages = new Map();
				overlay.onAdd();
				dumpServerLoadTimings(debug);
			},
			onRemove() {
				debug.overlayMessages = undefined;
				overlay.onRemove();
			},
		},
		{
			name: 'Vector',
			startsOn: !isFromTiles,
			keepOnClose: true,
			onAdd() {
				// This isn't awaited: the renderer may still be loading when the dependent tools
				// become available. A failed load ends up in the console instead of as an
				// unhandled rejection.
				drawFromVectors(debug, true).catch(app.console.error);
				debug.panel?.setDependentToolsEnabled('Vector', true);
			},
			onRemove() {
				// The dependent tools are disabled before the renderer changes. With false there
				// is nothing to load, so drawFromVectors runs to its end within this call.
				debug.panel?.setDependentToolsEnabled('Vector', false);
				drawFromVectors(debug, false).catch(app.console.error);
			},
		},
		...when<DebugTool>(
			hasObjects,
			{
				name: 'Vector Overlays',
				startsOn: app.sectionContainer.getSectionWithName(ObjectFramesSection.sectionName) !== undefined,
				dependsOn: 'Vector',
				keepOnClose: true,
				...sectionTool(ObjectFramesSection.sectionName, () => new ObjectFramesSection()),
			},
			{
				name: 'Keep shape looks',
				startsOn: true,
				dependsOn: 'Vector',
				keepOnClose: true,
				// The objects part is optional, and without it the switch does nothing.
				onAdd: () => app.definitions.objects?.ClassicShapeCreateContext.keepTheLooks(true),
				onRemove: () => app.definitions.objects?.ClassicShapeCreateContext.keepTheLooks(false),
			},
			{
				name: 'Client 3D (WebGL)',
				startsOn: debug.webGLOn,
				dependsOn: 'Vector',
				keepOnClose: true,
				...flag(debug, 'webGLOn', (isOn) => RenderManager.drawScenesHere(isOn)),
			},
		),
		{ name: 'Predicted caret', dependsOn: 'Vector', ...flag(debug, 'predictedCaretOn') },
		...when<DebugTool>(isText, {
			name: 'Disable cache',
			startsOn: debug.vectorCacheOff,
			dependsOn: 'Vector',
			keepOnClose: true,
			...flag(debug, 'vectorCacheOff', redraw),
		}),
		...when<DebugTool>(hasObjects, {
			dependsOn: 'Vector',
			...withNumber('Caret and selection slide', Cursor.usualSlideTime, 'ms', (time) => {
				// Switching off passes undefined, which brings back the usual time. An entered 0
				// is kept, since ?? replaces only null and undefined.
				Cursor.slideTime = time ?? Cursor.usualSlideTime;
			}),
		}),
		...when<DebugTool>(
			isFromTiles,
			{
				name: 'Tile Overlays',
				...sectionTool(TileOverlaysSection.sectionName, () => new TileOverlaysSection()),
			},
			{
				name: 'Tile Invalidations',
				onAdd() {
					debug.tileInvalidations = new TileInvalidations(debug);
				},
				onRemove() {
					// It has to be ended while the reference still exists, because nothing here
					// could reach it afterwards.
					debug.tileInvalidations?.end();
					debug.tileInvalidations = undefined;
				},
			},
			{
				name: 'Tile data',
				startsOn: true,
				onAdd() {
					debug.tileData = new TileData();
				},
				onRemove() {
					debug.tileData = undefined;
					// The overlay would go on showing the last tile figures until something else
					// caused a redraw.
					redraw();
				},
			},
		),
		{
			name: 'Show Clipboard',
			onAdd: () => app.map._textInput.debug(true),
			onRemove: () => app.map._textInput.debug(false),
		},
		...when<DebugTool>(
			isFromTiles,
			{
				name: 'Tile pixel grid section',
				...sectionTool(CSections.Debug.TilePixelGrid.name, () => new TilePixelGridSection()),
			},
			{
				name: 'Tile preload map',
				...sectionTool(PreloadMapSection.sectionName, () => new PreloadMapSection()),
			},
		),
		...when<DebugTool>(isSheet, {
			name: 'Splits section',
			...sectionTool(CSections.Debug.Splits.name, () => new SplitsSection()),
		}),
		{
			name: 'Ping',
			onAdd() {
				debug.ping = new Ping(debug);
			},
			onRemove() {
				// Ended first, then dropped, as with the tile invalidations.
				debug.ping?.end();
				debug.ping = undefined;
			},
		},
		// They come back with the next page.
		...when<DebugTool>(isSheet, { name: 'Disable workers', onAdd: () => app.socket.disableTaskWorkers() }),
	];
}
