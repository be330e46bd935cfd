/**
 * The comments of the open document: all cards beside it, in one order, and what the server says of them. On the canvas
 * it marks what they are about. The document layer finds it by its name among the canvas sections.
 */

import { CanvasSectionObject } from '../../canvas/CanvasSectionObject';
import { CSections } from '../../canvas/CSections';
import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import { SimplePoint } from '../../geometry/SimplePoint';
import type { SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { CommentReport } from '../../protocol/comments';
import type { Comment } from './Comment';
import type { CardColumn } from './layout/CardColumn';
import { column } from './layout/column';
import { changes } from './list/changes';
import { commands } from './list/commands';
import { conflicts } from './list/conflicts';
import { imports } from './list/imports';
import { keys } from './list/keys';
import { newComment } from './list/newComment';
import { phone } from './list/phone';
import { type Placement, placement } from './list/placement';
import { selection } from './list/selection';
import { Unanswered } from './list/unanswered';
import { visibility } from './list/visibility';
import { Mention } from './Mention';
import { caret } from './markers/caret';
import { cellCards } from './markers/cellCards';
import type { Marker } from './markers/Marker';
import { marks } from './markers/marks';
import type { Places } from './markers/Places';
import { slideMarkers } from './markers/slideMarkers';
import type { PhoneComments } from './phone/PhoneComments';
import { type CardOrder, threads } from './records/threads';
import type { ScrollAnnotation } from './ScrollAnnotation';

const topics = joinTopics(
	threads,
	imports,
	changes,
	conflicts,
	commands,
	newComment,
	phone,
	placement,
	selection,
	keys,
	visibility,
	marks,
	caret,
	cellCards,
	slideMarkers,
	column,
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
	readonly cardsById = new Map<string, Comment>();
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
	/** Nothing is laid out before there is a list. */
	hasList = false;
	show = true;
	showResolved = true;
	/** Of a spreadsheet: what all its sheets have. Only those of the shown sheet have cards. */
	reportsOfSheets = new Map<string, CommentReport>();
	readonly unanswered = new Unanswered(this);
	_layoutIsQueued = false;
	_order?: CardOrder;
	/** In all but spreadsheets. */
	_column?: CardColumn;
	_onPhone?: PhoneComments;
	/** Somebody is about to show where a new comment belongs. */
	_placement?: Placement;

	// --- what comments are about (markers/)
	/** Of these cards, and made anew when there are others. */
	_places?: { cards: readonly Comment[]; inOrder: Places };
	_pages?: { cards: readonly Comment[]; byPart: Map<string | undefined, Comment[]> };
	readonly _markers = new Map<Comment, Marker>();
	/** Those that show beside a cell. */
	_cellCards: Comment[] = [];
	/** Where the caret of a text was last. */
	_caret?: SimpleRectangle;
	_cellCursor = new SimplePoint(0, 0);
	_pointedCell?: { x: number; y: number };
	_restTimer?: number;
	/** Where the view of a sheet begins. */
	_viewCorner = '';

	constructor() {
		super(CSections.CommentList.name, CSections.CommentList);
	}

	override onInitialize(): void {
		const { map, signal } = this;
		map.on('updateparts', () => this.onPartChange(), signal);
		map.on('sheetgeometrychanged zoomend', () => this.update(), signal);
		map.on(
			'commandsent',
			({ commandName }) => /^\.vyx:(Accept|Reject)AllTrackedChanges$/.test(commandName) && this.askForLists(),
			signal,
		);
		app.events.on('updatepermission', () => this._updateEditability(), signal);
		this._caret = app.file.textCursor.rectangle.clone();
		this._followPointerOnCells();
		this._followDocument();
		this._followSwitches();
		this.askForLists();
		this.unanswered.followConnection();
		if (map.isText()) new Mention(map, signal);
	}

	/** In the order in which they are laid out. */
	get commentList(): readonly Comment[] {
		return this.inOrder().cards;
	}

	userName(): string {
		return this.map.getViewName(this.map._docLayer._viewId ?? -1) ?? '';
	}

	override onRemove(): void {
		this._placement?.end();
		for (const card of this.commentList) card.removeElements();
		for (const marker of this._markers.values()) marker.remove();
		this._column?.remove();
	}

	override onDraw(): void {
		this.drawAnchors();
		this.placeMarkers();
		this._column?.follow();
	}

	override onCursorPositionChanged(caret: SimpleRectangle, isOwnMove: boolean): void {
		this.followCaret(caret, isOwnMove);
		if (this.openCard?.isLocal) this.update();
	}

	override onCellAddressChanged(): void {
		this._followCellCursor();
	}

	override onNewDocumentTopLeft(): void {
		if (!this.map._docLayer.isTavlo()) return;
		this._followScrolledCells();
		this.update();
	}

	override onResize(): void {
		this.update();
	}
}
