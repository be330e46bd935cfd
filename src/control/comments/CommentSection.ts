/**
 * The comments of the open document: all cards beside it, in one order, and what the server says of them. On the canvas
 * it marks what they are about. The document layer finds it by its name among the canvas sections.
 */

import { CanvasSectionObject } from '../../canvas/CanvasSectionObject';
import { CSections } from '../../canvas/CSections';
import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import type { MapEvents } from '../../map/events';
import type { CommentReport } from '../../protocol/comments';
import type { Comment } from './Comment';
import { CardLayout } from './layout/CardLayout';
import { CommentPlacement } from './list/CommentPlacement';
import { cards } from './list/cards';
import { changes } from './list/changes';
import { commands } from './list/commands';
import { conflicts } from './list/conflicts';
import { imports } from './list/imports';
import { keys } from './list/keys';
import { newComment } from './list/newComment';
import { selection } from './list/selection';
import { Unanswered } from './list/unanswered';
import { visibility } from './list/visibility';
import { Mention } from './Mention';
import { CaretFollower } from './markers/CaretFollower';
import { CellCards } from './markers/CellCards';
import { Marks } from './markers/Marks';
import { SlideMarkers } from './markers/SlideMarkers';
import { PhoneComments } from './phone/PhoneComments';
import { Threads } from './records/Threads';
import type { ScrollAnnotation } from './ScrollAnnotation';

const topics = joinTopics(
	cards,
	imports,
	changes,
	conflicts,
	commands,
	newComment,
	selection,
	keys,
	visibility,
);
type Topics = typeof topics;

export interface CommentSection extends Topics {}

export class CommentSection extends CanvasSectionObject {
	static {
		addTopics(CommentSection, topics);
	}

	override anchor = ['top', 'right'] as const;
	override expand = ['bottom'] as const;
	override interactable = false;

	readonly map = app.map;
	readonly threads = new Threads();
	/** The one that somebody writes in. */
	openCard?: Comment;
	/** The first card of the thread that is selected. */
	selectedComment?: Comment;
	/** The one of its cards that people have chosen. */
	expandedComment?: Comment;
	/** Its thread is in full view. */
	showSelectedBigger = false;
	scrollAnnotation?: ScrollAnnotation;
	/** Until the next key or press. */
	cursorMovedByRemove = false;
	/** The server has told of the comments. */
	hasList = false;
	show = true;
	showResolved = true;
	/** Those that were removed while changes were recorded show with the changes. */
	showRemoved = true;
	/** Of a spreadsheet: what all its sheets have. Only those of the shown sheet have cards. */
	reportsOfSheets = new Map<string, CommentReport>();

	readonly unanswered = new Unanswered(this);
	readonly placement = new CommentPlacement(this);
	readonly cardLayout = new CardLayout(this);
	/** Shows the cards where there is no room beside the document. */
	readonly phone = window.mode.isSmallScreenDevice() ? new PhoneComments(this) : undefined;

	// --- what comments are about (markers/)
	readonly marks = new Marks(this);
	readonly slideMarkers = new SlideMarkers(this);
	readonly cellCards = new CellCards(this);
	private readonly caretFollower = new CaretFollower(this);

	constructor() {
		super(CSections.CommentList.name, CSections.CommentList);
	}

	override onInitialize(): void {
		const { map, signal } = this;
		map.on('updateparts', () => this.onPartChange(), signal);
		map.on('sheetgeometrychanged zoomend', () => this.update(), signal);
		map.on('commandsent', ({ commandName }) => this._onCommandSent(commandName), signal);
		app.events.on('updatepermission', () => this._updateEditability(), signal);
		if (map.isText()) map.on('caretreported', this._onCaret, this, signal);
		this.cellCards.followPointer();
		this._followDocument();
		this._followSwitches();
		this.askForLists();
		this.unanswered.followConnection();
		if (map.isText()) new Mention(map, signal);
	}

	/** In the order in which they are laid out. */
	get commentList(): readonly Comment[] {
		return this.threads.cards;
	}

	/** Places the cards in the next frame, as something has changed. */
	update(): void {
		this.cardLayout.queue();
	}

	/** Places them at once. */
	layout(): void {
		this.cardLayout.arrange();
	}

	userName(): string {
		return this.map.getViewName(this.map._docLayer._viewId ?? -1) ?? '';
	}

	override onRemove(): void {
		this.placement.end();
		for (const card of this.commentList) card.removeElements();
		this.slideMarkers.remove();
		this.cardLayout.remove();
	}

	override onDraw(): void {
		this.slideMarkers.place();
		if (!this.commentList.length) return;
		this.marks.draw();
		this.cardLayout.follow();
	}

	private _onCaret(news: MapEvents['caretreported']): void {
		this.caretFollower.follow(news);
		if (this.openCard?.isLocal) this.update();
	}

	override onCellAddressChanged(): void {
		this.cellCards.followCursor();
	}

	override onNewDocumentTopLeft(): void {
		if (!this.map._docLayer.isTavlo()) return;
		this.cellCards.followScrolling();
		this.update();
	}

	override onResize(): void {
		this.update();
	}
}
