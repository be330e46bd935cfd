/** What people do with the drawing objects of a slide. Ids of objects that are gone are passed over. */

import {
	convertObjects as convertMessage,
	deleteObjects as deleteMessage,
	deleteObjectsRefused,
	setObjectTransform,
} from '../../src/protocol/objects/changes';
import {
	inPlaceObjectArea,
	renderShapeSelection,
	reportMousePointer,
	selectObjects,
} from '../../src/protocol/objects/selection';
import { selectCells } from '../../src/protocol/objects/tables';
import { type MessageHandler, on } from '../messages/handler';
import type { SlidesView } from '../slides/SlidesView';
import { convertObjects, deleteObjects, placeObjects } from './editing';
import { sendPictureOfSelection } from './pictureOfSelection';
import { selectCells as selectCellsOf } from './tables/commands';

export const objectMessages: MessageHandler[] = [
	on(selectObjects, ({ objectSelection }: SlidesView, { ids }) => {
		objectSelection.select(ids);
		objectSelection.reportAgain();
	}),

	on(inPlaceObjectArea, (view: SlidesView, { x, y, width, height }) => {
		const { openChart } = view.objectSelection;
		const transform = [width, 0, 0, height, x, y] as const;
		if (openChart && width > 0 && height > 0) placeObjects(view, [{ id: openChart.id, transform }]);
	}),

	on(selectCells, (view: SlidesView, { id, firstcolumn, firstrow, lastcolumn, lastrow }) => {
		const [table] = view.objectPage?.find([id]) ?? [];
		if (!table?.fields.table) return;
		const range = {
			firstColumn: firstcolumn,
			firstRow: firstrow,
			lastColumn: lastcolumn,
			lastRow: lastrow,
		};
		selectCellsOf(view, table, firstcolumn < 0 ? undefined : range);
		// It waits for an answer also where these were selected already.
		view.told.cells = '';
	}),

	on(deleteMessage, (view: SlidesView, { ids }) => {
		const objects = view.objectPage?.find(ids) ?? [];
		let staying = objects;
		try {
			staying = deleteObjects(view, objects);
		} finally {
			// The client has taken them off the page already.
			if (staying.length) {
				view.client.send(deleteObjectsRefused.write({ objectIds: staying.map(({ id }) => id) }));
			}
		}
		view.objectSelection.reportAgain();
	}),

	on(setObjectTransform, (view: SlidesView, { to }) => placeObjects(view, to)),

	on(convertMessage, (view: SlidesView, { ids, to }) => {
		convertObjects(view, view.objectPage?.find(ids) ?? [], to);
	}),

	on(reportMousePointer, (view: SlidesView, { wanted }) => {
		view.hearsOfPointer = wanted;
		view.told.pointer = undefined;
	}),

	on(renderShapeSelection, sendPictureOfSelection),
];
