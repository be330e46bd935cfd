import type { Page } from '@playwright/test';
import axe from 'axe-core';

/** What the accessibility scanner finds on the page and in its frames. */
export async function accessibilityFindings(page: Page): Promise<string[]> {
	for (const frame of page.frames()) await frame.evaluate(axe.source);
	return page.evaluate(async () => {
		const { violations } = await (window as unknown as { axe: typeof axe }).axe.run();
		return violations.map(
			({ id, nodes }) => `${id}: ${nodes.map(({ target }) => target.join(' ')).join(', ')}`,
		);
	});
}
