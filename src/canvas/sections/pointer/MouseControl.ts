/**
 * The pointer over the document, as the server hears of it: clicks with their number, drags, hovering, the
 * context menu and drops. It lies over the tiles and gets what no section in front of it kept. There is one
 * for each document, `app.activeDocument.mouseControl`.
 *
 * The server hears of a press only once it is known to be a click or a drag.
 */

import { keyTakers } from '../../../app/keyTable';
import { app } from '../../../core/app';
import { addTopics, joinTopics } from '../../../core/joinTopics';
import { Browser } from '../../../dom/Browser';
import { Point } from '../../../geometry/Point';
import { type Pair, SimplePoint } from '../../../geometry/SimplePoint';
import { VYXModifier } from '../../../protocol/modifiers';
import { CanvasSectionObject, type DragDistance, type PressEvent } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import { DropCaretSection } from '../carets/DropCaretSection';
import { OtherViewCellCursorSection } from '../carets/OtherViewCellCursorSection';
import { FingerPress } from './FingerPress';
import { localClicks } from './localClicks';
import { mouseClicks } from './mouseClicks';
import { mousePlaces, readModifier } from './mousePlaces';
import { Press } from './Press';
import { pointerShape } from './pointerShape';
import { swiping } from './swiping';

const topics = joinTopics(mousePlaces, mouseClicks, localClicks, pointerShape, swiping);
type Topics = typeof topics;

/** After so many milliseconds without a move, the server hears where the pointer rests. */
const HOVER_DELAY = 100;

export interface ClickInfo {
	sendingPosition: SimplePoint;
	/** The engine's button and modifier bits. */
	buttons: number;
	modifier: number;
}

export interface MouseControl extends Topics {}

export class MouseControl extends CanvasSectionObject {
	static {
		addTopics(MouseControl, topics);
	}

	override boundToSection = CSections.Tiles.name;

	/** The pointer's place in the scrolled view. */
	currentPosition = new SimplePoint(0, 0);

	// --- clicks (mouseClicks.ts)
	/** Runs as long as another click would make a double or triple click. */
	clickTimer?: number;
	clickCount = 0;
	/** The last click, until it is known how many there are. */
	pendingClickInfo: ClickInfo | null = null;
	timeOfClick = 0;

	// --- gliding (swiping.ts)
	/** While the document glides. */
	swipeVelocity?: Pair;
	/** How long it does, at the last frame. */
	glidingTime = 0;

	/** The modifier keys that are held, as the last move or key has told. */
	keysHeld = 0;

	/** The press that is held now. */
	private press?: Press | FingerPress;
	/** The last touch has only stopped a glide: it is no click. */
	private stoppedGlide = false;

	private mouseMoveTimer?: number;

	constructor() {
		super(CSections.MouseControl.name, CSections.MouseControl);
	}

	override onInitialize(): void {
		// With any button, and on a scroll bar too: what is typed goes on to where it went before.
		this.containerObject?.canvas.addEventListener('mousedown', (event) => event.preventDefault(), {
			signal: this.signal,
		});
		keyTakers.add('drags', { beforeShortcuts: callOffByEscape }, this.signal);
		window.addEventListener('keydown', this.onKey, { capture: true, signal: this.signal });
		window.addEventListener('keyup', this.onKey, { capture: true, signal: this.signal });
	}

	/** The keys change what a drag would do, before the mouse moves. */
	private readonly onKey = (event: KeyboardEvent): void => {
		if (!['Shift', 'Control', 'Alt', 'Meta'].includes(event.key)) return;
		this.keysHeld = readModifier(event);
		if (this.containerObject?.isHovered(this)) this.setCursorType();
	};

	override onRemove(): void {
		clearTimeout(this.mouseMoveTimer);
		app.timerRegistry.clearTimeout(this.clickTimer);
	}

	override onMouseDown(point: SimplePoint, event: PressEvent): void {
		app.map._debug?.eventDelayWatch?.timeEventDelay();
		clearTimeout(this.mouseMoveTimer);
		// A finger may only move the document.
		if ('touches' in event) this.refreshPosition(point);
		else this.goToPart(point);
		// Where the system counts it together with the last one, it is a double click all the same.
		if (event.detail < 2) this.endUnrelatedClicks(event);
		const glide = this.cancelSwipe();
		const isTouch = 'touches' in event;
		this.stoppedGlide = isTouch && !!glide;
		this.press = isTouch ? new FingerPress(this, point, event, glide) : new Press(this, event);
	}

