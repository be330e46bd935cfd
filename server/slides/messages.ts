/** What people do in a presentation or a drawing, beside what they do in any text. */

import { commentsCommand } from '../../src/protocol/comments';
import { insertFile, videoPoster } from '../../src/protocol/files';
import { textForm } from '../../src/protocol/forms';
import { key, mouse, removeTextContext, resetSelection, textInput } from '../../src/protocol/input';
import { VYXKey } from '../../src/protocol/keys';
import { KEY_MASK, QFButtons, VYXModifier } from '../../src/protocol/modifiers';
import {
	getSlideSections,
	moveSelectedParts,
	type SlideViewMode,
	selectParts,
	setClientPart,
	slideSections,
	slideViewModes,
} from '../../src/protocol/parts';
import { status, statusRequest, statusUpdate } from '../../src/protocol/session';
import { CLEANUP } from '../../src/protocol/slides/cleanup';
import { reportSlideComments, slideCommentCommands } from '../comments/slideComments';
import { listComments } from '../comments/tell';
import { FooterDialog } from '../dialogs/FooterDialog';
import { textLinkCommands } from '../dialogs/messages';
import { RenameSlideDialog } from '../dialogs/RenameSlideDialog';
import { SlidePropertiesDialog } from '../dialogs/SlidePropertiesDialog';
import { slideDecks } from '../dialogs/sidebar/commands';
import { isMedia, typeOfMedia } from '../files/Media';
import { argumentIn } from '../messages/arguments';
import { clipboard } from '../messages/clipboard';
import { commandsOf, textTable } from '../messages/commands';
import { textFiles, useStaged } from '../messages/files';
import { type MessageHandler, on } from '../messages/handler';
import { pointer, takeMouse } from '../messages/pointer';
import { pressKey, removeAround, typing } from '../messages/typing';
import { objectCommands, pressForObjects } from '../objects/commands/commands';
import { objectClipboard } from '../objects/commands/messages';
import { formCommands, formMessages } from '../objects/controls/messages';
import { creatingCommands, creatingValues } from '../objects/creating/commands';
import { insertUploaded, setPoster } from '../objects/creating/files';
import { motionCommands } from '../objects/creating/motions';
import { goToNextCell, takeKeyForObjects, writeInSelected } from '../objects/keys';
import { objectMessages } from '../objects/messages';
import { takeMouseOnObjects } from '../objects/pointer';
import { tableCommands } from '../objects/tables/commands';
import { textFormats } from '../objects/textFormats';
import { textLockCommands } from '../objects/textLockCommands';
import { statusFor } from '../reports';
import { readPlain } from '../text/copying/html';
import { type } from '../text/writing/editing';
import type { Edit } from '../undo/edits';
import { takeCleanupRequest } from './cleanup/Cleanup';
import { designTemplates } from './designs';
import { assignLayout, isLayout } from './layouts';
import { linkMessages } from './links/messages';
import { NotesPane } from './NotesPane';
import type { Slide } from './Slide';
import type { SlidesDocument } from './SlidesDocument';
import type { SlidesView } from './SlidesView';
import { moveSelected, sectionCommands } from './sectionCommands';
import { showMessages } from './show/messages';
import { showCommands } from './show/settings';
import { setSlideSize } from './size';
import { copySlides } from './slideClipboard';
import { changeSlides, editOf, selectedSlides, slideOf } from './wholeSlides';

/** Keys that turn the slides while no text is being written. */
const turns = new Map([
	[VYXKey.PAGEUP, -1],
	[VYXKey.PAGEDOWN, 1],
	[VYXKey.UP, -1],
	[VYXKey.DOWN, 1],
	[VYXKey.LEFT, -1],
	[VYXKey.RIGHT, 1],
	[VYXKey.HOME, Number.NEGATIVE_INFINITY],
	[VYXKey.END, Number.POSITIVE_INFINITY],
]);

/**
 * Link commands of the text return false unless text is being written, so they don't act on a
 * caret that isn't in use.
 */
const whileWriting = textLinkCommands.map(
	([name, run]) => [name, (view: SlidesView) => view.isWriting && run(view)] as const,
);

