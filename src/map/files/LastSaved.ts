/** `map.lastSaved` says how long ago the document was saved, for the bar that shows it, and keeps that text current. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../DocumentView';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

export class LastSaved {
	/** As the server writes it. */
	private time?: string;
	private timer?: number;
	private hasBar = false;
	private shown?: string;

	constructor(private readonly map: DocumentView) {
		const onBar = () => {
			this.hasBar = true;
		};
		map.on('modificationindicatorinitialized', onBar, map.signal);
	}

	/** What the bar says: nothing before it stands, or before the server has told of a time. */
	get text(): string | undefined {
		return this.shown;
	}

	/** Begins to tell the bar, once the document is there. */
	begin(): void {
		this.map.fire('initmodificationindicator', { lastModified: this.time });
		this.update();
	}

	/** Takes a new time from the server; without one, only the text is made anew. */
	update(time = this.time): void {
		this.time = time;
		app.timerRegistry.clearTimeout(this.timer);
		this.timer = undefined;
		this.shown = undefined;
		const saved = time ? timeOf(time) : Number.NaN;
		if (!this.hasBar || Number.isNaN(saved)) return;
		const { text, refreshIn } = describe(saved);
		this.shown = text;
		this.map.fire('updatemodificationindicator', { lastSaved: text });
		this.timer = app.timerRegistry.setTimeout('lastsaved', () => this.update(), refreshIn);
	}
}

/** The server's time is UTC, with its fractions behind a comma. */
function timeOf(text: string): number {
	return Date.parse(text.replace(/,.*$/s, 'Z'));
}

function describe(saved: number): { text: string; refreshIn: number } {
	// The server's clock may be ahead of this one.
	const elapsed = Math.max(0, Date.now() - saved);
	const quietTime = window.minSavedMessageTimeoutSecs * SECOND;
	if (elapsed < quietTime) return { text: '', refreshIn: quietTime };
	const ago = (count: number, unit: Intl.RelativeTimeFormatUnit) =>
		new Intl.RelativeTimeFormat(String.locale, { style: 'narrow' }).format(-Math.round(count), unit);
	const label = (time: string) => `${_('Last saved:')} ${time}`;
	if (elapsed < MINUTE) return { text: label(ago(elapsed / SECOND, 'second')), refreshIn: 6 * SECOND };
	if (elapsed < HOUR) return { text: label(ago(elapsed / MINUTE, 'minute')), refreshIn: MINUTE };
	if (elapsed < DAY) return { text: label(ago(elapsed / HOUR, 'hour')), refreshIn: MINUTE };
	const date = new Date(saved).toLocaleDateString(String.locale, {
		year: 'numeric',
		month: 'short',
		day: 'numeric',
		hour: '2-digit',
		minute: '2-digit',
	});
	return { text: label(date), refreshIn: MINUTE };
}