	/**
	 * A press on a handle that another section shows. A drag of it begins at `place`, a point of the document by
	 * which the server knows the handle.
	 */
	onMouseDownForEngine(point: SimplePoint, event: PressEvent, place: SimplePoint): void {
		this.onMouseDown(point, event);
		this.press = new Press(this, event, place);
	}

	override onMouseMove(point: SimplePoint, dragDistance: DragDistance | null, event: PressEvent): void {
		app.idleHandler.notifyActive();
		this.refreshPosition(point);
		this.keysHeld = readModifier(event);
		const { pX, pY } = this.currentPosition;
		app.events.fire('pointeronthepage', { x: pX * app.pixelsToTwips, y: pY * app.pixelsToTwips });
		this.setCursorType();
		clearTimeout(this.mouseMoveTimer);
		if (dragDistance) {
			// No further click can come.
			this.flushPendingClick();
			this.press?.drag(point, dragDistance, event);
		} else if (this.clickTimer === undefined) {
			const [left, top] = this.myTopLeft;
			OtherViewCellCursorSection.checkHover(new Point(point.pX + left, point.pY + top));
			this.mouseMoveTimer = window.setTimeout(this.hover, HOVER_DELAY);
		}
	}

	override onMouseUp(point: SimplePoint, event: PressEvent): void {
		this.refreshPosition(point);
		const { press } = this;
		this.press = undefined;
		DropCaretSection.hide();
		press?.release(point, event);
	}

	override onDragCancel(): void {
		DropCaretSection.hide();
		this.press?.cancel();
		this.press = undefined;
	}

	override onClick(point: SimplePoint, event: MouseEvent): void {
		if (this.stoppedGlide) return;
		if (this.wizardTakesTheTap()) {
			app.map.fire('closemobilewizard');
			return;
		}
		this.goToPart(point);
		this.takeClick(event);
	}

	override onMouseWheel(): void {
		this.cancelSwipe();
	}

	override onMultiTouchStart(): void {
		this.cancelSwipe();
	}

	override onAnimate(_frameCount: number, elapsedTime: number): void {
		this.glide(elapsedTime);
	}

	override onAnimationEnded(): void {
		this.swipeVelocity = undefined;
	}

	/**
	 * A link under the pointer opens, as with Ctrl and the left button. Elsewhere the caret comes to the pointer: some
	 * systems paste there next.
	 */
	override onMiddleClick(
		point: SimplePoint,
		_event: MouseEvent,
		openHyperlink = app.map._docLayer._coreMousePointer === 'pointer',
	): void {
		const linkKey = Browser.mac ? VYXModifier.CTRLMAC : VYXModifier.CTRL;
		this.moveCursorToPoint(point, openHyperlink ? linkKey : 0);
	}

	/** A right press on another section: the menu is about what lies under it in the document. */
	static contextMenuFrom(section: CanvasSectionObject, { pX, pY }: SimplePoint, event: MouseEvent): void {
		const mouse = app.activeDocument?.mouseControl;
		if (!mouse) return;
		const [left, top] = section.myTopLeft;
		const [ownLeft, ownTop] = mouse.myTopLeft;
		mouse.onContextMenu(SimplePoint.fromCorePixels([pX + left - ownLeft, pY + top - ownTop]), event);
	}

	override onContextMenu(point: SimplePoint, event: MouseEvent): void {
		event.preventDefault();
		event.stopPropagation();
		this.goToPart(point);
		this.openContextMenu(event);
	}

	override onDrop(point: SimplePoint, event: DragEvent): void {
		this.moveCursorToPoint(point, readModifier(event));
		app.map._clip.dataTransferToDocument(event.dataTransfer);
	}

	override onNewDocumentTopLeft(): void {
		this.press?.dragOverMovedDocument();
	}

	/** Whether the server was told of the press, and so has to hear when its drag is called off. */
	startedDocumentDrag(): boolean {
		return this.press?.isSent ?? false;
	}

	override onMouseLeave(): void {
		OtherViewCellCursorSection.resetHover();
		this.showPointer('');
	}

	override onMouseEnter(point: SimplePoint): void {
		// The section that the pointer comes from has set its own.
		this.refreshPosition(point);
		this.setCursorType();
	}

	private readonly hover = (): void => {
		this.postCoreMouseEvent('move', this.currentPosition, 1, 0, this.keysHeld);
	};
}

/** A drag. An Escape of its own would only drop the selection, unless the engine drags too. */
function callOffByEscape({ key }: KeyboardEvent): boolean {
	if (key !== 'Escape' || !app.sectionContainer.isDraggingSomething()) return false;
	const engineDrags = app.activeDocument.mouseControl.startedDocumentDrag();
	app.sectionContainer.cancelDragging();
	return !engineDrags;
}
