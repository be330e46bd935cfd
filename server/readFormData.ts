/** Forms with files in them. */

import type { IncomingMessage } from 'node:http';

const LARGEST_FILE = 50_000_000;

/** Ends a request with this status. */
export class Refusal extends Error {
	constructor(readonly status: number) {
		super(`status ${status}`);
	}
}

export async function readFormData(request: IncomingMessage, largest = LARGEST_FILE): Promise<FormData> {
	const chunks: Buffer[] = [];
	let size = 0;
	// Read to the end even when it is too much: browsers don't hear an answer before they have sent everything.
	for await (const chunk of request) {
		size += chunk.length;
		if (size <= largest) chunks.push(chunk);
	}
	if (size > largest) throw new Refusal(413);
	const headers = { 'Content-Type': request.headers['content-type'] ?? '' };
	return new Response(Buffer.concat(chunks), { headers }).formData().catch(() => {
		throw new Refusal(400);
	});
}
