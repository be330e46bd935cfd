/** How long the server takes to answer. Answers come in the order of the pings. */

import { app } from '../../../core/app';
import { ping } from '../../../protocol/session';
import type { DebugManager } from '../DebugManager';
import { Timings } from './Timings';

const PERIOD = 2000;

export class Ping {
	/** When those were sent that have no answer yet. */
	private sent: number[] = [];
	private readonly timings = new Timings();
	private readonly timer = app.timerRegistry.setInterval('ping', () => this.send(), PERIOD);
	private readonly lifetime = new AbortController();

	constructor(private readonly debug: DebugManager) {
		// What was on its way then is never answered.
		const forget = () => {
			this.sent = [];
		};
		debug._map.on(
			'statusindicator',
			({ statusType }) => statusType === 'reconnected' && forget(),
			this.lifetime.signal,
		);
		this.send();
	}

	private send(): void {
		// While the user is away, the connection sends no pings: nobody may wait for their answers.
		if (!app.idleHandler._active || !app.socket.connected()) {
			this.sent = [];
			return;
		}
		this.sent.push(Date.now());
		app.socket.sendMessage(ping);
	}

	/** The server has answered with the number of tiles that it has drawn. */
	answered(tiles: string): void {
		this.debug.setOverlayMessage('rendercount', `Server rendered tiles: ${tiles}`);
		const sent = this.sent.shift();
		if (sent === undefined) return;
		this.debug.setOverlayMessage('ping', `Server ping time: ${this.timings.add(Date.now() - sent)}`);
	}

	end(): void {
		app.timerRegistry.clearInterval(this.timer);
		this.lifetime.abort();
		this.debug.clearOverlayMessage('rendercount');
		this.debug.clearOverlayMessage('ping');
	}
}
