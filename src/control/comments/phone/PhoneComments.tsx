/**
 * On phones there is no room for cards beside the document. The wizard lists the threads, each with a level of its own
 * in which its cards stand. The card that somebody writes in is a dialog, and goes back to its thread afterwards.
 */

import { app } from '../../../core/app';
import { _, _n } from '../../../core/translate';
import { h } from '../../../dom/markup';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { addWidgets, widget } from '../../jsdialog/builder/widgetTable';
import type { BuilderOwner } from '../../jsdialog/builder/widgetTypes';
import type { OpenedWindow } from '../../jsdialog/events';
import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { dateOf } from '../card/content';
import { makeFace } from '../card/elements';
import { anchorOf } from '../records/CommentData';
import './phone.css';

/**
 * Shows comments in the mobile wizard in two windows: a list whose rows lead into threads, and a
 * dialog for the card being written. PhoneComments owns the elements of both and hands them to
 * each new window through the 'commentelement' widget. Changes come in by update(), which first
 * follows the section's openCard into or out of the dialog and then refills the list if it is on
 * the page. A ThreadEntry outlives the refills, so that a row is rebuilt only when its summary
 * differs.
 */
const LIST = 'comment';
const DIALOG = 'new-annotation-dialog';

/** CSS pixels between words and the panel. */
const MARGIN = 32;

interface ElementJSON extends WidgetJSON {
	element: HTMLElement;
	onBuilt?: (owner?: BuilderOwner) => void;
}

/** An element that lives longer than its window. */
function putElement(
	parent: HTMLElement,
	{ element, onBuilt }: ElementJSON,
	builder: JSDialogBuilder,
): boolean {
	// Appending takes the element out of wherever it stood before. The callback comes after it, so
	// it finds the element in its new parent.
	parent.append(element);
	onBuilt?.(builder.wizard);
	return false;
}

// Runs as the module loads, so the type is known before openWindow names it.
addWidgets([widget('commentelement', putElement, 'mobile-wizard')]);

export class PhoneComments {
	private readonly insertButton = (
		<button type="button" class="ui-menu-item" onClick={() => this.comments.insertComment()}>
			{makeIcon('lc_shownote.svg')}
			{_('Insert Comment')}
		</button>
	) as HTMLButtonElement;
	private readonly nothing = <p class="phone-no-comments">{_('No Comments')}</p>;
	private readonly threads = <div />;
	private readonly list = (
		<div>
			{this.insertButton}
			{this.nothing}
			{this.threads}
		</div>
	);
	private readonly dialog = <div class="phone-comment-dialog" />;
	/**
	 * By the root of each thread, in the order of the comment list. fillList makes a new map each
	 * time but carries the entries over.
	 */
	private entries = new Map<Comment, ThreadEntry>();
	/** The list's window. */
	private owner?: BuilderOwner;
	/**
	 * The card that the dialog holds. Comparing it with the section's openCard tells whether the
	 * writer has changed.
	 */
	private written?: Comment;

	constructor(private readonly comments: CommentSection) {}

	/** Something has changed. */
	update(): void {
		// This may open the list by itself, so whether the list is on the page is asked
		// afterwards.
		this.followWriter();
		if (this.list.isConnected) this.fillList();
	}

	// --- The list

	toggleList(): void {
		// Asked before the event, because closing the wizard can take the list off the page, and
		// the same tap would then open it again.
		const isOpen = this.list.isConnected;
		app.map.fire('closemobilewizard');
		if (!isOpen) this.openList();
	}

	/** Opens it at the thread of a card, if there is one. Whoever writes stays in their dialog. */
	openList(card?: Comment): void {
		if (this.comments.openCard) return;
		const show = () => {
			this.fillList();
			if (card) this.enter(this.comments.threads.rootOf(card));
		};
		if (this.list.isConnected) {
			show();
			return;
		}
		if (!this.comments.show) this.comments.setView(true);
		// The owner must be known before the task runs: enter() goes down a level through it.
		const onBuilt = (owner?: BuilderOwner) => {
			this.owner = owner;
			app.layoutingService.appendLayoutingTask(show);
		};
		openWindow({ id: LIST, type: 'dialog', text: _('Comments') }, { element: this.list, onBuilt });
	}

