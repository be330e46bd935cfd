/** What people do with drawing objects. Ids of objects that are gone are passed over. */

import { tieNumbered } from '../../src/geometry/connectors/ties';
import {
	convertObjects as convertMessage,
	deleteObjects as deleteMessage,
	deleteObjectsRefused,
	setObjectTransform,
} from '../../src/protocol/objects/changes';
import {
	cropObject,
	setConnectorEnd,
	setObject3D,
	setObjectControlPoint,
	setObjectHandle,
	setObjectPath,
	setObjectPoints,
} from '../../src/protocol/objects/handles';
import {
	inPlaceObjectArea,
	renderShapeSelection,
	reportMousePointer,
	selectObjects,
} from '../../src/protocol/objects/selection';
import { selectCells } from '../../src/protocol/objects/tables';
import { type MessageHandler, on } from '../messages/handler';
import type { SlidesView } from '../slides/SlidesView';
import { changeByHandle, changePath } from './changeByHandle';
import { convertObjects, deleteObjects, placeObjects } from './editing';
import { gluePointMessages } from './gluePoints';
import { croppedBetween } from './kinds/pictures';
import type { ObjectsView } from './ObjectsView';
import { adjustedTo, withHandleAt } from './ownHandles';
import { sendPictureOfSelection } from './pictureOfSelection';
import { changeInSpace } from './scenes/changeInSpace';
import { selectCells as selectCellsOf } from './tables/commands';

/** On slides, pages of drawings and sheets alike. */
export const sharedObjectMessages: MessageHandler[] = [
	on(selectObjects, ({ objectSelection }: ObjectsView, { ids }) => {
		objectSelection.select(ids);
		objectSelection.reportAgain();
	}),

	on(setObjectHandle, (view: ObjectsView, { id, point, at, x, y, ortho }) => {
		// The flag comes as a number, and only 1 turns it on.
		changeByHandle(view, id, (object, page) =>
			withHandleAt(page, object, { point, at }, { x, y }, ortho === 1),
		);
	}),

	on(setConnectorEnd, (view: ObjectsView, { id, start, x, y, tiedto, gluepoint }) => {
		// An object without routing is no connector, and undefined comes back instead of a change.
		// Otherwise only the end that was taken gets a new tie; the other keeps its own.
		changeByHandle(view, id, ({ fields: { routing } }) => {
			// Zero for the object means a free end: the tie is then just the place. A tied end
			// keeps the place too, beside what its glue point number stands for.
			const tie = { ...(tiedto ? tieNumbered(gluepoint) : {}), x, y };
			// Zero has to become undefined, since connectorOf looks up any other id.
			const tiedTo = tiedto || undefined;
			return (
				routing &&
				(start
					? { routing: { ...routing, tieAtStart: tie }, tiedToAtStart: tiedTo }
					: { routing: { ...routing, tieAtEnd: tie }, tiedToAtEnd: tiedTo })
			);
		});
	}),

	on(setObjectControlPoint, (view: ObjectsView, { id, at, x, y }) => {
		changeByHandle(view, id, ({ fields }) => adjustedTo(fields, at, { x, y }));
	}),

	on(cropObject, (view: ObjectsView, { id, x1, y1, x2, y2 }) => {
		changeByHandle(view, id, ({ fields }) => croppedBetween(fields, { x: x1, y: y1 }, { x: x2, y: y2 }));
	}),

	on(setObjectPoints, (view: ObjectsView, { id, changes, version }) => {
		// Changes to single points come with a version, while a whole path below replaces the old
		// one and needs none.
		changePath(view, id, { changes, version });
	}),

	on(setObjectPath, (view: ObjectsView, { id, path }) => {
		changePath(view, id, { path });
	}),

	on(convertMessage, (view: ObjectsView, { ids, to }) => {
		convertObjects(view, view.objectPage?.find(ids) ?? [], to);
	}),

	on(reportMousePointer, (view: ObjectsView, { wanted }) => {
		// Forgetting the pointer last told lets the next one count as news, even if it is the
		// same.
		view.hearsOfPointer = wanted;
		view.told.pointer = undefined;
	}),

	on(renderShapeSelection, sendPictureOfSelection),
	...gluePointMessages,
];

/** On slides. */
export const objectMessages: MessageHandler[] = [
	...sharedObjectMessages,

	on(inPlaceObjectArea, (view: SlidesView, { x, y, width, height }) => {
		const { openChart } = view.objectSelection;
		const transform = [width, 0, 0, height, x, y] as const;
		// Only the open chart can be placed this way. A width or height of zero would give a
		// matrix without an inverse, and a negative one would mirror the chart.
		if (openChart && width > 0 && height > 0) placeObjects(view, [{ id: openChart.id, transform }]);
	}),

	on(selectCells, (view: SlidesView, { id, firstcolumn, firstrow, lastcolumn, lastrow }) => {
		const [table] = view.objectPage?.find([id]) ?? [];
		// An id that is gone and an object that isn't a table both end here, without an answer.
		if (!table?.fields.table) return;
		const range = {
			firstColumn: firstcolumn,
			firstRow: firstrow,
			lastColumn: lastcolumn,
			lastRow: lastrow,
		};
		// A negative first column stands for no cells at all, so no range is passed on.
		selectCellsOf(view, table, firstcolumn < 0 ? undefined : range);
		// It waits for an answer also where these were selected already.
		view.told.cells = '';
	}),

	on(deleteMessage, (view: SlidesView, { ids }) => {
		const objects = view.objectPage?.find(ids) ?? [];
		// Until deleteObjects says otherwise, all of them count as staying. So they are all
		// reported as refused when dropsKey is true or when deleting throws.
		let staying = objects;
		try {
			if (!view.dropsKey()) staying = deleteObjects(view, objects);
		} finally {
			// The client has taken them off the page already.
			if (staying.length) {
				// This is sent from the finally block, so the client hears of it even when
				// deleting fails. The error still goes on to the caller, and the selection isn't
				// reported then.
				view.client.send(deleteObjectsRefused.write({ objectIds: staying.map(({ id }) => id) }));
			}
		}
		view.objectSelection.reportAgain();
	}),

	on(setObjectTransform, (view: SlidesView, { to }) => {
		// Where dropsKey is true, nothing is placed. The objects that still exist are repeated
		// instead, since the client has asked for places they didn't get.
		if (!view.dropsKey()) placeObjects(view, to);
		else
			for (const object of view.objectPage?.find(to.map(({ id }) => id)) ?? [])
				view.objectPage?.repeat(object);
	}),

	on(setObject3D, (view: SlidesView, { scene, to }) => changeInSpace(view, scene, to)),
];