/** A later row takes the place of an earlier one for the same message. */
export const slideMessages: MessageHandler[] = [
	...typing,
	...pointer,
	...clipboard,
	...textFiles,
	...formMessages,
	...objectMessages,
	...objectClipboard,
	...linkMessages,
	...showMessages,

	on(textInput, (view: SlidesView, { text }) => {
		if (view.dropsLetter()) return;
		const { isEmpty, isLeft } = view.objectSelection;
		// With no objects selected, letters go to the text unless the selection was left; with
		// some selected, writeInSelected decides. It is called only when no text is being written
		// yet, and what isn't for text goes to strayLetter.
		const isForText = view.isWriting || (isEmpty ? !isLeft : writeInSelected(view));
		if (isForText) type(view, readPlain(text));
		else view.strayLetter();
	}),

	on(removeTextContext, (view: SlidesView, message) => {
		// The order matters: a dropped key must not reach takesLetterBack, which is asked only
		// while nothing is being written and may use up the message.
		if (view.dropsKey() || (!view.isWriting && view.takesLetterBack())) return;
		// Selected objects get the first chance, as if Delete had been pressed. Text is removed
		// only if they don't take it.
		if (!takeKeyForObjects(view, VYXKey.DELETE)) removeAround(view, message);
	}),

	on(insertFile, (view: SlidesView, { name, type, width, height }) => {
		// Two types make the file a background. Any other type is inserted as an object with the
		// given size.
		if (type === 'selectbackground') {
			useStaged(view, name, '.vyx:SelectBackground', (picture) => setBackground(view, picture));
		} else if (type === 'videobackground') {
			useStaged(view, name, '.vyx:InsertVideoBackground', (video) => setVideoBackground(view, video));
		} else insertUploaded(view, name, { width, height });
	}),

	on(videoPoster, (view: SlidesView, { name, id }) => setPoster(view, Number(id), name)),

	on(mouse, (view: SlidesView, event) => {
		const isPress = event.type === 'buttondown' && event.buttons === QFButtons.left;
		// A left press beside the page clears the selection and goes no further. Other events are
		// offered to the objects first, then to the text.
		if (isPress && !view.isOnPage(event)) view.objectSelection.select([]);
		else if (!takeMouseOnObjects(view, event)) takeMouse(view, event);
	}),

	on(key, (view: SlidesView, message) => {
		// Only input events count, so the release of a key does nothing here. The objects get the
		// whole key, modifiers included, before the slides can turn.
		if (message.type !== 'input' || view.dropsKey() || takeKeyForObjects(view, message.key)) return;
		// Without its modifiers the code matches the table of turns also when Shift or Ctrl is
		// held. Ctrl+M below is compared with the whole key instead, so plain M doesn't insert a
		// slide.
		const code = message.key & KEY_MASK;
		// While text is being written, arrows and paging keys find no steps and move on to the
		// handling of text. No entry in the table is 0, so a plain truth test is enough.
		const steps = view.isWriting ? undefined : turns.get(code);
		if (steps) view.turn(steps);
		else if (code === VYXKey.ESCAPE) view.leaveTextByKey();
		else if (message.key === (VYXKey.M | VYXModifier.CTRL)) insertSlide(view, undefined);
		else if (!pressForObjects(view, message.key) && !goToNextCell(view, message.key)) {
			pressKey(view, message.key);
		}
	}),

	on(setClientPart, (view: SlidesView, { part }) => {
		const slide = view.parts.find(({ id }) => id === part);
		// A part that this view doesn't have is ignored, and the slide that shows stays.
		if (slide) view.show(slide);
	}),

	on(selectParts, (view: SlidesView, { parts }) => {
		// The ids come in one string with commas between them and replace the former selection as
		// a whole. The status follows, so that the page hears of the new selection.
		view.selected = new Set(parts.split(','));
		view.client.send(statusUpdate.write(statusFor(view)));
	}),

	on(moveSelectedParts, moveSelected),

	on(textForm(resetSelection), (view: SlidesView) => {
		// Writing ends before the objects are deselected, so neither a caret nor a selection is
		// left.
		view.stopWriting();
		view.objectSelection.select([]);
	}),

	on(textForm(statusRequest), (view) => view.client.send(status.write(statusFor(view)))),

	on(textForm(getSlideSections), ({ client, document }) =>
		client.send(slideSections.write((document as SlidesDocument).sections)),
	),

	...commandsOf<SlidesView>(
		[
			...textTable,
			...textFormats,
			...whileWriting,
			...objectCommands([...textTable, ...textFormats, ...whileWriting]),
			...slideDecks,
			...formCommands,
			...creatingCommands,
			...motionCommands,
			...tableCommands,
			...textLockCommands,
			['.vyx:BottomPaneSlidra', NotesPane.show],
			['.vyx:InsertPage', insertNewSlide],
			['.vyx:AssignLayout', changeLayout],
			['.vyx:AttributePageSize', setSlideSize],
			['.vyx:DuplicatePage', (view) => insertSlide(view, undefined, true)],
			['.vyx:DeletePage', (view) => changeSlides(view, (edit, slide) => view.document.remove(edit, slide))],
			[
				'.vyx:ShowSlide',
				(view) => changeSlides(view, (edit, slide) => view.document.hide(edit, slide, false)),
			],
			[
				'.vyx:HideSlide',
				(view) => changeSlides(view, (edit, slide) => view.document.hide(edit, slide, true)),
			],
			...Object.entries(slideViewModes).map(
				([mode, { command }]) =>
					[command, (view: SlidesView) => lookAt(view, mode as SlideViewMode)] as const,
			),
			['.vyx:CloseMasterView', (view) => lookAt(view, 'normal')],
			...slideCommentCommands,
			...sectionCommands,
			...showCommands,
			['.vyx:CopySlide', copySlides],
			[CLEANUP, takeCleanupRequest],
			['.vyx:RenamePage', (view) => new RenameSlideDialog(view).open()],
			['.vyx:PageSetup', (view) => new SlidePropertiesDialog(view).open()],
			['.vyx:SlideSetup', (view) => new SlidePropertiesDialog(view).open()],
			['.vyx:HeaderAndFooter', (view) => new FooterDialog(view).open()],
		],
		[
			...creatingValues,
			[commentsCommand, (view) => listComments(view, reportSlideComments(view.document))],
			['.vyx:GetDesignTemplates', designTemplates],
		],
	),
];