	private fillList(): void {
		const { comments, entries: known } = this;
		this.insertButton.hidden = !app.isCommentEditingAllowed();
		this.entries = new Map();
		for (const root of comments.commentList) {
			if (!root.isRootComment()) continue;
			const cards = comments.threads.threadOf(root).filter((card) => comments.isCardShown(card));
			if (!cards.length) continue;
			const entry = known.get(root) ?? new ThreadEntry(() => this.enter(root));
			entry.show(cards);
			this.entries.set(root, entry);
			known.delete(root);
		}
		// Roots that were found again have been deleted from the old map, so what is left are
		// threads with no card to show. An entered one goes up a level while its element is still
		// in place.
		for (const entry of known.values()) {
			if (entry.isEntered) this.owner?.goLevelUp?.();
			entry.element.remove();
		}
		let last: Element | null = null;
		// Moves only the rows that stand wrong, since an element that is put in again loses its
		// focus. From A, B, C to C, A, B only C moves; A and B are then found in their places. A
		// null `next` appends at the end.
		for (const { element } of this.entries.values()) {
			const next: Element | null = last ? last.nextElementSibling : this.threads.firstElementChild;
			if (next !== element) this.threads.insertBefore(element, next);
			last = element;
		}
		this.nothing.hidden = this.entries.size > 0;
	}

	private enter(root: Comment): void {
		const entry = this.entries.get(root);
		if (!entry || entry.isEntered) return;
		// Levels of two threads must not be nested, so the other thread is left first.
		if ([...this.entries.values()].some(({ isEntered }) => isEntered)) this.owner?.goLevelUp?.();
		this.owner?.goLevelDown?.(entry.element);
		// show() fills only threads that are entered already, so the cards are put in here on the
		// way in.
		entry.fill();
		this.comments.select(root);
		showAbovePanel(root, this.list);
	}

	// --- The dialog

	private followWriter(): void {
		const { comments, written } = this;
		const { openCard } = comments;
		if (openCard === written) return;
		// Set before the window is closed below: a close event that follows finds no written card,
		// and leaveDialog does nothing.
		this.written = openCard;
		if (openCard) {
			this.dialog.replaceChildren(openCard.container);
			// When one open card follows another, the window stays and only its content is
			// exchanged.
			if (!written) this.openDialog(openCard);
			return;
		}
		app.map.fire('mobilewizard', { data: { id: DIALOG, jsontype: 'dialog', action: 'close' } });
		// People see what has become of their words.
		if (written && comments.threads.get(written.data.id) === written) this.openList(written);
	}

	private openDialog(card: Comment): void {
		const onEvent = (_type: string, event: string) => {
			if (event === 'close') this.leaveDialog();
			return true;
		};
		const data = { id: DIALOG, type: 'modalpopup', title: _('Comment'), cancellable: true };
		// The card must have a draft by now, as the box to focus is taken from it.
		openWindow(
			{ ...data, init_focus_id: card._textBox(card.draft!.box).id },
			{
				element: this.dialog,
				// Or the window would give the box the focus, with the caret ahead of what is written there.
				onBuilt: () => app.layoutingService.appendLayoutingTask(() => card.focus()),
			},
			onEvent,
		);
	}

	/** Nothing that is written goes by that. */
	private leaveDialog(): void {
		const { written } = this;
		if (written?.hasUnsavedText()) written.saveText();
		else written?.cancelEdit();
	}
}

