import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { chromiumArgs, chromiumSandbox, findChromium } from './scripts/chromium.mjs';

export default defineConfig({
	// Relative, as the server decides under which path the client's files lie.
	base: './',
	cacheDir: '.vite',
	worker: { format: 'es' },
	build: {
		target: 'esnext',
		sourcemap: true,
		rolldownOptions: { input: 'vexa.html' },
	},
	test: {
		projects: [
			{
				extends: true,
				test: {
					name: 'browser',
					include: ['src/**/*.test.ts'],
					browser: {
						enabled: true,
						headless: true,
						screenshotFailures: false,
						provider: playwright({
							launchOptions: {
								executablePath: findChromium(),
								args: chromiumArgs,
								chromiumSandbox,
							},
						}),
						instances: [{ browser: 'chromium' }],
					},
				},
			},
			{
				extends: true,
				test: {
					name: 'node',
					environment: 'node',
					include: ['server/**/*.test.ts', 'test/**/*.test.ts'],
				},
			},
		],
	},
});
