/**
 * Who writes in which object: one view at a time. Whoever comes first has the text until they leave it or another view
 * takes it over. What others try there changes nothing, and they are told who has it.
 */

import { type TextEditReason, writeTextEditNotice } from '../../src/protocol/objects/textLocks';
import type { SlidesView } from '../slides/SlidesView';
import type { Position } from '../text/TextModel';
import type { Edit } from '../undo/edits';
import { EditRefused } from '../undo/History';
import { OBJECTS_EDIT, STEPS_EDIT } from './editing';
import type { ObjectText } from './ObjectText';
import type { PageObject } from './PageObject';

/** Milliseconds for which a rejection, or a new letter of the writer, is still on its way to who waits for the text. */
const NEWS_UNDERWAY = 1000;

/** What is done to objects or slides as a whole. */
const notInTexts = new Set([OBJECTS_EDIT, STEPS_EDIT, 'slides', 'comment']);

/** The cells of a table go together. */
export const lockedWith = ({ object }: ObjectText): PageObject => object.table ?? object;

export class TextLocks {
	private readonly holders = new Map<PageObject, SlidesView>();
	/** Who has tried to write, and who has the text, since the views were last told. */
	private readonly refusals = new Map<SlidesView, SlidesView>();
	/** What was taken from whom, and where their caret was. */
	private readonly takeOvers = new Map<
		PageObject,
		{ text: ObjectText; from: SlidesView; by: SlidesView; caret: Position }
	>();
	/** When a view's wish was last turned down. */
	private readonly rejections = new WeakMap<SlidesView, number>();

	constructor(private readonly views: ReadonlyMap<number, SlidesView>) {}

	isHeldBy(view: SlidesView): boolean {
		const { writtenText } = view;
		return writtenText !== undefined && this.holders.get(lockedWith(writtenText)) === view;
	}

	/** The view that writes in this text, if it is another one than the given. */
	private holderBeside(view: SlidesView | undefined, text: ObjectText): SlidesView | undefined {
		const holder = this.holders.get(lockedWith(text));
		return holder && holder !== view && this.views.has(holder.id) ? holder : undefined;
	}

	/** Called before each edit. Throws where that would be one in another person's text. */
	checkEdit(view: SlidesView, kind: string): void {
		const { shownText } = view;
		if (!shownText || view.windowText || notInTexts.has(kind)) return;
		this.checkText(view, shownText);
		view.editedTextAt = Date.now();
		view.hasEditedText = true;
	}

	/** Throws where another person writes in the text. */
	checkText(view: SlidesView, text: ObjectText): void {
		const holder = this.holderBeside(view, text);
		if (!holder) return;
		this.refusals.set(view, holder);
		throw new EditRefused();
	}

	/** Whoever undoes something of theirs in a text that is another person's now stays where they are. */
	maySeeUndone(edit: Edit, text: ObjectText): boolean {
		const author = [...this.views.values()].find(({ history }) => history.steps.some((own) => own === edit));
		if (author?.writtenText === text) author.hasEditedText = true;
		return !this.holderBeside(author, text);
	}

	/** Those who have come to a text after somebody else leave it again. */
	settle(): void {
		for (const [object, holder] of this.holders) {
			const { writtenText } = holder;
			const isThere = this.views.has(holder.id) && writtenText && lockedWith(writtenText) === object;
			if (!isThere || !holder.mayHoldTexts) this.holders.delete(object);
		}
		for (const view of this.views.values()) {
			const { writtenText } = view;
			// Whoever has only found something there keeps nobody from writing, and needn't leave.
			if (!writtenText || !view.mayHoldTexts || view.isFromSearch) continue;
			const holder = this.holderBeside(view, writtenText);
			if (!holder) this.holders.set(lockedWith(writtenText), view);
			else {
				this.refusals.set(view, holder);
				view.leaveLockedText();
			}
		}
		for (const [view, holder] of this.refusals) {
			view.noteLostText();
			notify(view, holder, 'refused');
		}
		this.refusals.clear();
	}

	/** Asks the view that has the text of an object for it. */
	request(view: SlidesView, viewId: number, objectId: string): boolean {
		const holder = this.holderOf(viewId, objectId);
		if (!holder || holder === view) return false;
		this.rejections.delete(view);
		notify(holder, view, 'requested');
		return true;
	}

	reject(view: SlidesView, viewId: number): boolean {
		const other = this.views.get(viewId);
		if (!other || other === view) return false;
		this.rejections.set(other, Date.now());
		notify(other, view, 'rejected');
		return true;
	}

	/** Gives the text that the view then has. `tell` has everybody hear how things stand. */
	takeOver(view: SlidesView, viewId: number, objectId: string, tell: () => void): boolean {
		const holder = this.holderOf(viewId, objectId);
		if (holder === view) return false;
		if (!holder) return this.writeInFree(view, objectId);
		const latestNews = Math.max(this.rejections.get(view) ?? 0, holder.editedTextAt);
		if (Date.now() - latestNews < NEWS_UNDERWAY) return false;
		const text = holder.writtenText!;
		this.takeOvers.set(lockedWith(text), { text, from: holder, by: view, caret: { ...holder.caret } });
		holder.leaveLockedText();
		holder.noteLostText();
		tell();
		view.show(text);
		view.write(text);
		// Who is told that the text is taken sees already by whom.
		tell();
		notify(holder, view, 'takenover');
		return true;
	}

	/** It was taken by mistake. Whoever had it goes on writing, unless they have turned to something else. */
	giveBack(view: SlidesView, viewId: number, objectId: string, tell: () => void): boolean {
		if (this.holderOf(view.id, objectId) !== view) return false;
		const object = lockedWith(view.writtenText!);
		const taken = this.takeOvers.get(object);
		if (taken?.by !== view || taken.from.id !== viewId || !this.views.has(viewId)) return false;
		const { text, from, caret } = taken;
		this.takeOvers.delete(object);
		view.leaveLockedText();
		tell();
		if (from.isStillAt(text)) from.write(text, caret);
		tell();
		notify(from, view, 'returned');
		return true;
	}

	private holderOf(viewId: number, objectId: string): SlidesView | undefined {
		const view = this.views.get(viewId);
		const isThere = view && this.isHeldBy(view) && String(lockedWith(view.writtenText!).id) === objectId;
		return isThere ? view : undefined;
	}

	/** The view that had it has left it meanwhile. */
	private writeInFree(view: SlidesView, objectId: string): boolean {
		const [object] = view.objectPage?.find([Number(objectId)]) ?? [];
		if (!object?.takesText) return false;
		view.write(view.page.textOf(object));
		return true;
	}
}

function notify(view: SlidesView, about: SlidesView, reason: TextEditReason): void {
	view.sendOrKeep(writeTextEditNotice(about.id, reason), reason === 'takenover');
}
