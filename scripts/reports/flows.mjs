/** Writes down for `npm test` how the whole-page flows ended. */

import { writeFileSync } from 'node:fs';

export default class FlowReport {
	/** @type {import('@playwright/test/reporter').Suite | undefined} */
	flows;
	/** @type {string[]} */
	strayErrors = [];

	/**
	 * @param {unknown} _config
	 * @param {import('@playwright/test/reporter').Suite} flows
	 */
	onBegin(_config, flows) {
		this.flows = flows;
	}

	/** @param {import('@playwright/test/reporter').TestError} error */
	onError({ message }) {
		this.strayErrors.push(`outside any flow: ${message}`);
	}

	onEnd() {
		const flows = this.flows?.allTests() ?? [];
		const failed = flows.filter((flow) => flow.outcome() === 'unexpected');
		const failures = [...this.strayErrors, ...failed.map((flow) => flow.titlePath().slice(2).join(': '))];
		// Those that needed a second try are in it.
		const passed = flows.filter((flow) => ['expected', 'flaky'].includes(flow.outcome())).length;
		writeFileSync(process.env.TEST_REPORT ?? '', JSON.stringify({ passed, failures }));
	}
}
