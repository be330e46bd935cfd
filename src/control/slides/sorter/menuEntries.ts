/**
 * What the menus of the list offer: those of a slide, of the place between two slides, and of master pages. Others may
 * change the slides while one is open.
 */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { SlidraTileLayer } from '../../../layer/tile/slides/SlidraTileLayer';
import type { OwnEntry } from '../../jsdialog/dropdown/ownMenu';
import { MenuDefinitions } from '../../menus/MenuDefinitions';
import type { PartsPreview } from '../PartsPreview';
import type { SlidePicture } from './SlidePicture';

/**
 * Decides by view, then by what was hit: master view has its own menu, a slide gets the full one,
 * and the space between slides only Paste and a new slide. An empty result means that the caller
 * opens no menu. Which entries there are is settled here, once, while their run functions look up
 * places when they are called.
 */
export function entriesFor(
	list: PartsPreview,
	picture: SlidePicture,
	onSlide: boolean,
	isAbove: boolean,
): OwnEntry[] {
	const isEdited = app.map.isEditMode();
	// Asked before onSlide, since a picture that is hit in master view stands for a master, to
	// which the slide entries don't apply.
	if ((app.map._docLayer as SlidraTileLayer).isMasterView())
		return isEdited ? masterEntries(list, onSlide) : [];
	if (onSlide) return slideEntries(list, picture).filter(({ id }) => isEdited || runsForReaders.has(id!));
	if (!isEdited) return [];
	/** How many slides are before it. */
	const place = () => Math.max(0, list._previewTiles.indexOf(picture) + (isAbove ? 0 : 1));
	// With the picture at index 2, a click below it gives place 3 and one above it place 2. If its
	// slide is deleted meanwhile, indexOf gives -1 and both come out as 0.
	return [
		{ id: 'paste', text: _('Paste'), run: () => list._pasteSlide(place()) },
		{ id: 'newslide', text: label('InsertSlide', 'InsertPage'), run: () => app.map.insertPage(place()) },
	];
}

/**
 * Matched against the ids in slideEntries, so an id that changes there has to change here, or
 * readers lose the entry.
 */
const runsForReaders = new Set(['copy', 'startfromcurrent']);

/** Slides and pages have commands of their own names. */
function label(ofSlide: string, ofPage = ofSlide): string {
	// With one name given, both kinds of document use it.
	const isPresentation = app.map.getDocType() === 'presentation';
	return _VYX(`.vyx:${isPresentation ? ofSlide : ofPage}`, 'presentation', true);
}

/** Of an entry that sends a command. */
function sending(command: string): Pick<OwnEntry, 'run' | 'isEnabled'> {
	const name = `.vyx:${command}`;
	// Action and state share one name. The state is asked for at each call of isEnabled, not kept
	// from when the menu was built.
	return {
		run: () => app.map.sendVyxCommand(name),
		isEnabled: () => app.map.stateChangeHandler.statusOf(name).isEnabled,
	};
}

const copy = () => app.map._clip.copySlides();

function slideEntries(list: PartsPreview, picture: SlidePicture): OwnEntry[] {
	const { map, slidra } = app;
	// Looked up at each call, because slides may come or go before an entry is chosen. For a slide
	// at index 1 that moves to 2, Paste goes to place 3. A deleted slide counts as index 0.
	const index = () => Math.max(0, list._previewTiles.indexOf(picture));
	const isPresentation = map.getDocType() === 'presentation';
	const isOverview = slidra.hasOverviewPage && map.getCurrentPartNumber() === 0;
	const first = slidra.getFirstSelectedSlideIndex();
	// A negative index means that none is selected, and the current slide stands in. If a section
	// starts there already, Add Section is left out.
	const start = first < 0 ? map.getCurrentPartNumber() : first;
	const beginsSection = slidra.sections?.some(({ startIndex }) => startIndex === start);
	// Settled when the menu is built, so that text and action of the show or hide entry fit each
	// other.
	const isHidden = slidra.isSlideHidden(index());
	const startShow = () => app.dispatcher.dispatch('presentation-currentslide', { startSlideNumber: index() });
	const entries: (OwnEntry | false | null | undefined)[] = [
		!isOverview && { id: 'copy', text: _('Copy'), run: copy },
		{ id: 'paste', text: _('Paste'), run: () => list._pasteSlide(index() + 1) },
		{ id: 'newslide', text: label('InsertSlide', 'InsertPage'), run: () => map.insertPage() },
		{
			id: 'duplicateslide',
			text: label('DuplicateSlide', 'DuplicatePage'),
			run: () => map.duplicatePage(),
		},
		{ id: 'renameslide', text: label('RenameSlide', 'RenamePage'), ...sending('RenamePage') },
		map._docLayer._parts > 1 && {
			id: 'delete',
			text: label('DeleteSlide', 'DeletePage'),
			run: () => app.dispatcher.dispatch('deletepage'),
		},
		{ id: 'slideproperties', text: label('SlideSetup', 'PageSetup'), ...sending('PageSetup') },
		isPresentation &&
			!isOverview && {
				id: 'changelayout',
				text: _('Layout'),
				items: MenuDefinitions.get('ChangeSlideLayoutMenu')!.filter(({ type }) => type !== 'separator'),
			},
		isPresentation &&
			(isHidden
				? { id: 'showslide', text: label('ShowSlide'), run: () => map.showSlide() }
				: { id: 'hideslide', text: label('HideSlide'), run: () => map.hideSlide() }),
		list._pageLink(picture) &&
			map.slideLinks?.isUpdatable(picture._part) && {
				id: 'updateslide',
				text: _('Update'),
				run: () => map.slideLinks?.update(picture._part),
			},
		list._pageLink(picture) && {
			id: 'unlinkslide',
			text: _('Unlink Slide'),
			// Goes by the part's id and not by an index, so it still means the same slide after
			// others have moved.
			run: () => map.slideLinks?.breakLink(picture._part),
		},
		isPresentation &&
			!beginsSection && { id: 'addsection', text: _('Add Section'), run: () => list._addSection() },
		isPresentation && {
			id: 'startfromcurrent',
			text: _('Start Slideshow from This Slide'),
			run: startShow,
		},
	];
	// Takes out what the conditions above have left as false, null or undefined.
	return entries.filter((entry) => !!entry);
}

/**
 * Paste gets no position here, so _pasteSlide leaves the shown master as it is and pastes behind
 * that. Copy, renaming and properties need a master under the pointer.
 */
function masterEntries(list: PartsPreview, onMaster: boolean): OwnEntry[] {
	const ofMaster: OwnEntry[] = [
		{ id: 'renamemaster', text: label('RenameMasterPage'), ...sending('RenameMasterPage') },
		{ id: 'slideproperties', text: label('SlideSetup'), ...sending('PageSetup') },
	];
	return [
		...(onMaster ? [{ id: 'copy', text: _('Copy'), run: copy }] : []),
		{ id: 'paste', text: _('Paste'), run: () => list._pasteSlide() },
		{ id: 'newmaster', text: _('New Master'), ...sending('InsertMasterPage') },
		...(onMaster ? ofMaster : []),
		{ id: 'closemasterview', text: label('CloseMasterView'), ...sending('CloseMasterView') },
	];
}
