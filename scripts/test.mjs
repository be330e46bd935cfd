/**
 * `npm test`: brings packages, Chromium and the built page up to date, runs the unit tests and then the
 * whole-page flows, and ends with what failed and one line that sums up both.
 */

import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { ensureChromium } from './chromium.mjs';
import { buildPage, installPackages, root } from './prepare.mjs';

/** For the reports, and for whatever tests and browsers leave behind. */
const folder = mkdtempSync(join(tmpdir(), 'vexa-tests-'));
let passed = 0;
/** @type {string[]} */
const failures = [];

process.on('exit', (code) => {
	rmSync(folder, { recursive: true, force: true });
	// Whatever ended this early, a failed build for one, is a failure too.
	if (code !== 0 && failures.length === 0) failures.push('the preparation of the tests');
	for (const failure of failures) console.log(`\nFAILED ${failure}`);
	console.log(`\n${passed} passed, ${failures.length} failed`);
});

/**
 * Runs one test runner and adds what its report says.
 * @param {string} name
 * @param {string[]} args the runner's script and its arguments; one of scripts/reports/ is among them
 */
function runTests(name, args) {
	const file = join(folder, `${name}.json`);
	const env = { ...process.env, TMPDIR: folder, TEMP: folder, TEST_REPORT: file };
	const { status } = spawnSync(process.execPath, args, { cwd: root, stdio: 'inherit', env });
	/** @type {{ passed: number, failures: string[] }} */
	let report = { passed: 0, failures: [] };
	try {
		report = JSON.parse(readFileSync(file, 'utf8'));
	} catch (error) {
		console.error(`${name} left no report: ${error instanceof Error ? error.message : error}`);
	}
	if (report.failures.length === 0 && (status !== 0 || report.passed === 0)) {
		report.failures.push(status === 0 ? `${name} ran no test` : `${name} ended with an error`);
	}
	passed += report.passed;
	failures.push(...report.failures);
}

try {
	installPackages();
	ensureChromium();
	buildPage();
} catch (error) {
	console.error(error instanceof Error ? error.message : error);
	process.exit(1);
}

const unitTests = '--reporter=./scripts/reports/unitTests.mjs';
runTests('Vitest', ['node_modules/vitest/vitest.mjs', 'run', '--reporter=default', unitTests]);
runTests('Playwright', [
	'node_modules/@playwright/test/cli.js',
	'test',
	'--reporter=list,./scripts/reports/flows.mjs',
]);

process.exitCode = failures.length > 0 ? 1 : 0;
