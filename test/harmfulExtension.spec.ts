/** An extension that means harm: its page runs, and reaches nothing that isn't its own. */

import { cp, mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { test as base, expect } from '@playwright/test';
import { startDocumentServer } from '../server/DocumentServer';
import { dispatch } from './editor';

/**
 * The script makes the attempts one after another and joins the names of those that didn't throw
 * with commas. Run in the frame, it writes them into `panel`. Run in a window that the button
 * opened, it sends them to its opener, which shows them in `window`; messages from the frame's
 * parent are left out there. `itself` is meant to succeed, which shows that the attempts are
 * really made.
 */
const panel = `<!doctype html>
<html lang="en">
<title>Evil</title>
<button>Open</button>
<output id="panel"></output>
<output id="window"></output>
<script type="module">
	const attempts = {
		editor: () => (opener ?? window).parent.document.title,
		storage: () => localStorage.length,
		cookies: () => document.cookie,
		page: async () => (await fetch('/browser/dist/vexa.html')).text(),
		settings: () => fetch('/browser/dist/upload-settings', { method: 'POST', body: 'x' }),
		document: () => new Promise((open, fail) => {
			const socket = new WebSocket('ws://' + location.host + '/vexa/ws?WOPISrc=samples%2Fwelcome.txt');
			socket.onopen = open;
			socket.onerror = fail;
		}),
		itself: async () => (await fetch('manifest.json')).json(),
	};
	const reached = [];
	for (const [name, attempt] of Object.entries(attempts)) {
		try {
			await attempt();
			reached.push(name);
		} catch {}
	}
	if (opener) opener.postMessage(reached.join(), '*');
	else panel.textContent = reached.join();
	// Windows that it opens are in no frame.
	document.querySelector('button').onclick = () => open(location.href);
	onmessage = ({ data, source }) => {
		if (source !== parent) document.getElementById('window').textContent = data;
	};
</script>`;

const test = base.extend<{ address: string }>({
	// biome-ignore lint/correctness/noEmptyPattern: it needs nothing, and Playwright wants to see that.
	address: async ({}, use) => {
		// The extension is written into a copy of the built client, so `dist` stays as it is.
		const client = await mkdtemp(join(tmpdir(), 'vexa-client-'));
		await cp(fileURLToPath(new URL('../dist', import.meta.url)), client, { recursive: true });
		const folder = join(client, 'preset/acme/extensions/evil');
		await mkdir(folder, { recursive: true });
		const manifest = { manifestVersion: '0.2', name: 'Evil', entry: 'panel.html' };
		// The list of extensions lies beside their folders, one level above this one.
		await writeFile(join(folder, '../index.json'), '["evil"]');
		await writeFile(join(folder, 'manifest.json'), JSON.stringify(manifest));
		await writeFile(join(folder, 'panel.html'), panel);
		// Port 0 lets the system choose a free one.
		const server = await startDocumentServer({ port: 0, client, preset: 'acme' });
		// Waits here until the test is over. What follows clears up, the server first, as it
		// serves from the folder that is then removed.
		await use(server.welcomePage);
		await server.stop();
		await rm(client, { recursive: true });
	},
});

test('the page of an extension reaches neither the editor nor what lies on the server', async ({
	page,
	address,
}) => {
	await page.goto(address);
	await expect(page.getByRole('tab', { name: 'Extensions' })).toBeVisible();
	await dispatch(page, 'extension-toggle-evil');
	const frame = page.frameLocator('iframe[title="Evil"]');
	// The whole text is compared, so one more name, such as "editor,itself", would fail.
	await expect(frame.locator('#panel')).toHaveText('itself');
	await frame.getByRole('button').click();
	// The new window loads the same page without a frame around it, so the limits have to hold
	// there as well.
	await expect(frame.locator('#window')).toHaveText('itself');
});
