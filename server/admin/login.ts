/**
 * Who may look after the server: whoever knows its password. The pages of the console ask for it, and give the browser a
 * cookie for their socket, to which not every browser sends a password.
 */

import { createHash, randomBytes, timingSafeEqual } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';

const NAME = 'admin';
const COOKIE = 'vexa-console';

/** Milliseconds after a wrong password in which no other one is looked at, or a program would soon guess a short one. */
const PAUSE = 500;

const digest = (text: string) => createHash('sha256').update(text).digest();

export class ConsoleLogin {
	/** Of this run. */
	readonly password: string;
	private readonly session = randomBytes(24).toString('base64url');
	private closedUntil = 0;

	constructor(password?: string) {
		this.password = password || randomBytes(12).toString('base64url');
	}

	/** Else it has asked for the password. */
	letsIn(request: IncomingMessage, response: ServerResponse): boolean {
		const given = /^Basic (.+)$/i.exec(request.headers.authorization ?? '')?.[1] ?? '';
		if (given && Date.now() < this.closedUntil) {
			response.writeHead(429).end();
			return false;
		}
		const known = digest(`${NAME}:${this.password}`);
		if (!timingSafeEqual(digest(Buffer.from(given, 'base64').toString()), known)) {
			if (given) this.closedUntil = Date.now() + PAUSE;
			response.writeHead(401, { 'WWW-Authenticate': 'Basic realm="Vexa", charset="UTF-8"' }).end();
			return false;
		}
		response.setHeader('Set-Cookie', `${COOKIE}=${this.session}; HttpOnly; SameSite=Strict; Path=/`);
		return true;
	}

	isKnown({ headers: { cookie = '' } }: IncomingMessage): boolean {
		const given = new RegExp(`(?:^|; )${COOKIE}=([^;]*)`).exec(cookie)?.[1] ?? '';
		return timingSafeEqual(digest(given), digest(this.session));
	}
}
