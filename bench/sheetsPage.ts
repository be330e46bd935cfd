/** The page's side of the measurements in long sheets: works in the client that runs there. */

import type { TavloVectorContentSection } from '../src/canvas/sections/vector/sheets/TavloVectorContentSection';
import type { AppState } from '../src/core/app';
import { Point } from '../src/geometry/Point';
import type { TavloTileLayer } from '../src/layer/tile/sheets/TavloTileLayer';
import { freezeRowsCommand, sheetGeometryCommand } from '../src/protocol/cells';
import { ratio } from './rounds';
import { isComplete, nextFrame } from './scrollingPage';

export type SheetWork = 'step' | 'scroll' | 'zoom';

const [NEAR, FAR] = [100, 90_000];
const ROWS = 100_000;

/** How many times as long the work takes far down the sheet. */
export async function measure(work: SheetWork): Promise<number> {
	const { app } = window as unknown as { app: AppState };
	while (!isShown(app)) await nextFrame();
	const layer = app.map._docLayer as TavloTileLayer;
	app.map.sendVyxCommand(freezeRowsCommand, { Index: { type: 'int32', value: 1 } });
	while (!layer._splitPanesContext.getSplitPos().y) await nextFrame();
	giveEachRowItsHeight(layer);

	const [far, near] = [FAR, NEAR].map((row) => workAt(app, layer, row)[work]);
	for (const warmUp of [far, near, far, near]) {
		for (let i = 0; i < 4; i++) warmUp();
		while (!isShown(app)) await nextFrame();
	}
	return ratio(far, near);
}

/** Also where the page draws the cells itself. */
function isShown(app: AppState): boolean {
	const section = app.sectionContainer?.getSectionWithName<TavloVectorContentSection>('tavlo vector content');
	return section ? section.isWhole : isComplete(app);
}

function workAt(app: AppState, layer: TavloTileLayer, row: number): Record<SheetWork, () => void> {
	const { activeLayout } = app.activeDocument;
	const rows = layer.sheetGeometry!.getRowsGeometry();
	let isOn = false;
	/** Each kind of work goes there and back, as the other place has had its turn in between. */
	const turn = () => {
		isOn = !isOn;
		return isOn;
	};
	const show = () => {
		app.sectionContainer.redrawNow();
		// Drawing is only noted down until somebody wants to see it.
		app.sectionContainer.getContext().getImageData(0, 0, 1, 1);
	};
	const scrollToRow = (index: number) => activeLayout.scrollTo(0, rows.getElementData(index)!.startpos);
	return {
		step() {
			const isHere = Math.abs(app.tavlo.cellCursor.address.y - row) < 2;
			if (isHere) layer.moveCellCursorHere(0, turn() ? 1 : -1);
			else layer._selectCellsHere(new Point(0, row), new Point(0, row));
			show();
		},
		scroll() {
			scrollToRow(row + (turn() ? 3 : 0));
			show();
		},
		zoom() {
			scrollToRow(row);
			// Each time to another level, wherever the last one was.
			activeLayout.applyZoom(app.map.getZoom() === 10 ? 11 : 10);
			show();
		},
	};
}

/** As the server would tell, if somebody had dragged each border. */
function giveEachRowItsHeight(layer: TavloTileLayer): void {
	const report = [...layer._geometryReports.values()][0];
	const last = Number(report.maxtiledrow);
	const heights = Array.from({ length: ROWS }, (_, row) => `${210 + 15 * (row % 7)}:${row} `);
	const sizes = `${heights.join('')}255:${last} `;
	layer._onSheetGeometryMsg({
		...report,
		commandName: sheetGeometryCommand,
		rows: { ...report.rows, sizes },
	});
}
