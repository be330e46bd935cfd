/** What people do with the drawing objects of a sheet. Whatever isn't for selected ones is for the cells. */

import { filePickerResult, insertFile } from '../../../src/protocol/files';
import type { mouse } from '../../../src/protocol/input';
import { QFButtons, VYXModifier } from '../../../src/protocol/modifiers';
import { deleteObjects as deleteMessage, setObjectTransform } from '../../../src/protocol/objects/changes';
import { DataRangesDialog } from '../../dialogs/DataRangesDialog';
import { askForPicture, useStaged } from '../../messages/files';
import { type MessageHandler, on } from '../../messages/handler';
import { objectsIn, writeSelection } from '../../objects/commands/clipboard';
import { selectedIn } from '../../objects/commands/selected';
import { sendMenuOfObjects } from '../../objects/contextMenu';
import { createObject } from '../../objects/creating/commands';
import { insertPictureObject } from '../../objects/creating/files';
import { plainObjects } from '../../objects/creating/newObjects';
import { deleteObjects, moveObjects, placeObjects } from '../../objects/editing';
import { objectAt, takenWith } from '../../objects/hits';
import { sharedObjectMessages } from '../../objects/messages';
import { characterFor } from '../../text/pictures/pictures';
import { pasteInSight } from '../copying/pasting';
import type { SheetView } from '../SheetView';
import { insertChart } from './charts';

type MouseEvent = ReturnType<typeof mouse.read>;

/** Pixels up to which a press is a click. */
const LEAST_DRAG = 3;

export const sheetObjectMessages: MessageHandler[] = [
	...sharedObjectMessages,
	on(setObjectTransform, (view: SheetView, { to }) => {
		try {
			placeObjects(view, to);
		} catch (failure) {
			// The sheet may be protected. The client shows them there already, and hears where they are.
			const { objectPage } = view;
			for (const object of objectPage.find(to.map(({ id }) => id))) objectPage.repeat(object);
			throw failure;
		}
	}),
	on(deleteMessage, (view: SheetView, { ids }) => deleteObjects(view, view.objectPage.find(ids))),
	on(insertFile, (view: SheetView, { name }) => insertStaged(view, name)),
	// Without a name the user has chosen none.
	on(filePickerResult, (view: SheetView, { name }) => name && insertStaged(view, name)),
];

function insertStaged(view: SheetView, name: string): void {
	useStaged(view, name, '.vyx:InsertGraphic', (picture) => insertPictureObject(view, picture));
}

type ObjectCommand = [string, (view: SheetView, args?: unknown) => unknown];

export const sheetObjectCommands: ObjectCommand[] = [
	['.vyx:InsertGraphic', (view) => askForPicture(view)],
	['.vyx:InsertObjectChart', insertChart],
	['.vyx:DataRanges', openDataRanges],
	...plainObjects.map(
		(name): ObjectCommand => [`.vyx:${name}`, (view, args) => createObject(view, name, args) !== undefined],
	),
];

/** Of the one chart that is selected. */
function openDataRanges(view: SheetView): boolean {
	const [object, ...others] = view.objectSelection.objects;
	const isChart = object?.fields.chart !== undefined && !others.length;
	if (isChart) new DataRangesDialog(view, object).open();
	return isChart;
}

/** In the given formats; nothing where no objects are selected. */
export function copiedObjects(view: SheetView, formats: readonly string[]): [string, string][] | undefined {
	const selected = selectedIn(view);
	const written = formats.filter((format) => format.startsWith('text/'));
	return selected && written.map((format) => [format, writeSelection(selected, format)]);
}

/** False for what goes into cells. */
export function pasteAsObjects(view: SheetView, mimetype: string, payload: Uint8Array): boolean {
	if (view.isWriting) return false;
	const picture = mimetype.startsWith('image/') && characterFor(payload);
	if (picture) return insertPictureObject(view, picture);
	const isHtml = mimetype.startsWith('text/html');
	return isHtml && pasteInSight(view, objectsIn(new TextDecoder().decode(payload)));
}

/** False for what is meant for cells. */
export function takeMouseOnObjects(view: SheetView, event: MouseEvent): boolean {
	const { x: fromStart, y } = view.places.getPrintTwipsPointFromTile(event);
	const x = view.sheet.isRightToLeft ? -fromStart : fromStart;
	const { objectSelection, carriedFrom: from } = view;
	// Clients that draw the sheet themselves have selected what is pressed. A second press must not reach the cells below it.
	if (view.told.sheets && !(event.buttons & QFButtons.right)) {
		const object = objectAt(view, x, y);
		if (!object) return false;
		const taken = takenWith(view, object);
		// They leave it to us while somebody writes. In a formula the press chooses a cell.
		const endsText = event.type === 'buttondown' && view.isWriting && !view.writing.text.startsWith('=');
		if (endsText) objectSelection.select([taken.id]);
		return objectSelection.objects.includes(taken);
	}
	if (event.type === 'buttondown') {
		view.carriedFrom = undefined;
		const object = view.isWriting ? undefined : objectAt(view, x, y);
		if (!object) return false;
		const { id } = takenWith(view, object);
		const { ids } = objectSelection;
		if (event.modifier & VYXModifier.SHIFT) {
			objectSelection.select(ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id]);
		} else if (!ids.includes(id)) objectSelection.select([id]);
		if (event.buttons & QFButtons.right) sendMenuOfObjects(view);
		else view.carriedFrom = { x, y };
		return true;
	}
	if (!from) return false;
	if (event.type === 'buttonup') {
		view.carriedFrom = undefined;
		const [across, down] = [x - from.x, y - from.y];
		if (Math.hypot(across, down) > LEAST_DRAG * view.twipsPerPixel) moveObjects(view, across, down);
	}
	return true;
}
