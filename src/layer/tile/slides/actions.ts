/** From slide to slide, and what is done with whole slides. */

import { type ActionRow, inDocuments } from '../../../app/actionTable';
import { app } from '../../../core/app';
import { _, _n } from '../../../core/translate';
import type { Direction } from '../../../map/parts/parts';

/**
 * The arrow functions read app.map when an action runs, not when this table is built.
 */
export const slideActions: ActionRow[] = inDocuments(
	['presentation', 'drawing'],
	[
		['previouspart', () => goOn('prev')],
		['nextpart', () => goOn('next')],
		['firstpart', () => scrollTo(0)],
		['lastpart', () => scrollTo(app.map.getNumberOfParts() - 1)],

		['insertpage', () => app.map.insertPage()],
		['selectallslides', () => app.map._docLayer._preview?._selectAllParts()],
		['duplicatepage', () => app.map.duplicatePage()],
		['deletepage', deleteSlides],
		['hideslide', () => app.map.hideSlide()],
		['showslide', () => app.map.showSlide()],
		['selectbackground', () => app.QFUtil.openFilePicker('selectbackground')],
		['videobackground', () => app.QFUtil.openFilePicker('videobackground')],

		['notesmode', switchNotes],
		['overview', showOverview],
		['fullscreen-drawing', () => app.util.toggleFullScreen()],
	],
);

/** Within one slide there is nothing to scroll to. */
function goOn(direction: Direction): void {
	// Stacked slides are scrolled through the preview. With a single slide in view, setPart takes
	// the direction itself in place of an index.
	if (app.file.fileBasedView) app.map._docLayer._preview?._scrollViewByDirection(direction);
	else app.map.setPart(direction);
}

/**
 * Takes an index counted from 0: of 5 parts, "lastpart" passes 4. Without a preview nothing
 * happens.
 */
function scrollTo(part: number): void {
	app.map._docLayer._preview?._scrollViewToPartPosition(part);
}

/** Asks first when it is more than the one that is shown. */
function deleteSlides(): void {
	const { map, slidra } = app;
	// Outside edit mode there isn't even a question.
	if (!map.isEditMode()) return;
	const count = slidra.getSelectedSlidesCount();
	// A count of 0 or 1 goes straight to deletePage; from 2 on the dialog comes first.
	if (count <= 1) {
		map.deletePage();
		return;
	}
	// The texts are fixed before the dialog opens, while deletePage waits for its callback.
	const [title, question] = deletionTexts(count);
	map.uiManager.showInfoModal(
		'deleteslide-modal',
		title,
		question,
		'',
		_('Delete'),
		() => map.deletePage(),
		true,
	);
}

function deletionTexts(count: number): [title: string, question: string] {
	if (app.map.getDocType() === 'drawing') {
		return [_('Delete pages'), _n('Delete %n page?', 'Delete %n pages?', count)];
	}
	// Only a selection that yields a section name is worded as a section; otherwise the slides are
	// merely counted.
	const section = app.slidra.getSelectedSectionName();
	if (!section) return [_('Delete slides'), _n('Delete %n slide?', 'Delete %n slides?', count)];
	const question = _n(
		'Delete section "%1" and its %n slide?',
		'Delete section "%1" and its %n slides?',
		count,
	);
	// The name comes from a function because replace() gives "$" patterns in a plain string a
	// meaning of their own: a section called "A$&B" would show as "A%1B".
	return [_('Delete section'), question.replace('%1', () => section)];
}

function switchNotes(): void {
	app.map.sendVyxCommand(app.slidra.notesMode ? '.vyx:NormalMultiPaneGUI' : '.vyx:NotesMode');
}

/** The slide that shows all others comes first; the engine makes it when there is none. */
function showOverview(): void {
	// Both must hold for the delete command. If the overview page exists but the part at index 2
	// is in view, the insert command is sent.
	const isShown = app.slidra.hasOverviewPage && app.map.getCurrentPartNumber() === 0;
	app.map.sendVyxCommand(isShown ? '.vyx:DeleteCanvasSlide' : '.vyx:InsertCanvasSlide');
}
