/**
 * The mouse on a picture that the engine has painted. Whoever clicks has only clicked: a press is reported once it
 * lasts, or the mouse moves.
 */

import { app } from '../../../core/app';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import type { DrawingAreaContainer } from './drawingArea';
import { LightDrag, type Place } from './scenePreview';

/** Milliseconds. */
const LONG_PRESS = 200;

export class MouseReports {
	/** The press that hasn't been reported yet. */
	private press?: MouseEvent;
	private timer?: number;
	/** What follows is no click. */
	private wasPressSent = false;
	private following = new AbortController();

	constructor(
		private readonly container: DrawingAreaContainer,
		private readonly builder: JSDialogBuilder,
	) {
		container.addEventListener('mousedown', (event) => this.onPress(event));
		container.addEventListener('click', (event) => {
			if (!this.wasPressSent) this.report('click', event);
			this.wasPressSent = false;
		});
		container.addEventListener('dblclick', (event) => this.report('dblclick', event));
	}

	private onPress(event: MouseEvent): void {
		if (event.button !== 0) return;
		this.wasPressSent = false;
		this.following.abort();
		this.following = new AbortController();
		const { signal } = this.following;
		// The picture may be left.
		const page = this.container.ownerDocument;

		const place = this.placeOf(event);
		const drag = place && LightDrag.begin(this.container.getCurrent(), place);
		if (drag) {
			page.addEventListener('mousemove', (move) => this.onDrag(drag, move), { signal });
			page.addEventListener('mouseup', (release) => this.onDrop(drag, release), { signal });
			return;
		}
		this.press = event;
		this.timer = app.timerRegistry.setTimeout('press on a picture', () => this.sendPress(), LONG_PRESS);
		page.addEventListener('mousemove', (move) => this.onMove(move), { signal });
		page.addEventListener('mouseup', (release) => this.onRelease(release), { signal });
	}

	private onMove(event: MouseEvent): void {
		const { press } = this;
		// Browsers report a move that is none when something changes below the mouse.
		if (press?.clientX === event.clientX && press.clientY === event.clientY) return;
		this.sendPress();
		this.report('mousemove', event);
	}

	private onRelease(event: MouseEvent): void {
		if (event.button !== 0) return;
		this.following.abort();
		this.dropPress();
		this.report('mouseup', event);
	}

	private onDrag(drag: LightDrag, event: MouseEvent): void {
		const place = this.placeOf(event);
		if (place) drag.moveTo(this.container.getCurrent(), place);
	}

	private onDrop(drag: LightDrag, event: MouseEvent): void {
		if (event.button !== 0) return;
		this.following.abort();
		this.onDrag(drag, event);
		const dragged = drag.end();
		if (!dragged) return;
		this.wasPressSent = true;
		this.reportAt('mousedown', dragged.press);
		this.reportAt('mousemove', dragged.release);
		this.reportAt('mouseup', dragged.release);
	}

	private sendPress(): void {
		const { press } = this;
		if (!press) return;
		this.dropPress();
		this.wasPressSent = true;
		this.report('mousedown', press);
	}

	private dropPress(): void {
		app.timerRegistry.clearTimeout(this.timer);
		this.press = undefined;
	}

	/** The place is said in parts of the picture, however large it shows. */
	private report(event: string, mouse: MouseEvent): void {
		const place = this.placeOf(mouse);
		if (place) this.reportAt(event, place);
	}

	private reportAt(event: string, { x, y }: Place): void {
		this.builder.callback('drawingarea', event, this.container.getCurrent(), `${x};${y}`, this.builder);
	}

	/** Nothing where it counts for nothing. */
	private placeOf({ clientX, clientY }: MouseEvent): Place | undefined {
		const area = this.container.getCurrent();
		const { left, top, width, height } = area.querySelector('img')!.getBoundingClientRect();
		if (!width || !height || area.hasAttribute('disabled')) return undefined;
		return { x: (clientX - left) / width, y: (clientY - top) / height };
	}
}
