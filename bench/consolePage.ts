/** The page's side of the measurement of the console: the server's list comes, and as many plain rows, in turns. */

import type { OpenDocumentRecord } from '../src/protocol/console';
import { openDocuments } from '../src/protocol/console';
import { timeToPicture } from './timeToPicture';

const DOCUMENTS = 1000;
const ROUNDS = 15;
const WARM_UP = 3;

/** Connects to nothing. */
class Connection {
	static readonly OPEN = 1;
	static last: Connection;
	onmessage?: (event: { data: string }) => void;

	/**
	 * Keeps the newest connection within reach, so that measure can play the server and hand it
	 * messages.
	 */
	constructor() {
		Connection.last = this;
	}
}

/** Other people's documents each time, so that nothing of the last list could stay. */
function listOf(round: number): OpenDocumentRecord[] {
	// The ids are the same in each round, while pid and elapsed carry the number of the round, so
	// these cells differ from one list to the next.
	return Array.from({ length: DOCUMENTS }, (_, i) => ({
		...{ id: String(i), pid: round, host: 'example.org', users: [`User ${i}`], name: `Report ${i}.txt` },
		...{ memory: i, elapsed: round, idle: i, modified: true, uploaded: false },
	}));
}

/** In a table of the same look. */
function showPlainRows(body: Element, records: readonly OpenDocumentRecord[]): void {
	// Ten cells a row: one for the button, and nine for the values.
	const rows = records.map(({ host, users, pid, name, memory, elapsed, idle, modified, uploaded }) => {
		const row = document.createElement('tr');
		const button = document.createElement('button');
		button.append('✕');
		row.insertCell().append(button);
		for (const cell of [host, users[0], pid, name, memory, elapsed, idle, modified, uploaded]) {
			row.insertCell().append(String(cell));
		}
		return row;
	});
	// The rows are built outside the document and go in at one stroke, in place of whatever the
	// body held.
	body.replaceChildren(...rows);
}

export async function measure(): Promise<number> {
	// Has to happen before the console starts, or it would open a real connection. That is also
	// why Overview is imported here and not at the top.
	Object.assign(window, { WebSocket: Connection });
	const { Overview } = await import('../src/pages/admin/Overview');
	Overview('localhost');
	const consoleRows = document.getElementById('doclist')!;
	const table = document.createElement('table');
	table.append(document.createElement('tbody'));
	document.querySelector('main')!.append(table);
	const ratios: number[] = [];
	for (let round = -WARM_UP; round < ROUNDS; round++) {
		const records = listOf(round);
		// The message is written before the clock starts. Reading it counts for the client, while
		// the bare side gets the records as they are.
		const data = openDocuments.write(records);
		const client = await timeToPicture(() => Connection.last.onmessage!({ data }));
		// Without the full list in the table the ratio would compare unlike work, so the
		// measurement fails instead of giving a number.
		if (consoleRows.childElementCount !== DOCUMENTS) throw new Error('The console shows another list.');
		// Each table is emptied before the other is filled, so the page holds the rows of only one
		// of them while the clock runs.
		consoleRows.replaceChildren();
		const bare = await timeToPicture(() => showPlainRows(table.tBodies[0], records));
		table.tBodies[0].replaceChildren();
		if (round >= 0) ratios.push(client / bare);
	}
	return ratios.toSorted((a, b) => a - b)[ROUNDS >> 1];
}