/** The parts and their size are others then. */
function lookAt(view: SlidesView, mode: SlideViewMode): void {
	view.lookAt(mode);
	view.client.send(statusUpdate.write(statusFor(view)));
}

/**
 * Without a position the slide goes behind the current one: with that at index 2, the new one gets
 * index 3. A copy is made from the stored form of the current slide; otherwise the slide has a
 * single empty title paragraph. Returns false, and changes nothing, if there is no current slide.
 */
function insertSlide(view: SlidesView, position: number | undefined, isCopy = false): boolean {
	const slide = slideOf(view);
	if (!slide) return false;
	const { slides } = view.document;
	const index = position ?? slides.indexOf(slide) + 1;
	const empty = { isHidden: false, paragraphs: [{ style: 'title', runs: [] }] as const };
	// The earlier selection goes first, so that it doesn't outlast the step to the new slide.
	view.selected.clear();
	view.show(view.document.insert(editOf(view), index, isCopy ? slide.toStored() : empty));
	return true;
}

function insertNewSlide(view: SlidesView, args: unknown): boolean {
	// The slide has to be inserted first, because that also shows it, and view.slide below is then
	// the new one.
	if (!insertSlide(view, positionIn(args))) return false;
	// A missing layout has to become NaN explicitly, as Number would turn null into 0, which is a
	// number like that of a layout.
	const layout = Number(argumentIn(args, 'WhatLayout') ?? Number.NaN);
	// The layout goes into the edit that the slide keeps as its insertion, not into one of its
	// own, so both are undone together. With an unknown layout the slide stays as inserted.
	if (isLayout(layout)) divide(view, view.slide.inserted, view.slide, layout);
	return true;
}

function changeLayout(view: SlidesView, args: unknown): boolean {
	const layout = Number(argumentIn(args, 'WhatLayout') ?? Number.NaN);
	if (!isLayout(layout)) return false;
	// Locks are checked on all selected slides before the first is changed. If one check throws,
	// no slide has been given the new layout yet.
	for (const slide of selectedSlides(view)) view.document.textLocks.checkText(view, slide.ownText);
	return changeSlides(view, (edit, slide) => divide(view, edit, slide, layout));
}

/** Whoever writes in what goes into a box of its own goes along. */
function divide(view: SlidesView, edit: Edit, slide: Slide, layout: number): void {
	// Caret and written text are read before the layout is assigned, since that can move the
	// paragraphs they refer to.
	const { caret, writtenText, document } = view;
	const { paragraph, offset } = caret;
	const box = assignLayout(edit, slide, layout);
	document.setMasterParts(edit, slide, { layout });
	// Paragraph 0 stays in the slide's own text, so the numbers in the box are one lower: a caret
	// in paragraph 3 goes on in paragraph 2 of the box, at the same offset. If no box was made, or
	// the caret is in paragraph 0 or in another text, it stays where it is.
	if (box && writtenText === slide.ownText && paragraph > 0) {
		view.write(slide.textOf(box), { paragraph: paragraph - 1, offset });
	}
}

function setBackground(view: SlidesView, picture: string): boolean {
	// Sound and video can't serve as a picture, so nothing is changed for them.
	if (isMedia(picture)) return false;
	return changeSlides(view, (edit, slide) => view.document.setBackground(edit, slide, picture));
}

/** Behind all slides. */
function setVideoBackground(view: SlidesView, video: string): boolean {
	const type = typeOfMedia(video);
	// The type is taken from the contents handed over, and other media, such as audio, are refused
	// before an edit is begun.
	if (!type.startsWith('video/')) return false;
	view.document.master.setVideo(editOf(view), video, type);
	return true;
}

/**
 * Only whole numbers count, and negative ones become 0: -2 gives 0, while 1.5 or a missing
 * argument gives undefined, which insertSlide takes as behind the current slide. There is no upper
 * limit here.
 */
function positionIn(args: unknown): number | undefined {
	const { value } = (args as { Position?: { value?: unknown } } | undefined)?.Position ?? {};
	return Number.isInteger(value) ? Math.max(0, value as number) : undefined;
}
