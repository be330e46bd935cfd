/**
 * One comment, reply or tracked change: a card on the page, and a section of the canvas over the words that it is
 * about. `CommentSection` makes the cards and says where they stand.
 */

import { CanvasSectionObject } from '../../canvas/CanvasSectionObject';
import { CSections } from '../../canvas/CSections';
import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import type { CommentSection } from './CommentSection';
import { anchor } from './card/anchor';
import { content } from './card/content';
import { editing, type OpenBox } from './card/editing';
import { type CardElements, makeCard } from './card/elements';
import { menu } from './card/menu';
import { type CommentData, NO_PARENT } from './records/CommentData';
import './Comment.css';

const topics = joinTopics(anchor, content, editing, menu);
type Topics = typeof topics;

export interface Comment extends Topics {}

export class Comment extends CanvasSectionObject {
	static {
		addTopics(Comment, topics);
	}

	override documentObject = true;
	override interactable = false;

	/** The replies to it, in their order. */
	readonly children: Comment[] = [];
	/** It answers a comment that isn't there yet. */
	awaitedParent?: string;
	readonly elements: CardElements;
	/** Which of its boxes is open. */
	openBox?: OpenBox;
	/** CSS pixels; measured again when something in the card has changed. */
	private measured?: number;

	declare sectionProperties: { container: HTMLElement };

	constructor(
		public data: CommentData,
		readonly list: CommentSection,
	) {
		super(`comment ${data.id}`, CSections.Comment);
		this.elements = makeCard(this);
		this.sectionProperties = { container: this.elements.container };
	}

	get container(): HTMLElement {
		return this.elements.container;
	}

	override onInitialize(): void {
		document.getElementById('document-container')?.append(this.container);
		this.updateContent();
		this.moveToAnchor();
		app.events.on('updatepermission', () => this.updateEditability(), this.signal);
	}

	override onRemove(): void {
		const hadFocus = this.container.contains(document.activeElement);
		this.container.remove();
		if (hadFocus) app.map.focus();
	}

	override onDraw(): void {
		this.drawAnchor();
	}

	setData(data: CommentData): void {
		this.data = data;
		this.updateContent();
		this.moveToAnchor();
	}

	// Who may do what. Authors go by their names.

	isAuthor(): boolean {
		return app.map.getViewName(app.map._docLayer._viewId ?? -1) === this.data.author;
	}
	canRemove(): boolean {
		return this.isAuthor() || !app.map.isReadOnlyMode();
	}
	canModerate(): boolean {
		return this.isAuthor() || app.isCommentEditingAllowed();
	}

	isRootComment(): boolean {
		return this.data.parent === NO_PARENT;
	}

	/** The card whose box is open. */
	static isAnyEdit(): Comment | null {
		const list = app.sectionContainer?.getSectionWithName<CommentSection>(CSections.CommentList.name);
		return list?.commentList.find(({ openBox }) => openBox) ?? null;
	}

	/** Whether somebody types in it. */
	static isAnyFocus(): boolean {
		return Comment.isAnyEdit()?.container.contains(document.activeElement) ?? false;
	}

	// Its place on the page

	get height(): number {
		this.measured ??= this.container.offsetHeight;
		return this.measured;
	}

	noteNewHeight(): void {
		this.measured = undefined;
		this.list.update();
	}

	/** CSS pixels from the corner of the document's place; nothing for a card that isn't in sight. */
	place(place: [x: number, y: number] | undefined): void {
		const { style } = this.container;
		style.visibility = place ? 'visible' : 'hidden';
		if (place) style.transform = `translate(${Math.round(place[0])}px, ${Math.round(place[1])}px)`;
	}
}
