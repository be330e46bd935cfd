/**
 * One comment, reply or tracked change, and its card on the page. There may be thousands: the elements of a card are
 * made when it is first shown. `CommentSection` has all of them, and says where they stand.
 */

import { CSections } from '../../canvas/CSections';
import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import type { CommentSection } from './CommentSection';
import { anchor } from './card/anchor';
import { content } from './card/content';
import { type Draft, editing } from './card/editing';
import { type CardElements, makeCard } from './card/elements';
import { keys } from './card/keys';
import { menu } from './card/menu';
import { searchHit } from './card/searchHit';
import { type CommentData, NEW, showsTheSame } from './records/CommentData';
import type { Words } from './records/Words';
import './Comment.css';

/** CSS pixels: of a card with a line of text. */
const USUAL_HEIGHT = 92;

const topics = joinTopics(anchor, content, editing, keys, menu, searchHit);
type Topics = typeof topics;

export interface Comment extends Topics {}

export class Comment {
	static {
		addTopics(Comment, topics);
	}

	/** The server doesn't know it yet. */
	isLocal: boolean;
	/** Its place isn't where the person is now, and a new comment goes there. */
	isElsewhere = false;
	/** This page has asked the server to remove it. */
	isRemovedHere = false;
	/** What is being written in it. */
	draft?: Draft;
	/** What the server was sent, until its answer has it. */
	sent?: Words;
	/** What the writer has chosen before the server has given the comment its id. */
	afterAnswer?: () => void;
	/** Until the hint in its box is said. */
	hintTimer?: number;
	private made?: CardElements;
	private measured?: number;

	constructor(
		public data: CommentData,
		readonly list: CommentSection,
	) {
		this.isLocal = data.id === NEW;
	}

	get elements(): CardElements {
		if (!this.made) {
			this.made = makeCard(this);
			if (app.map._docLayer.isTavlo() && !window.mode.isSmallScreenDevice())
				document.getElementById('document-container')!.append(this.made.container);
			this.updateContent();
		}
		return this.made;
	}

	get isMade(): boolean {
		return Boolean(this.made);
	}

	get container(): HTMLElement {
		return this.elements.container;
	}

	removeElements(): void {
		if (!this.made) return;
		const { container } = this.made;
		this.draft = undefined;
		this._passFocusOn();
		container.remove();
		this.made = undefined;
	}

	/** Whoever reads or writes in a card that goes is back in the document. */
	private _passFocusOn(): void {
		if (this.container.contains(document.activeElement)) app.map.focus();
	}

	/** Words that move as people type take hundreds of cards along, which show the same as before. */
	setData(data: CommentData): void {
		const before = this.data;
		this.data = data;
		if (this.made && !showsTheSame(before, data)) this.updateContent();
	}

	// Who may do what. Authors go by their names.

	isAuthor(): boolean {
		return this.list.userName() === this.data.author;
	}
	canRemove(): boolean {
		return this.isAuthor() || !app.map.isReadOnlyMode();
	}
	canModerate(): boolean {
		return this.isAuthor() || app.isCommentEditingAllowed();
	}

	isRootComment(): boolean {
		return !this.list.threads.parentOf(this);
	}

	/** The card that somebody writes in. */
	static isAnyEdit(): Comment | null {
		const list = app.sectionContainer?.getSectionWithName<CommentSection>(CSections.CommentList.name);
		return list?.openCard ?? null;
	}

	static isAnyFocus(): boolean {
		return Comment.isAnyEdit()?.container.contains(document.activeElement) ?? false;
	}

	// Its place on the page

	/** CSS pixels; measured again when something in the card has changed. */
	get height(): number {
		if (this.made) this.measured ??= this.made.container.offsetHeight;
		return this.measured ?? USUAL_HEIGHT;
	}

	noteNewHeight(): void {
		this.measured = undefined;
		this.list.update();
	}

	/** CSS pixels from the corner of the document's place; nothing for a card that isn't in sight. */
	place(place: [x: number, y: number] | undefined): void {
		if (!place && !this.made) return;
		if (!place) this._passFocusOn();
		const { style } = this.container;
		style.visibility = place ? 'visible' : 'hidden';
		if (place) style.transform = `translate(${Math.round(place[0])}px, ${Math.round(place[1])}px)`;
	}
}
