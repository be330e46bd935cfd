/** How long the page is busy with a key or a press, before it can do anything else. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { DebugManager } from '../DebugManager';

/** Milliseconds. A slow one is shown for a while, unless there is a slower one. */
const SLOW = 50;
const VERY_SLOW = 250;
const SHOWN = 3000;

export class EventDelayWatch {
	private timer?: number;
	private last = 0;
	private shownAt = 0;

	constructor(private readonly debug: DebugManager) {}

	/** Called as the page begins with an event. */
	timeEventDelay(): void {
		if (this.timer !== undefined) return;
		const start = performance.now();
		this.timer = app.timerRegistry.setTimeout('eventdelay', () => {
			this.timer = undefined;
			this.reportEventDelay(performance.now() - start);
		});
	}

	reportEventDelay(delay: number): void {
		// Timers of a hidden page are late by themselves.
		if (document.hidden) return;
		const now = performance.now();
		if (this.last >= SLOW && delay <= this.last && now - this.shownAt <= SHOWN) return;
		this.last = delay;
		this.shownAt = now;
		this.debug.setOverlayMessage('top-eventDelayTime', `Event handling delay: ${Math.ceil(delay)}ms`);
		if (delay <= VERY_SLOW) return;
		const text = _('Event handling has been delayed for an unexpectedly long time: {0}ms');
		app.map.uiManager.showInfoModal('event-delay-alert', '', text.replace('{0}', String(delay)), '', _('OK'));
	}

	end(): void {
		app.timerRegistry.clearTimeout(this.timer);
		this.debug.clearOverlayMessage('top-eventDelayTime');
	}
}
