/**
 * Messages that must arrive, although they come at a moment of their own: an upload may end while the
 * connection is down, or while the user is away and the server hears nothing of this page.
 */

import { app } from '../../core/app';
import type { Socket } from './Socket';

export class HeldMessages {
	private messages: string[] = [];

	constructor(private readonly socket: Socket) {}

	send(message: string): void {
		const isHeard = this.socket.connected() && !this.socket._reconnecting && app.idleHandler._active;
		if (isHeard) this.socket.sendMessage(message);
		else this.messages.push(message);
	}

	get isEmpty(): boolean {
		return !this.messages.length;
	}

	/** The connection or the user is back. */
	sendAll(): void {
		for (const message of this.messages.splice(0)) this.send(message);
	}
}
