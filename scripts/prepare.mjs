/**
 * Brings packages and the built page up to date, and does nothing when they are. `npm start` and `npm test`
 * call it on a fresh clone, so it uses nothing but Node.
 */

import { spawnSync } from 'node:child_process';
import { existsSync, lstatSync, readdirSync, renameSync, rmSync, statSync, utimesSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));

/** What the built page is made from. */
const sources = [
	'src',
	'public',
	'icons',
	'l10n',
	'pages',
	'vexa.html',
	'vite.config.ts',
	'tsconfig.json',
	'package-lock.json',
];

/**
 * When the newest of these files, or of the files below these folders, was written; 0 when there is none.
 * @param {string[]} paths
 * @returns {number}
 */
function newest(paths) {
	let time = 0;
	for (const path of paths) {
		const entry = statSync(path, { throwIfNoEntry: false });
		if (!entry) continue;
		// A folder's own time counts too: it tells of files that were removed.
		time = Math.max(time, entry.mtimeMs);
		if (entry.isDirectory()) time = Math.max(time, newest(readdirSync(path).map((name) => join(path, name))));
	}
	return time;
}

/**
 * Runs a command in the project's folder and ends this process when it fails.
 * @param {string} command
 * @param {string[]} args
 */
function run(command, args) {
	// npm is a script under Windows, which only a shell starts.
	const shell = process.platform === 'win32' && command === 'npm';
	const { status, error } = spawnSync(command, args, { cwd: root, stdio: 'inherit', shell });
	if (error) console.error(`${command}: ${error.message}`);
	if (status !== 0) process.exit(status || 1);
}

export function installPackages() {
	// A linked folder belongs to another checkout, and npm would empty it there.
	if (lstatSync(join(root, 'node_modules'), { throwIfNoEntry: false })?.isSymbolicLink()) return;
	// npm writes this file at the end of each install.
	const installed = newest([join(root, 'node_modules/.package-lock.json')]);
	if (installed >= newest([join(root, 'package-lock.json')])) return;
	console.log('Installing packages …');
	run('npm', ['ci', '--include=dev', '--no-audit', '--no-fund', '--loglevel=error']);
}

export function buildPage() {
	const dist = join(root, 'dist');
	const changed = newest(sources.map((name) => join(root, name)));
	// Vite by itself builds only the editor.
	const built = Math.min(...['vexa.html', 'documents.html'].map((name) => newest([join(dist, name)])));
	// What is there may have been built without the languages that are being written.
	if (built > changed && !process.env.VITE_BEGUN_LANGUAGES) return;
	console.log('Building the page …');
	const started = new Date();
	// Built aside and then moved: a running server never serves half a build, and two starts can build at once.
	const fresh = join(root, `.vite/dist-${process.pid}`);
	const vite = join(root, 'node_modules/vite/bin/vite.js');
	run(process.execPath, [vite, 'build', '--outDir', fresh, '--logLevel', 'warn', '--bypass-lock']);
	const pages = ['--config', join(root, 'pages/vite.config.ts'), '--outDir', fresh];
	run(process.execPath, [vite, 'build', join(root, 'pages'), ...pages, '--logLevel', 'warn']);
	// What was saved while the build ran may have missed it, and must count as newer.
	utimesSync(join(fresh, 'vexa.html'), started, started);
	try {
		rmSync(dist, { recursive: true, force: true });
		renameSync(fresh, dist);
	} catch (error) {
		if (!existsSync(dist)) throw error;
		// Another start has just put its own build there.
		rmSync(fresh, { recursive: true, force: true });
	}
}
