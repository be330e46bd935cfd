/** The document server: for now it only serves the built page. */

import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname } from 'node:path';

const types: Record<string, string> = { '.html': 'text/html', '.js': 'text/javascript', '.css': 'text/css' };

const server = createServer(async (request, response) => {
	const { pathname } = new URL(request.url ?? '/', 'http://localhost');
	try {
		if (!pathname.startsWith('/browser/dist/')) throw new Error('not a file of the page');
		const body = await readFile(new URL(`..${pathname.slice('/browser'.length)}`, import.meta.url));
		response.writeHead(200, { 'Content-Type': types[extname(pathname)] ?? 'application/octet-stream' });
		response.end(body);
	} catch {
		response.writeHead(404).end();
	}
});

server.listen(Number(process.env.PORT ?? 9980), () => {
	console.log(`http://localhost:${(server.address() as AddressInfo).port}/browser/dist/vexa.html`);
});
