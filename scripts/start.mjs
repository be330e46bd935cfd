/** `npm start`: brings everything up to date and runs the document server until Ctrl+C. */

import { spawn } from 'node:child_process';
import { buildPage, installPackages, root } from './prepare.mjs';

// Only the server gets it: packages and the build have no use for it.
const { AI_KEY } = process.env;
delete process.env.AI_KEY;

installPackages();
buildPage();

const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], {
	cwd: root,
	stdio: 'inherit',
	env: { ...process.env, ...(AI_KEY !== undefined && { AI_KEY }) },
});

let stopping = false;
for (const signal of /** @type {const} */ (['SIGINT', 'SIGTERM'])) {
	process.on(signal, () => {
		// Ctrl+C reaches the server by itself; a signal sent to this process alone doesn't.
		if (!stopping) server.kill(signal);
		stopping = true;
	});
}
server.on('exit', (code) => process.exit(stopping ? 0 : (code ?? 1)));
