import { availableParallelism } from 'node:os';
import { defineConfig } from '@playwright/test';
import { chromiumArgs, chromiumSandbox, findChromium } from './scripts/chromium.mjs';

export default defineConfig({
	testDir: 'test',
	testMatch: '**/*.spec.ts',
	fullyParallel: true,
	// A flow waits for answers half of its time.
	workers: Math.max(4, availableParallelism()),
	// Where others share the machine, it may stall in the middle of a test. A second try that passes is reported.
	retries: process.env.CI ? 1 : 0,
	// For a slow or busy machine: what works doesn't take that long. A flow may open four pages.
	timeout: 240_000,
	expect: { timeout: 30_000 },
	forbidOnly: Boolean(process.env.CI),
	reporter: 'list',
	webServer: {
		command: 'node scripts/start.mjs',
		env: { PORT: '0' },
		timeout: 180_000,
		// The first address that the server prints becomes the environment variable DOCUMENT_SERVER.
		wait: { stdout: /(?<document_server>http:\/\/[^/\s]+)/ },
		gracefulShutdown: { signal: 'SIGTERM', timeout: 3000 },
	},
	use: {
		baseURL: process.env.DOCUMENT_SERVER,
		browserName: 'chromium',
		headless: true,
		launchOptions: { executablePath: findChromium(), args: chromiumArgs, chromiumSandbox },
	},
});
