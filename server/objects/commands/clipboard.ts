/** Copies of objects. On the clipboard of the browser they travel in HTML, for other slides and other documents. */

import { clipboardHasContents } from '../../../src/protocol/input';
import { readMarkup } from '../../markup';
import type { SlidesView } from '../../slides/SlidesView';
import { pasteSlides, slidesIn } from '../../slides/slideClipboard';
import { writeHtml, writePlain } from '../../text/copying/html';
import { writeMarkdown } from '../../text/copying/markdown';
import { deleteObjects, editObjects } from '../editing';
import type { StoredObject } from '../fields';
import type { ObjectsView } from '../ObjectsView';
import type { PageObject } from '../PageObject';
import { readObjects, writeObjects } from '../stored';
import { storedMoved } from '../storedPlaces';
import { emptyCells } from '../tables/cells';
import type { ObjectCommands, Selected } from './ObjectCommand';

/** Holds the copied objects, a line of JSON for each. */
const OBJECTS = 'data-objects';

/** Twips across and down from the object of which it is a copy. */
const OFFSET = 400;

export const clipboardCommands: ObjectCommands = {
	Copy: { run: copy },
	Cut: {
		run(selected) {
			copy(selected);
			deleteObjects(selected.view, selected.objects);
		},
	},
	Delete: { run: ({ view, objects }) => emptyCells(view) || !deleteObjects(view, objects).length },
	CopyObjects: { run: (selected) => pasteObjects(selected.view, copiesOf(selected)) },
};

function copy(selected: Selected): void {
	const { view } = selected;
	view.keepCopies(copiesOf(selected));
	view.client.send(clipboardHasContents.write('true'));
}

function copiesOf({ view, page, objects }: Selected): StoredObject[] {
	const { width, height } = view.page;
	return page
		.copy(objects)
		.map((object, i) => (i === 0 ? { ...object, pageSize: { width, height } } : object));
}

/** They are selected then. Where the same object stands already, the copy lies beside it. */
export function pasteObjects(view: ObjectsView, copied: readonly StoredObject[]): boolean {
	const page = view.objectPage;
	if (!page || !copied.length) return false;
	const stored = page.placedHere(copied, view.page);
	const taken = new Set(page.objects.map(({ drawing }) => placeOf(drawing.entry)));
	taken.delete(undefined);
	let shift = 0;
	// What has no place, or one that is endlessly far away, stays where it is.
	while (
		shift < view.page.width &&
		stored.some((object) => taken.has(placeOf(storedMoved(object, shift, shift))))
	) {
		shift += OFFSET;
	}
	const copies = shift ? stored.map((object) => storedMoved(object, shift, shift)) : stored;
	const pasted = page.insertCopies(editObjects(view), copies);
	view.objectSelection.select(pasted.map(({ id }) => id));
	return true;
}

type Placed = Pick<StoredObject, 'transform' | 'routing'>;

/** Groups have none. */
function placeOf({ transform, routing }: Placed): string | undefined {
	if (!routing) return transform && String(transform);
	const { tieAtStart, tieAtEnd } = routing;
	return [tieAtStart.x, tieAtStart.y, tieAtEnd.x, tieAtEnd.y].join();
}

// --- In HTML

export function writeSelection(selected: Selected, format: string): string {
	const { page, objects } = selected;
	const paragraphs = page.withMembers(objects).flatMap(({ text }: PageObject) => text?.paragraphs ?? []);
	const written = paragraphs.filter(({ text }) => text);
	if (format.startsWith('text/markdown')) return writeMarkdown(written);
	if (!format.startsWith('text/html')) return writePlain(written);
	const lines = writeObjects(copiesOf(selected)).replaceAll('&', '&amp;').replaceAll('"', '&quot;');
	return `<div ${OBJECTS}="${lines}">${written.length ? writeHtml(written) : ''}</div>`;
}

/** Slides or objects. False where other things were copied. */
export function pasteWhole(view: SlidesView, html: string): boolean {
	return pasteSlides(view, slidesIn(html)) || pasteObjects(view, objectsIn(html));
}

/** None, where other things were copied. */
export function objectsIn(html: string): StoredObject[] {
	let found = '';
	if (!html.includes(OBJECTS)) return [];
	readMarkup(html, {
		onopentag: (_, attributes) => {
			found ||= attributes[OBJECTS] ?? '';
		},
	});
	return readObjects(found);
}
