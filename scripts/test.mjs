/**
 * `npm test`: brings packages, Chromium and the built page up to date, runs the unit tests and then the
 * whole-page flows, and ends with one line that sums up both.
 */

import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { ensureChromium } from './chromium.mjs';
import { buildPage, installPackages, root } from './prepare.mjs';

/** @typedef {{ passed: number, failed: number }} Counts */

/** For the reports, and for whatever tests and browsers leave behind. */
const folder = mkdtempSync(join(tmpdir(), 'vexa-tests-'));
const total = { passed: 0, failed: 0 };

process.on('exit', (code) => {
	rmSync(folder, { recursive: true, force: true });
	// Whatever ended this early, a failed build for one, is a failure too.
	if (code !== 0 && total.failed === 0) total.failed = 1;
	console.log(`\n${total.passed} passed, ${total.failed} failed`);
});

/**
 * Runs one test runner and adds what its report says to the total.
 * @param {string} name
 * @param {string[]} args the runner's script and its arguments
 * @param {string} file where it writes its report
 * @param {(report: any) => Counts} count
 */
function runTests(name, args, file, count) {
	const env = { ...process.env, TMPDIR: folder, TEMP: folder, PLAYWRIGHT_JSON_OUTPUT_FILE: file };
	const { status } = spawnSync(process.execPath, args, { cwd: root, stdio: 'inherit', env });
	let counts = { passed: 0, failed: 0 };
	try {
		counts = count(JSON.parse(readFileSync(file, 'utf8')));
	} catch (error) {
		console.error(`${name} left no report: ${error instanceof Error ? error.message : error}`);
	}
	if (counts.failed === 0 && (status !== 0 || counts.passed === 0)) {
		console.error(status === 0 ? `${name} ran no test.` : `${name} ended with an error.`);
		counts.failed = 1;
	}
	total.passed += counts.passed;
	total.failed += counts.failed;
}

/** @param {{ testResults: { status: string, assertionResults: { status: string }[] }[] }} report */
function countUnitTests({ testResults }) {
	const counts = { passed: 0, failed: 0 };
	for (const file of testResults) {
		const failed = file.assertionResults.filter(({ status }) => status === 'failed').length;
		// A file can fail without any test in it: it didn't load, or its set-up threw.
		counts.failed += failed || (file.status === 'failed' ? 1 : 0);
		counts.passed += file.assertionResults.filter(({ status }) => status === 'passed').length;
	}
	return counts;
}

/** @param {{ stats: { expected: number, unexpected: number, flaky: number }, errors: unknown[] }} report */
function countPageTests({ stats, errors }) {
	return { passed: stats.expected + stats.flaky, failed: stats.unexpected + errors.length };
}

try {
	installPackages();
	ensureChromium();
	buildPage();
} catch (error) {
	console.error(error instanceof Error ? error.message : error);
	process.exit(1);
}

const unitReport = join(folder, 'unit.json');
const vitest = ['node_modules/vitest/vitest.mjs', 'run', '--reporter=default', '--reporter=json'];
runTests('Vitest', [...vitest, `--outputFile.json=${unitReport}`], unitReport, countUnitTests);

const pageReport = join(folder, 'pages.json');
const playwright = ['node_modules/@playwright/test/cli.js', 'test', '--reporter=list,json'];
runTests('Playwright', playwright, pageReport, countPageTests);

process.exitCode = total.failed > 0 ? 1 : 0;
