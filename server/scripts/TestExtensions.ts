/** A document server of a test, with extensions of its own. */

import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import {
	consoleMessage,
	type ExtensionCall,
	extensionCall,
	scriptResult,
} from '../../src/protocol/extensions';
import { type DocumentServer, startDocumentServer } from '../DocumentServer';
import type { TestClient } from '../TestClient';

export class TestExtensions {
	private constructor(
		private readonly client: string,
		readonly server: DocumentServer,
	) {}

	/** The files of the client, by their paths. */
	static async start(files: Record<string, string>, preset?: string): Promise<TestExtensions> {
		const client = mkdtempSync(join(tmpdir(), 'vexa-client-'));
		for (const [name, content] of Object.entries(files)) {
			mkdirSync(dirname(join(client, name)), { recursive: true });
			writeFileSync(join(client, name), content);
		}
		return new TestExtensions(client, await startDocumentServer({ port: 0, client, preset }));
	}

	async end(): Promise<void> {
		await this.server.stop();
		rmSync(this.client, { recursive: true });
	}
}

let calls = 0;

/** Gives the id of the call. */
export function call(client: TestClient, name: string, more: Partial<ExtensionCall> = {}): string {
	const callId = `call-${++calls}`;
	const plain = { extensionId: 'notes', kind: 'remote', proxyId: null, args: [] } as const;
	client.send(extensionCall.write({ ...plain, callId, name, ...more }));
	return callId;
}

/** Gives what it has returned, or the message of what it has thrown. */
export async function resultOf(client: TestClient, callId: string): Promise<unknown> {
	const { ok, err } = await client.next(scriptResult, ({ id }) => id === callId);
	return typeof err === 'object' ? err.message : (err ?? ok);
}

export async function saidBy(client: TestClient): Promise<string> {
	return (await client.next(consoleMessage)).text;
}
