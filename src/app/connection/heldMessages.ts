/**
 * Messages that must arrive, although they come at a moment of their own: an upload may end while the
 * connection is down, or while the user is away and the server hears nothing of this page.
 */

import { app } from '../../core/app';
import type { Socket } from './Socket';

export const heldMessages = {
	sendWhenHeard(this: Socket, message: string): void {
		if (this.connected() && !this._reconnecting && app.idleHandler._active) app.socket.sendMessage(message);
		else this._heldMessages.push(message);
	},

	_sendHeldMessages(this: Socket): void {
		for (const message of this._heldMessages.splice(0)) this.sendWhenHeard(message);
	},
};
