/** The document server of a test, with a storage of its own. Ending it cuts the connections of all clients. */

import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type DocumentServer, startDocumentServer } from './DocumentServer';
import type { OpenDocument } from './OpenDocument';

export class TestServer {
	private constructor(
		readonly storage: string,
		private running: DocumentServer,
	) {}

	/** The texts take the places of samples, by their names. */
	static async start(texts: Record<string, string> = {}): Promise<TestServer> {
		const storage = mkdtempSync(join(tmpdir(), 'vexa-test-'));
		for (const [name, text] of Object.entries(texts)) writeFileSync(join(storage, name), text);
		return new TestServer(storage, await startDocumentServer({ port: 0, storage }));
	}

	get address(): string {
		return this.running.address;
	}

	get port(): number {
		return this.running.port;
	}

	get console(): DocumentServer['console'] {
		return this.running.console;
	}

	/** For changes by hand. */
	documentAt(address: string): OpenDocument {
		return this.running.documentAt(address);
	}

	store(): void {
		this.running.store();
	}

	/** What is stored of a document. */
	read(name: string): string {
		return readFileSync(join(this.storage, name), 'utf8');
	}

	/** `meanwhile` is done while there is none. */
	async restart(meanwhile = () => {}): Promise<void> {
		const { port, storage } = this.running;
		await this.running.stop();
		meanwhile();
		this.running = await startDocumentServer({ port, storage });
	}

	async end(): Promise<void> {
		await this.running.stop();
		rmSync(this.storage, { recursive: true, force: true });
	}
}
