import type { Page } from '@playwright/test';
import axe from 'axe-core';

/** What the accessibility scanner finds on the page and in its frames, or inside one element. */
export async function accessibilityFindings(page: Page, within = 'html'): Promise<string[]> {
	for (const frame of page.frames()) await frame.evaluate(axe.source);
	return page.evaluate(async (within) => {
		const { violations } = await (window as unknown as { axe: typeof axe }).axe.run(within);
		return violations.map(
			({ id, nodes }) => `${id}: ${nodes.map(({ target }) => target.join(' ')).join(', ')}`,
		);
	}, within);
}
