/**
 * Who may look after the server: whoever knows its password. The pages of the console ask for it, and give the browser a
 * cookie for their socket, to which not every browser sends a password.
 */

import { createHash, randomBytes, timingSafeEqual } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';

const NAME = 'admin';
const COOKIE = 'vexa-console';

const digest = (text: string) => createHash('sha256').update(text).digest();

export class ConsoleLogin {
	/** Of this run. */
	readonly password: string;
	private readonly session = randomBytes(24).toString('base64url');

	constructor(password?: string) {
		this.password = password || randomBytes(12).toString('base64url');
	}

	/** Else it has asked for the password. */
	letsIn(request: IncomingMessage, response: ServerResponse): boolean {
		const given = /^Basic (.+)$/i.exec(request.headers.authorization ?? '')?.[1] ?? '';
		const known = digest(`${NAME}:${this.password}`);
		if (!timingSafeEqual(digest(Buffer.from(given, 'base64').toString()), known)) {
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
