/** What belongs to the page is tested in a real Chromium, the rest in Node. */

import { playwright } from '@vitest/browser-playwright';
import { mergeConfig, type Plugin } from 'vite';
import { defineConfig } from 'vitest/config';
import packageJson from './package.json' with { type: 'json' };
import { chromiumArgs, chromiumSandbox, findChromium } from './scripts/chromium.mjs';
import viteConfig from './vite.config.ts';

const chromium = playwright({
	launchOptions: { executablePath: findChromium(), args: chromiumArgs, chromiumSandbox },
});

/**
 * Each test file has a page to itself, which imports all modules anew. The browser keeps them, and doesn't ask for each
 * one again whether it is still the same. For `vitest run`: one that goes on watching has to see what is edited.
 */
const keepModules: Plugin = {
	name: 'keep-modules',
	configureServer({ middlewares }) {
		middlewares.use((_request, response, next) => {
			const setHeader = response.setHeader.bind(response);
			response.setHeader = (name, value) =>
				setHeader(name, name === 'Cache-Control' && value === 'no-cache' ? 'max-age=3600' : value);
			next();
		});
	},
};

export default mergeConfig(
	viteConfig,
	defineConfig({
		plugins: process.argv.includes('run') ? [keepModules] : [],
		// Prepared before the first test: a package found halfway would reload the page under it.
		optimizeDeps: { include: Object.keys(packageJson.dependencies) },
		test: {
			// For a slow or busy machine: what works doesn't take that long. Tests wait with `expect.poll`.
			testTimeout: 60_000,
			hookTimeout: 60_000,
			expect: { poll: { timeout: 30_000, interval: 10 } },
			browser: { connectTimeout: 300_000 },
			// As in playwright.config.ts.
			retry: process.env.CI ? 1 : 0,
			projects: [
				{
					extends: true,
					test: {
						name: 'browser',
						include: ['src/**/*.test.{ts,tsx}'],
						browser: {
							enabled: true,
							headless: true,
							screenshotFailures: false,
							provider: chromium,
							instances: [{ browser: 'chromium' }],
						},
					},
				},
				{
					extends: true,
					test: {
						name: 'node',
						include: ['server/**/*.test.ts', 'test/**/*.test.ts'],
					},
				},
			],
		},
	}),
);
