/**
 * `npm start`: runs the document server until it is told to end. `PORT` is 9980 unless set, 0 for a free one. `PRESET`
 * names the folder in `public/preset/` that has extensions of your own, `ADMIN_PASSWORD` opens the console, and `AI_HOSTS`
 * lists the hosts that people may name as providers of their own.
 */

import { takeProvider } from './assistant/provider';
import { startDocumentServer } from './DocumentServer';
import { log } from './log';

const port = Number(process.env.PORT || 9980);
const { ADMIN_PASSWORD: adminPassword } = process.env;

// Pictures and other answers that take a while may fail for one person. The others write on.
process.on('unhandledRejection', (failure) => {
	log(`Failed to finish an answer: ${failure instanceof Error ? failure.stack : failure}`);
});

try {
	const server = await startDocumentServer({
		port,
		preset: process.env.PRESET,
		provider: takeProvider(process.env),
		adminPassword,
		aiHosts: process.env.AI_HOSTS?.split(/[\s,]+/).filter(Boolean),
		onShutdown: () => process.kill(process.pid, 'SIGTERM'),
	});
	console.log(`Open ${server.welcomePage}`);
	console.log(`Changed texts are kept in ${server.storage}. Delete it to start afresh.`);
	const password = adminPassword
		? 'the password in ADMIN_PASSWORD'
		: `the password ${server.console.password}`;
	console.log(`Look after the server at ${server.console.page} as "admin", with ${password}.`);
	for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
		// Ctrl+C comes twice, from the terminal and from `npm start`. The second must not cut the storing short.
		process.on(signal, async () => {
			await server.stop();
			process.exit(0);
		});
	}
} catch (error) {
	const isTaken = (error as NodeJS.ErrnoException).code === 'EADDRINUSE';
	console.error(
		isTaken
			? `Port ${port} is taken: end what uses it, or set PORT to another one.`
			: (error as Error).message,
	);
	process.exitCode = 1;
}
