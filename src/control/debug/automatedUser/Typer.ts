/** Types the same text again and again. */

import { app } from '../../../core/app';
import { typeLetter } from './input';

/**
 * The closing line break is sent as Return, so each round ends its paragraph.
 */
const TEXT =
	'Lorem ipsum dolor sit amet, consectetur adipiscing elit, sed do eiusmod tempor incididunt ut labore et dolore magna aliqua.\n';
/** Milliseconds. */
const PACE = 50;

export class Typer {
	private typed = 0;
	private readonly timer = app.timerRegistry.setInterval('typer', () => this.type(), PACE);

	constructor() {
		// The interval first fires after `PACE`, so the first letter is typed here.
		this.type();
	}

	private type(): void {
		// `typed` only grows; the remainder leads back to the first letter after the last.
		typeLetter(TEXT[this.typed++ % TEXT.length]);
	}

	stop(): void {
		app.timerRegistry.clearInterval(this.timer);
	}
}
