/**
 * A text caret over the document canvas. The document layer has one, this view's own; the text input shows and
 * hides it. It is moved with element styles, so a caret move paints nothing.
 *
 * Also the mouse pointers that are pictures of the client's own.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { Lifetime } from '../../core/Lifetime';
import type { Pair } from '../../geometry/SimplePoint';
import type { SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { DocumentView } from '../../map/DocumentView';
import './Cursor.css';

/** Milliseconds after the last move until the caret blinks again. */
const STEADY_TIME = 500;

export class Cursor {
	/** Milliseconds in which the caret glides to the next place; with 0 it jumps. */
	static readonly usualSlideTime = 60;
	static slideTime: number = Cursor.usualSlideTime;

	static readonly customCursors = ['fill'];
	static readonly hotSpot = new Map<string, Pair>([['fill', [7, 16]]]);
	/** The folder of the pointers' pictures. Set by the document view. */
	static imagePath = '';

	static isCustomCursor(name: string): boolean {
		return Cursor.customCursors.includes(name);
	}

	/** The CSS cursor of a pointer that is a picture; nothing for one that CSS knows by its name. */
	static getCustomCursor(name: string): string | undefined {
		if (!Cursor.isCustomCursor(name)) return undefined;
		const [x, y] = Cursor.hotSpot.get(name) ?? [0, 0];
		return `url(${Cursor.imagePath}/${name}.png) ${x} ${y}, default`;
	}

	private readonly container = document.createElement('div');
	private readonly caret = document.createElement('div');

	/** While it is on the page. */
	private readonly lifetime = new Lifetime();
	private visible = false;
	private visualsReady = false;
	private windowHasFocus = true;
	/** Where the caret was last put: in the document, and how far that was scrolled. */
	private lastPlace?: { x: number; y: number; viewX: number; viewY: number };
	/** While a new place waits to be shown: the layout task and the frame that will do it, whichever comes first. */
	private placingTask = '';
	private placingFrame?: number;
	private steadyTimer?: number;

	/** `rectangle` is the caret's place in the document. */
	constructor(
		private rectangle: SimpleRectangle,
		private readonly map: DocumentView,
	) {
		this.container.className = 'tarnel-cursor-container';
		this.caret.className = 'tarnel-cursor blinking-cursor';
		this.container.append(this.caret);
		RenderManager.appendAfterVisualsReady(() => {
			this.visualsReady = true;
			this.update();
		});
	}

	isVisible(): boolean {
		return this.visible;
	}

	isDomAttached(): boolean {
		return this.container.isConnected;
	}

	add(): void {
		if (!this.isDomAttached()) {
			this.windowHasFocus = document.hasFocus();
			this.map.getCursorOverlayContainer()?.append(this.container);
			this.lifetime.begin();
			const { signal } = this.lifetime;
			window.addEventListener('blur', () => this.onWindowFocus(false), { signal });
			window.addEventListener('focus', () => this.onWindowFocus(true), { signal });
			window.addEventListener('resize', () => this.fitWidth(), { signal });
			this.fitWidth();
		}
		this.update();
		this.updatePointer();
	}

	remove(): void {
		this.container.remove();
		this.updatePointer();
		this.visible = false;
		this.lastPlace = undefined;
		this.lifetime.end();
	}

	setRectangle(rectangle: SimpleRectangle): void {
		this.rectangle = rectangle;
		this.update();
	}

	/** 0 hides the caret while what lies under it can't take it along. */
	setOpacity(opacity: number): void {
		this.container.style.opacity = String(opacity);
	}

	/** The caret or the view has moved. The elements follow before the next picture, once for all moves until then. */
	update(): void {
		if (!this.isDomAttached() || !app.activeDocument?.fileSize.x) return;
		this.visible =
			this.visualsReady && app.isRectangleVisibleInTheDisplayedArea(app.file.textCursor.rectangle.toArray());
		if (this.placingFrame !== undefined) return;
		// The canvas runs layout tasks as it paints: there the caret moves with the page. When nothing is painted,
		// a task can come a frame late, which a typist sees.
		this.placingTask = app.layoutingService.appendLayoutingTask(this.place);
		this.placingFrame = app.timerRegistry.requestAnimationFrame('caret', this.place);
	}

	private readonly place = (): void => {
		app.layoutingService.cancelLayoutingTask(this.placingTask);
		app.timerRegistry.cancelAnimationFrame(this.placingFrame);
		this.placingFrame = undefined;
		this.showOrHide();
		if (!this.visible) return;
		const { container, caret, rectangle } = this;
		this.slideAlongTheLine();
		const [left, top] = this.placeOnCanvas();
		container.style.left = `${left}px`;
		container.style.top = `${top}px`;
		caret.style.height = `${rectangle.cHeight}px`;

		caret.classList.add('blinking-suspended');
		app.timerRegistry.clearTimeout(this.steadyTimer);
		this.steadyTimer = app.timerRegistry.setTimeout(
			'caretblink',
			() => caret.classList.remove('blinking-suspended'),
			STEADY_TIME,
		);
	};

	/** In CSS pixels. The columns of a sheet may run from right to left. */
	private placeOnCanvas(): Pair {
		const { v1X, v1Y } = this.rectangle;
		const [x, y] = [v1X, v1Y].map((length) => Math.round(length / app.dpiScale));
		const isMirrored = this.map._docLayer.isTavloRTL();
		return [isMirrored ? app.activeDocument.activeLayout.frameSize.cX - x : x, y];
	}

	/** The mouse may rest over the document: what a press would do there has changed. */
	private updatePointer(): void {
		app.activeDocument?.mouseControl?.onEnginePointer();
	}

	private showOrHide(): void {
		const isAhead = this.map._debug.predictedCaretOn && RenderManager.canPredictAtCaret();
		this.caret.style.backgroundColor = isAhead ? 'red' : '';
		this.caret.classList.toggle('blinking-cursor-hidden', !this.visible || !this.windowHasFocus);
	}

	/** Where the client draws the page itself, a short move along the line glides; any other one jumps. */
	private slideAlongTheLine(): void {
		const { x1: x, y1: y, height } = this.rectangle;
		const { pX1: viewX, pY1: viewY } = app.activeDocument.activeLayout.viewedRectangle;
		const last = this.lastPlace;
		this.lastPlace = { x, y, viewX, viewY };
		const isOnLine = last?.y === y && last.viewX === viewX && last.viewY === viewY;
		if (isOnLine && last.x === x) return;
		const slides =
			isOnLine &&
			Math.abs(x - last.x) <= 2 * height &&
			RenderManager.kind() === 'slides' &&
			Cursor.slideTime > 0;
		this.container.style.transitionDuration = slides ? `${Cursor.slideTime}ms` : '';
		this.container.classList.toggle('tarnel-cursor-slides', slides);
	}

	private onWindowFocus(hasFocus: boolean): void {
		this.windowHasFocus = hasFocus;
		this.showOrHide();
	}

	/** Two pixels of the screen, whatever the browser's zoom. */
	private fitWidth(): void {
		this.caret.style.width = `${2 / window.devicePixelRatio}px`;
	}
}
