/** Who else is on which slide: their faces beside its picture, and their names in its labels. */

import { app } from '../../../core/app';
import { _, _n } from '../../../core/translate';
import { DomUtil } from '../../../dom/DomUtil';
import { createAvatar } from '../../header/avatar';
import { openOwnMenu } from '../../jsdialog/dropdown/ownMenu';
import { Tooltip } from '../../tooltips/Tooltip';
import type { PartsPreview } from '../PartsPreview';
import { frameOf, type SlidePicture } from './SlidePicture';

/** On one slide. One more has its face in the place of the counter. */
const MOST_FACES = 3;

/**
 * The ids kept in _people of each picture feed both the faces and the labels. _updateViewAvatars
 * sets them and then renews only the slides where they differ.
 */
export const people = {
	_updateViewAvatars(this: PartsPreview): void {
		const { userList, _viewInfo: views, _docLayer: layer } = app.map;
		if (!this._previewInitialized || window.mode.isSmallScreenDevice()) return;
		if (!userList || userList.hideUserList() || window.mode.isInteractivePreview()) return;
		const bySlide = new Map<string, number[]>();
		// Sorted as numbers, since the default would put 10 before 9. A steady order matters: the
		// comparison below joins the ids, and the same people in another order would look like a
		// change.
		for (const id of [...views.keys()].sort((a, b) => a - b)) {
			const { part } = views.get(id)!;
			if (!part || id === layer._viewId || app.map.isViewParked(id) || app.map.isViewRemoteLink(id)) continue;
			bySlide.set(part, [...(bySlide.get(part) ?? []), id]);
		}
		for (const [index, picture] of this._previewTiles.entries()) {
			// A slide that everyone has left gets an empty list here, which differs from its old
			// one and so clears its faces.
			const here = bySlide.get(picture._part) ?? [];
			if (here.join() === picture._people.join()) continue;
			// Has to be set before the two calls below, which both read it.
			picture._people = here;
			this._setPreviewPositionLabels(picture, index);
			this._setFrameAvatars(picture);
		}
	},

	_setFrameAvatars(this: PartsPreview, picture: SlidePicture): void {
		const { _people: ids } = picture;
		const frame = frameOf(picture);
		const strip =
			frame.querySelector<HTMLElement>('.preview-avatars') ?? DomUtil.create('div', 'preview-avatars');
		// Screen readers get the names from the picture's alt text instead.
		strip.ariaHidden = 'true';
		// Three people give three faces; four give two faces and "+2". So the counter stands for
		// two at least.
		const faces = ids.slice(0, facesOf(ids.length)).map((id) => this._faceOf(id));
		const hidden = ids.length - faces.length;
		strip.replaceChildren(...faces, ...(hidden ? [this._counterFor(picture, hidden)] : []));
		if (ids.length) picture.after(strip);
		else strip.remove();
	},

	/** The mark of a person, which goes with them from slide to slide. */
	_faceOf(this: PartsPreview, id: number): HTMLElement {
		const { username = '', extraInfo, color = '' } = app.map.userList.users.get(id) ?? {};
		// The face made earlier is handed in again, and the tooltip's listeners are attached only
		// the first time, so they don't pile up.
		const known = this._faces.get(id);
		const face = createAvatar(known, id, username, extraInfo, color);
		face.dataset.vexatip = username;
		if (!known) Tooltip.attachEventListener(face, app.map);
		this._faces.set(id, face);
		return face;
	},

	_counterFor(this: PartsPreview, picture: SlidePicture, hidden: number): HTMLElement {
		const counter = DomUtil.create('span', 'preview-avatars-more');
		counter.textContent = `+${hidden}`;
		counter.dataset.vexatip = _('Show everyone on this slide');
		Tooltip.attachEventListener(counter, app.map);
		counter.addEventListener('click', (event) => {
			// Otherwise the click would reach the list, which takes one on the avatars for a click
			// on the slide and would select it.
			event.stopPropagation();
			// Lists everybody on the slide, also those whose faces show. The entries only inform,
			// so their run does nothing.
			const entries = picture._people.map((id) => ({ text: app.map.getViewName(id) ?? '', run() {} }));
			openOwnMenu('slide-frame-users', counter, entries);
		});
		return counter;
	},

	/** For the labels of the slide; empty when nobody is there. */
	_peopleHere(this: PartsPreview, { _people: ids }: SlidePicture): string {
		if (!ids.length) return '';
		// Ids without a name drop out here but still count among the others: with two people and
		// one name it reads "with A and 1 other".
		const named = ids.flatMap((id) => app.map.getViewName(id) || []);
		if (!named.length) return _n('with 1 other', 'with %n others', ids.length);
		const names = named.slice(0, facesOf(ids.length));
		const rest = ids.length - names.length;
		const text = rest ? _n('with %1 and 1 other', 'with %1 and %n others', rest) : _('with %1');
		// A function, so that signs like $& in a name go in as they are.
		return text.replace('%1', () => names.join(', '));
	},
};

/**
 * Used for faces and names alike, so the label names no more people than the strip has room for.
 */
function facesOf(count: number): number {
	return count > MOST_FACES ? MOST_FACES - 1 : count;
}
