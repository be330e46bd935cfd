/**
 * A page that frames the editor, as the storage does that keeps the documents: it records the editor's notices
 * and sends requests. Comments may mention the people it knows. Served under another host name than the editor's it is a stranger.
 */

import { expect, type Frame, type Page } from '@playwright/test';
import type { Envelope, HostRequests } from '../src/protocol/windowMessages/hostMessages';

const markup = (editor: string) => `<!doctype html>
<html lang="en">
<title>Documents</title>
<style>body { margin: 0 } iframe { width: 100vw; height: 100vh; border: 0 }</style>
<script>
	const notices = [];
	const people = ['Ada', 'Amelia <b>', 'Anna Maria', 'Bella'];
	const ask = (message) => frames[0].postMessage(JSON.stringify(message), '*');
	addEventListener('message', ({ data }) => {
		const { MessageId, Values } = JSON.parse(data);
		notices.push({ MessageId, Values });
		if (MessageId !== 'UI_Mention') return;
		const list = people
			.filter((username) => username.toLowerCase().includes(Values.text.toLowerCase()))
			.map((username) => ({ username, profile: 'https://people.example/' + username.split(' ')[0] }));
		ask({ MessageId: 'Action_Mention', Values: { list } });
	});
</script>
<iframe title="Editor" src="${editor}" allow="clipboard-read; clipboard-write"></iframe>
`;

declare const notices: Envelope[];
declare const ask: (message: Envelope) => void;

export class HostPage {
	private constructor(
		readonly page: Page,
		/** The frame with the editor. */
		readonly editor: Frame,
	) {}

	/** `editor` is the address of the editor's page. */
	static async open(page: Page, editor: string, host = new URL(editor).host): Promise<HostPage> {
		// The server has no such page. What counts is whose it is.
		await page.goto(`http://${host}/documents`);
		await page.setContent(markup(editor.replaceAll('&', '&amp;')));
		const frame = page.frames()[1];
		await expect(frame.locator('#map.initialized')).toBeAttached();
		return new HostPage(page, frame);
	}

	/** Sends a request. Some have fields beside their values. */
	async ask<Id extends keyof HostRequests>(
		id: Id,
		values?: HostRequests[Id],
		fields?: Partial<Envelope>,
	): Promise<void> {
		await this.page.evaluate((message) => ask(message), { MessageId: id, Values: values, ...fields });
	}

	/** What the editor has said, in order. */
	async notices(): Promise<Envelope[]> {
		return this.page.evaluate(() => notices);
	}

	/** The values of the next notice of this name that hasn't been asked for. */
	async next(id: string): Promise<unknown> {
		const take = () =>
			this.page.evaluate((id) => {
				const at = notices.findIndex(({ MessageId }) => MessageId === id);
				return at < 0 ? undefined : (notices.splice(at, 1)[0].Values ?? null);
			}, id);
		let values: unknown;
		await expect.poll(async () => (values = await take()), `the notice "${id}"`).toBeDefined();
		return values;
	}
}
