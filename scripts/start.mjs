/** `npm start`: brings everything up to date and runs the document server until Ctrl+C. */

import { spawn } from 'node:child_process';
import { buildPage, installPackages, root } from './prepare.mjs';

// Only the server gets them: packages and the build have no use for them.
const secrets = Object.fromEntries(
	['AI_KEY', 'ADMIN_PASSWORD'].flatMap((name) => {
		const value = process.env[name];
		delete process.env[name];
		return value === undefined ? [] : [[name, value]];
	}),
);

installPackages();
buildPage();

const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], {
	cwd: root,
	stdio: 'inherit',
	env: { ...process.env, ...secrets },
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
