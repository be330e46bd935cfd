/**
 * The mouse on a picture that the engine has painted. Whoever clicks has only clicked: a press is reported once it
 * lasts, or the mouse moves.
 */

import { app } from '../../../core/app';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import type { DrawingAreaContainer } from './drawingArea';

/** Milliseconds. */
const LONG_PRESS = 200;

export class MouseReports {
	/** It hasn't been reported yet. */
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
		this.press = event;
		this.timer = app.timerRegistry.setTimeout('press on a picture', () => this.sendPress(), LONG_PRESS);

		this.following.abort();
		this.following = new AbortController();
		const { signal } = this.following;
		// The picture may be left.
		const page = this.container.ownerDocument;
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
	private report(event: string, { clientX, clientY }: MouseEvent): void {
		const area = this.container.getCurrent();
		const { left, top, width, height } = area.querySelector('img')!.getBoundingClientRect();
		if (!width || !height || area.hasAttribute('disabled')) return;
		const position = `${(clientX - left) / width};${(clientY - top) / height}`;
		this.builder.callback('drawingarea', event, area, position, this.builder);
	}
}
