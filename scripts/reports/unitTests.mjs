/** Writes down for `npm test` how the unit tests ended. */

import { writeFileSync } from 'node:fs';

export default class UnitTestReport {
	/**
	 * @param {readonly import('vitest/node').TestModule[]} files
	 * @param {readonly { message?: string }[]} strayErrors thrown outside any test
	 */
	onTestRunEnd(files, strayErrors) {
		let passed = 0;
		const failures = strayErrors.map(({ message }) => `outside any test: ${message}`);
		for (const file of files) {
			const failed = [...file.children.allTests('failed')];
			failures.push(...failed.map(({ fullName }) => `${file.relativeModuleId}: ${fullName}`));
			// A file can fail without any test in it: it didn't load, or its set-up threw.
			if (file.state() === 'failed' && failed.length === 0) failures.push(file.relativeModuleId);
			passed += [...file.children.allTests('passed')].length;
		}
		writeFileSync(process.env.TEST_REPORT ?? '', JSON.stringify({ passed, failures }));
	}
}
