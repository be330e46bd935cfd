/** Says how long ago the document was saved, for the bar that shows it, and keeps that text current. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../DocumentView';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

export const lastSaved = {
	initializeModificationIndicator(this: DocumentView): void {
		this.fire('initmodificationindicator', { lastModified: this._lastmodtime });
		this.updateModificationIndicator(this._lastmodtime);
	},

	/** Takes a new time from the server; without one, only the text is made anew. */
	updateModificationIndicator(this: DocumentView, time?: string): void {
		if (time !== undefined) this._lastmodtime = time;
		app.timerRegistry.clearTimeout(this._modTimeout);
		this._modTimeout = undefined;
		const saved = this._lastmodtime ? timeOf(this._lastmodtime) : Number.NaN;
		if (!this._modIndicatorInitialized || Number.isNaN(saved)) {
			this.setLastModDateValue(undefined);
			return;
		}
		const { text, refreshIn } = describe(saved);
		this.fire('updatemodificationindicator', { lastSaved: text });
		this._modTimeout = app.timerRegistry.setTimeout(
			'lastsaved',
			() => this.updateModificationIndicator(),
			refreshIn,
		);
		this.setLastModDateValue(text);
	},

	setLastModDateValue(this: DocumentView, text: string | undefined): void {
		this._lastModDateValue = text;
	},
	getLastModDateValue(this: DocumentView): string | undefined {
		return this._lastModDateValue;
	},
};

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
