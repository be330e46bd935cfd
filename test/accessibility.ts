import type { Page } from '@playwright/test';
import axe from 'axe-core';
import type { app as clientState } from '../src/core/app';

/** Of the page; one that frames the editor has none. */
declare const app: typeof clientState;

/** What the accessibility scanner finds on the page and in its frames, or inside one element. */
export async function accessibilityFindings(page: Page, within = 'html'): Promise<string[]> {
	for (const frame of page.frames()) {
		// A second scan finds it there.
		if (!(await frame.evaluate(() => 'axe' in window))) await frame.evaluate(axe.source);
	}
	return page.evaluate(async (within) => {
		// Widgets have their names once all that was queued is built.
		if (typeof app !== 'undefined') await new Promise<void>((done) => app.layoutingService.onDrain(done));
		const { violations } = await (window as unknown as { axe: typeof axe }).axe.run(within, {
			resultTypes: ['violations'],
		});
		return violations.map(
			({ id, nodes }) => `${id}: ${nodes.map(({ target }) => target.join(' ')).join(', ')}`,
		);
	}, within);
}
