/**
 * Finds the Chromium that the tests run in: CHROMIUM_PATH, else the first one on the PATH. Under Debian as
 * root it can install one. Plain JavaScript, as the test command runs it before any package is there.
 */

import { spawnSync } from 'node:child_process';
import { accessSync, constants, existsSync, statSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

const isRoot = process.getuid?.() === 0;

/**
 * What the tests have no use for. Each window loads two pages for its address bar, which took a sixth of a test run's time.
 * The others are those that Playwright turns off: a later list takes the place of an earlier one.
 */
const unusedFeatures = [
	'WebUIOmniboxPopup',
	'WebUIOmniboxAimPopup',
	'AvoidUnnecessaryBeforeUnloadCheckSync',
	'DestroyProfileOnBrowserClose',
	'HttpsUpgrades',
	'HttpsFirstBalancedModeAutoEnable',
	'LensOverlay',
	'MediaRouter',
	'PaintHolding',
	'SuppressFullscreenFromUnfocusedView',
	'ThirdPartyStoragePartitioning',
	'AvoidCorsURLLoaderRestartOnRedirect',
	'OptimizationHints',
	'NetworkTimeServiceQuerying',
	'AimEnabled',
	'PreconnectToSearch',
];

/**
 * Needs neither a network nor a graphics card. Only WebGL goes through SwiftShader, which imitates such a card: to
 * put whole pages together with it took a quarter of a test run's time.
 */
export const chromiumArgs = [
	'--disable-quic',
	'--disable-background-networking',
	'--disable-gpu',
	'--enable-unsafe-swiftshader',
	`--disable-features=${unusedFeatures.join()}`,
];

/** Chromium refuses to start its sandbox as root; everyone else keeps it. */
export const chromiumSandbox = !isRoot;

/** @param {string} path */
function isProgram(path) {
	try {
		accessSync(path, constants.X_OK);
		return statSync(path).isFile();
	} catch {
		return false;
	}
}

/**
 * The full path of Chromium, or undefined when there is none.
 * @returns {string | undefined}
 */
export function findChromium() {
	const chosen = process.env.CHROMIUM_PATH;
	if (chosen) {
		if (!isProgram(chosen)) throw new Error(`CHROMIUM_PATH names no program: ${chosen}`);
		return chosen;
	}
	const folders = (process.env.PATH ?? '').split(delimiter).filter(Boolean);
	return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(isProgram);
}

/**
 * The full path of Chromium, installed first where that can be done without asking.
 * @returns {string}
 */
export function ensureChromium() {
	const found = findChromium();
	if (found) return found;
	if (isRoot && existsSync('/etc/debian_version')) {
		console.log('Installing Chromium for the tests …');
		const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
		for (const args of [['update'], ['install', '-y', '--no-install-recommends', 'chromium']]) {
			spawnSync('apt-get', ['-qq', ...args], { env, stdio: ['ignore', 'ignore', 'inherit'] });
		}
		const installed = findChromium();
		if (installed) return installed;
	}
	throw new Error('The tests need Chromium: install the package "chromium", or set CHROMIUM_PATH to one.');
}