/** What a comment is about, while its thread is read. */
function showAbovePanel({ data }: Comment, panel: HTMLElement): void {
	const { sectionContainer, dpiScale } = app;
	const [left, top] = anchorOf(data);
	const place = new SimplePoint(left, top);
	const { x, y } = sectionContainer.getCanvasBoundingClientRect();
	const [viewX, viewY] = sectionContainer.getDocumentAnchor();
	// The panel must be inside the wizard here, so this may run only while the list is on the
	// page.
	const covered = panel.closest('#mobile-wizard')!.getBoundingClientRect().top;
	const end = [innerWidth - x, covered - y].map((length) => length * dpiScale);
	// For each axis, how far to scroll, or 0 if the point is in view. With a view from 40 to 840
	// and a scale of 1, a point at 900 lies beyond 808, so it scrolls by 900 - 440 = 460, which
	// brings it to the middle.
	const [right, down] = [
		[place.vX, viewX, end[0]],
		[place.vY, viewY, end[1]],
	].map(([at, first, last]) => (at < first || at > last - MARGIN * dpiScale ? at - (first + last) / 2 : 0));
	if (right || down) app.activeDocument.activeLayout.scroll(Math.round(right), Math.round(down));
}

/** A thread as a row of the list, with its cards behind it. */
class ThreadEntry {
	private readonly summary: HTMLElement;
	private readonly inside = <div class="ui-content" title={_('Comment')} />;
	readonly element: HTMLElement;
	private cards: Comment[] = [];
	private shown = '';

	constructor(onEnter: () => void) {
		this.summary = <button type="button" class="ui-header phone-comment" onClick={onEnter} />;
		this.element = (
			<div class="ui-explorable-entry">
				{this.summary}
				{this.inside}
			</div>
		);
	}

	/**
	 * The class is only read here; the entry never sets it itself.
	 */
	get isEntered(): boolean {
		return this.element.classList.contains('entered');
	}

	show(cards: Comment[]): void {
		this.cards = cards;
		// Needs at least one card. fillList skips threads that have none to show.
		const [{ data }] = cards;
		const shown = JSON.stringify([cards.length, data.author, data.text, data.resolved]);
		if (shown !== this.shown) this.summary.replaceChildren(...summaryOf(cards));
		this.shown = shown;
		if (this.isEntered) this.fill();
	}

	/** The one that somebody writes in is in the dialog. */
	fill(): void {
		// An element has only one parent: putting the draft's container in here would pull it out
		// of the dialog.
		const containers = this.cards.filter(({ draft }) => !draft).map(({ container }) => container);
		// Same containers in the same order are left alone, so that a refill doesn't take the
		// focus from a card that is being read.
		const isSame =
			containers.length === this.inside.childElementCount &&
			containers.every((container, at) => container === this.inside.children[at]);
		if (!isSame) this.inside.replaceChildren(...containers);
	}
}

function summaryOf(cards: Comment[]): HTMLElement[] {
	const [first] = cards;
	const { author, text, description, resolved } = first.data;
	const replies = cards.length - 1;
	// Replies to replies count too, as the thread comes flat: four cards with a resolved first one
	// give "Resolved · 3 replies". With neither note the line is left out.
	const notes = [resolved ? _('Resolved') : '', replies ? _n('%n reply', '%n replies', replies) : ''].filter(
		Boolean,
	);
	return [
		makeFace(first),
		<span class="ui-header-left">
			<span class="phone-comment-author">{author}</span>
			<small>{dateOf(first.data)}</small>
			<span class="phone-comment-text">{text || description}</span>
			{notes.length > 0 && <small>{notes.join(' · ')}</small>}
		</span>,
		<span class="sub-menu-arrow" aria-hidden="true" />,
	];
}

function makeIcon(name: string): HTMLImageElement {
	const icon = (<img alt="" />) as HTMLImageElement;
	app.QFUtil.setImage(icon, name, app.map);
	return icon;
}

function openWindow(
	data: {
		id: string;
		type: string;
		text?: string;
		title?: string;
		cancellable?: boolean;
		init_focus_id?: string;
	},
	content: Pick<ElementJSON, 'element' | 'onBuilt'>,
	callback?: (type: string, event: string) => boolean,
): void {
	// The child carries a live element and a function, so this message can't be turned into JSON
	// on its way to the wizard.
	const child = { id: `${data.id}-element`, type: 'commentelement', ...content };
	const opened = { jsontype: 'dialog', ...data, children: [child] } as OpenedWindow;
	app.map.fire('mobilewizard', { data: opened, callback });
}
