/** A client for tests: it opens a document over a real connection, and waits for what the server says. */

import { decompress } from '@bokuweb/zstd-wasm';
import { WebSocket } from 'ws';
import { writeSocketAddress } from '../src/protocol/address';
import type { MessageForm } from '../src/protocol/forms';
import { load, PAGE_LEFT, status } from '../src/protocol/session';

interface Received {
	line: string;
	/** What a binary message carries behind its line; tiles are decompressed. */
	payload?: Uint8Array;
}

/** Previews come as PNG. */
function unpack(payload: Buffer): Uint8Array {
	return payload.toString('latin1', 1, 4) === 'PNG' ? payload : decompress(payload);
}

export class TestClient {
	private readonly received: Received[] = [];
	private wake = () => {};
	private sequence = 0;

	private constructor(private readonly socket: WebSocket) {
		socket.on('message', (data: Buffer, isBinary) => {
			const lineFeed = isBinary ? data.indexOf(10) : -1;
			const line = (lineFeed < 0 ? data : data.subarray(0, lineFeed)).toString();
			this.received.push({
				line,
				payload: lineFeed < 0 ? undefined : unpack(data.subarray(lineFeed + 1)),
			});
			this.wake();
		});
	}

	static async connect(address: string): Promise<TestClient> {
		const server = address.replace('http', 'ws');
		const socket = new WebSocket(
			writeSocketAddress({ server, document: 'samples/welcome.txt', parameters: {} }),
		);
		const client = new TestClient(socket);
		await new Promise((resolve, reject) => socket.once('open', resolve).once('error', reject));
		return client;
	}

	/** Connects, and opens a document. */
	static async open(address: string, document = 'samples/welcome.txt'): Promise<TestClient> {
		const client = await TestClient.connect(address);
		client.send(load.write({ url: document }));
		await client.next(status);
		return client;
	}

	send(message: string | Uint8Array): void {
		this.socket.send(message);
	}

	/** Sends input with the next number, and gives that number. */
	input<Fields extends { sequence?: number }>(
		form: MessageForm<Fields>,
		fields: Omit<Fields, 'sequence'>,
	): number {
		this.send(form.write({ ...fields, sequence: ++this.sequence } as Fields));
		return this.sequence;
	}

	/** The next message of a form that has not been asked for yet; what came before it is passed over. */
	async next<Fields>(
		{ prefix, read }: MessageForm<Fields>,
		accept: (fields: Fields) => boolean = () => true,
	): Promise<Fields> {
		return read((await this.take(({ line }) => line.startsWith(prefix) && accept(read(line)))).line);
	}

	/** The next message with one of these prefixes, as it came. */
	nextRaw(...prefixes: string[]): Promise<Received> {
		return this.take(({ line }) => prefixes.some((prefix) => line.startsWith(prefix)));
	}

	/** From now on all that the server sends waits on the way. */
	stopReading(): void {
		this.socket.pause();
	}

	/** Cuts the connection. */
	close(): void {
		this.socket.terminate();
	}

	/** Ends the session, as a page does that is left. */
	leave(): void {
		this.socket.close(PAGE_LEFT);
	}

	private async take(accept: (message: Received) => boolean): Promise<Received> {
		// Tests may stop the clock by which the server goes.
		const deadline = performance.now() + 20_000;
		for (;;) {
			while (this.received.length) {
				const message = this.received.shift()!;
				if (accept(message)) return message;
			}
			if (performance.now() > deadline) throw new Error('The server said nothing of the kind.');
			await new Promise<void>((resolve) => {
				this.wake = resolve;
				setTimeout(resolve, deadline - performance.now());
			});
		}
	}
}
