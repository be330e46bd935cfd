/** Outlines what goes out of date in the document, and measures how long that takes after a key. */

import { InvalidationRectangleSection } from '../../../canvas/sections/pages/InvalidationRectangleSection';
import { app } from '../../../core/app';
import type { DebugManager } from '../DebugManager';
import { Timings } from './Timings';

const MOST_SHOWN = 5;
/** Milliseconds after which a change is no answer to a key any more. */
const LONGEST_ANSWER = 1000;

export class TileInvalidations {
	/** The last ones, numbered from 0. */
	private messages: { id: number; text: string }[] = [];
	private nextId = 0;
	/** When the keys were pressed that nothing has answered yet. */
	private keys: number[] = [];
	private readonly timings = new Timings();

	constructor(private readonly debug: DebugManager) {}

	keyPressed(): void {
		this.keys.push(Date.now());
	}

	/** The rectangle, in twips, has changed in the part on the screen. */
	add([x, y, width, height]: readonly number[], message: string): void {
		this.messages = [{ id: this.nextId++, text: message }, ...this.messages.slice(0, MOST_SHOWN - 1)];
		const sign = app.map._docLayer.isTavloRTL() ? -1 : 1;
		const scale = app.twipsToPixels;
		InvalidationRectangleSection.setRectangle(
			x * sign * scale,
			y * scale,
			width * sign * scale,
			height * scale,
		);

		const now = Date.now();
		this.keys = this.keys.filter((pressed) => now - pressed <= LONGEST_ANSWER);
		const pressed = this.keys.shift();
		if (pressed === undefined) return;
		const text = `Tile invalidation time: ${this.timings.add(now - pressed)}`;
		this.debug.setOverlayMessage('tileInvalidationTime', text);
	}

	/** The last one made something in view out of date. */
	show(): void {
		const lines = this.messages.map(({ id, text }) => `${id}: ${text}\n`);
		this.debug.setOverlayMessage('tileInvalidationMessages', lines.join(''));
	}

	end(): void {
		this.debug.clearOverlayMessage('tileInvalidationMessages');
		this.debug.clearOverlayMessage('tileInvalidationTime');
		app.sectionContainer.requestReDraw();
	}
}
