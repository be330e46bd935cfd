/** The way to the server. It comes back by itself when the line breaks, or the server has started again. */

import { console } from '../../core/console';
import { CONSOLE_PATH, statistics, subscribe } from '../../protocol/console';
import { leadingWord, type MessageForm } from '../../protocol/forms';

/** Milliseconds. */
const RETRY_DELAY = 2000;

export class AdminSocketBase {
	private socket?: WebSocket;
	private readonly handlers = new Map<string, (line: string) => void>();

	/** `host` is "localhost:9980". */
	constructor(private readonly host: string) {}

	on<Content>(form: MessageForm<Content>, handle: (content: Content) => void): void {
		this.handlers.set(leadingWord(form.prefix), (line) => handle(form.read(line)));
	}

	connect(): void {
		const scheme = location.protocol === 'https:' ? 'wss' : 'ws';
		const socket = new WebSocket(`${scheme}://${this.host}${CONSOLE_PATH}`);
		this.socket = socket;
		socket.onopen = () => this.onSocketOpen();
		socket.onclose = () => {
			document.body.classList.add('disconnected');
			setTimeout(() => this.reconnect(), RETRY_DELAY);
		};
		socket.onmessage = ({ data }) => {
			try {
				this.handlers.get(leadingWord(String(data)))?.(String(data));
			} catch (error) {
				console.error('The server has said what makes no sense:', error);
			}
		};
	}

	/** A server that has started anew lets nobody in before it has seen the password, which the browser knows. */
	private async reconnect(): Promise<void> {
		const answer = await fetch(location.href, { method: 'HEAD' }).catch(() => undefined);
		// Then it is another one. Who reloads the page is asked for it.
		if (answer?.status !== 401) this.connect();
	}

	protected onSocketOpen(): void {
		document.body.classList.remove('disconnected');
	}

	/** Gives whether there is a line. */
	send(line: string): boolean {
		const isOpen = this.socket?.readyState === WebSocket.OPEN;
		if (isOpen) this.socket!.send(line);
		return isOpen;
	}
}

/** Asks for the same whenever it is connected. */
export class AdminSocket extends AdminSocketBase {
	constructor(
		host: string,
		private readonly questions: readonly string[],
	) {
		super(host);
	}

	protected override onSocketOpen(): void {
		super.onSocketOpen();
		for (const line of this.questions) this.send(line);
	}
}

export class AdminStatsSocket extends AdminSocketBase {
	protected override onSocketOpen(): void {
		super.onSocketOpen();
		const [memory, cpu, ...activity] = statistics;
		this.send(subscribe.write([memory, cpu, ...activity, 'settings'].join(' ')));
		for (const line of ['settings', ...activity, memory, cpu]) this.send(line);
	}
}
