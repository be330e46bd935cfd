/** Uploaded pictures, videos and sounds on slides. */

import { isMedia, typeOfMedia } from '../../files/Media';
import { useStaged } from '../../messages/files';
import type { SlidesView } from '../../slides/SlidesView';
import { pictureOf } from '../../text/pictures/pictures';
import { insertPicture } from '../../text/writing/editing';
import type { Edit } from '../../undo/edits';
import { editObjects, OBJECTS_EDIT } from '../editing';
import type { ObjectFields } from '../fields';
import type { ObjectsView } from '../ObjectsView';
import type { PageObject } from '../PageObject';

/** The edits that have made objects. */
const insertions = new WeakMap<PageObject, Edit>();

/** Core pixels at the usual zoom. */
interface Size {
	width?: number;
	height?: number;
}

const TWIPS_PER_PIXEL = 15;
/** Of a video that doesn't say. */
const USUAL = { width: 480, height: 270 };

export function insertUploaded(view: SlidesView, name: string, size: Size = {}): void {
	useStaged(view, name, '.vyx:InsertGraphic', (file) => {
		if (isMedia(file)) {
			const { width, height } = size.width && size.height ? (size as typeof USUAL) : USUAL;
			const media = { file, mimeType: typeOfMedia(file) };
			insertObject(view, { kind: 'media', media }, width * TWIPS_PER_PIXEL, height * TWIPS_PER_PIXEL);
		} else insertPictureOnSlide(view, file);
	});
}

/** `picture` is its character. */
export function insertPictureOnSlide(view: SlidesView, picture: string): void {
	if (!insertPictureObject(view, picture)) insertPicture(view, picture);
}

/** False where there is no page for it, or no such picture. */
export function insertPictureObject(view: ObjectsView, picture: string): boolean {
	const { address: file, width = 0, height = 0 } = pictureOf(picture) ?? {};
	if (!view.objectPage || !file) return false;
	insertObject(view, { kind: 'picture', picture: { file } }, width, height);
	return true;
}

function insertObject(view: ObjectsView, fields: ObjectFields, width: number, height: number): void {
	const page = view.objectPage;
	if (!page) return;
	const transform = view.placeForNew(width, height);
	const edit = editObjects(view);
	const object = page.insert(edit, { ...fields, transform });
	insertions.set(object, edit);
	view.objectSelection.select([object.id]);
}

/** The first picture of a video comes behind it. Both are one step to undo. */
export function setPoster(view: ObjectsView, id: number, name: string): void {
	const [video] = view.objectPage?.find([id]) ?? [];
	const poster = pictureOf(view.document.staged.get(name) ?? '')?.address;
	const { media } = video?.fields ?? {};
	if (!media || media.poster || !poster) return;
	const change = () => view.objectPage!.change(editObjects(view), video, { media: { ...media, poster } });
	view.history.together(OBJECTS_EDIT, change, insertions.get(video));
}
