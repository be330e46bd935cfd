/** The token that opens the document at its host: a warning before it expires, and its successor. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { accessToken } from '../../protocol/session';
import { showLastingNotice } from '../lastingNotice';
import type { Socket } from './Socket';

/** Milliseconds before the end at which the user is warned. */
const WARNING_TIME = 900_000;
/** Timers with a longer wait fire at once. */
const LONGEST_TIMER = 2 ** 31 - 1;

export const accessTokens = {
	/** The host has a new token; `expiry` is in milliseconds since the epoch. */
	replaceAccessToken(this: Socket, token: string, expiry: number): void {
		const ttl = Number.isFinite(expiry) ? String(expiry) : '0';
		const { docParams } = this._map.options;
		docParams.access_token = token;
		docParams.access_token_ttl = ttl;
		window.accessToken = token;
		window.accessTokenTTL = ttl;
		this.sendMessage(accessToken.write({ token, ttl }));
		this._map.uiManager.closeSnackbarWithLabel(expiryWarning);
		this.resetTokenExpiryTimer();
	},

	/** Warns a quarter of an hour before the token expires, or, when less is left, after most of that. */
	resetTokenExpiryTimer(this: Socket): void {
		app.timerRegistry.clearTimeout(this._accessTokenExpireTimeout);
		this._accessTokenExpireTimeout = undefined;
		const { access_token: token, access_token_ttl: ttl } = this._map.options.docParams;
		const expiry = Number.parseInt(ttl ?? '', 10);
		if (!token || !expiry) return;
		const rest = expiry - Date.now();
		this._warnOfExpiryAt(Date.now() + (rest > WARNING_TIME ? rest - WARNING_TIME : rest * 0.75));
	},

	_warnOfExpiryAt(this: Socket, time: number): void {
		const wait = time - Date.now();
		this._accessTokenExpireTimeout = app.timerRegistry.setTimeout(
			'tokenexpiry',
			() => {
				if (wait > LONGEST_TIMER) this._warnOfExpiryAt(time);
				else showLastingNotice(expiryWarning);
			},
			Math.min(Math.max(0, wait), LONGEST_TIMER),
		);
	},
};

const expiryWarning = _(
	'Your session will expire soon. Please save your document and open it again from where you opened it.',
);
