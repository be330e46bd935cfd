/** What the server finds about itself, for who looks after it. */

import { availableParallelism, totalmem } from 'node:os';
import { adminUser, serverAudit } from '../src/protocol/notices';
import type { Client } from './View';

/** The least that several people with a long document need. */
const [PROCESSORS, MEMORY] = [2, 2 ** 31];

/** For the console, in words. */
export function findingsOfAudit(): { status: string; details: string }[] {
	return [
		{
			status: 'uncontained',
			details: 'All documents are open in one process: who breaks out of one reaches the others.',
		},
		{ status: 'not_recommended', details: 'Any page on this machine may open documents here.' },
		...(hasResources()
			? []
			: [{ status: 'lowresources', details: 'The machine is small for several people.' }]),
	];
}

const hasResources = () => availableParallelism() >= PROCESSORS && totalmem() >= MEMORY;

/** `setupTime` is how long the document took to open, in milliseconds. */
export function tellOfAudit(client: Client, setupTime: number): void {
	const findings = [
		// All documents are open in this one process, and pages of any host may show them.
		{ code: 'contained', status: 'uncontained' },
		{ code: 'wopihost', status: 'not_recommended' },
		{ code: 'hardwarewarning', status: hasResources() ? 'ok' : 'lowresources' },
		{ code: 'wsurl', status: 'ok' },
		{ code: 'is_admin', status: 'ok' },
		{ code: 'info_setup_ms', status: String(Math.round(setupTime)) },
	];
	client.send(adminUser.write('true'));
	client.send(serverAudit.write(JSON.stringify({ serverAudit: findings })));
}
