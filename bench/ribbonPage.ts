/** The page's side of the measurements of the ribbon. */

import type { AppState } from '../src/core/app';
import { copier } from './copies';

const ROUNDS = 40;
const WARM_UP = 10;
const STATES = 200;
/** Milliseconds. */
const QUIET = 500;

const { app, countLayouts } = window as unknown as {
	app: AppState;
	countLayouts(): Promise<number>;
};

function time(work: () => void): number {
	const start = performance.now();
	work();
	return performance.now() - start;
}

/** Whatever waits for its turn, and the layout. */
function finish(): void {
	while (app.layoutingService.runTheTopTask());
	document.body.getBoundingClientRect();
}

/** How many times as long the client takes, in the middle of many rounds. `close` leads back to where both begin. */
function compare(client: () => void, plain: () => void, close: () => void): number {
	const ratios: number[] = [];
	const turn = (work: () => void) => {
		close();
		finish();
		return time(() => {
			work();
			finish();
		});
	};
	for (let round = -WARM_UP; round < ROUNDS; round++) {
		const ratio = turn(client) / turn(plain);
		if (round >= 0) ratios.push(ratio);
	}
	return ratios.toSorted((a, b) => a - b)[ROUNDS >> 1];
}

const quiet = () => new Promise((done) => setTimeout(done, QUIET));

const measurements = {
	async opening(): Promise<number> {
		const ribbon = app.map.uiManager.notebookbar!;
		const tab = document.querySelector('#notebookbar-tabs .ui-tab.selected')!;
		const page = document.getElementById(tab.getAttribute('aria-controls')!)!;
		const copies = Array.from(page.childNodes, copier);
		return compare(
			() => ribbon.selectedTab(tab.id),
			() => page.append(...copies.map((copy) => copy())),
			() => {
				// As when an update replaces them: what they listen to ends.
				for (const widget of page.children) ribbon.builder._endWidget(widget);
				page.replaceChildren();
			},
		);
	},

	async menu(): Promise<number> {
		app.dispatcher.dispatch('toggleuimode');
		while (!document.querySelector('#menu-format > ul')) await quiet();
		const entry = document.getElementById('menu-format')!;
		const [link, menu] = entry.children as unknown as [HTMLElement, HTMLElement];
		link.click();
		const copy = copier(menu);
		const ratio = compare(
			() => link.click(),
			() => {
				menu.remove();
				link.classList.add('highlighted');
				entry.append(copy());
			},
			() => {
				if (menu.isConnected) link.click();
				else {
					link.classList.remove('highlighted');
					entry.lastElementChild!.replaceWith(menu);
				}
			},
		);
		// The next page opens as the user has left this one.
		app.dispatcher.dispatch('toggleuimode');
		window.prefs.sendPendingBrowserSettingsUpdate();
		await quiet();
		return ratio;
	},

	async states(): Promise<number> {
		const buttons = document.querySelectorAll('#notebookbar [modelid]');
		await quiet();
		const before = await countLayouts();
		for (let at = 0; at < STATES; at++) {
			const id = buttons[at % buttons.length].id;
			const { command: commandName } = app.map.uiManager.notebookbar!.getWidgetSnapshot(id) ?? {};
			const state = ['true', 'false', 'disabled'][at % 3];
			if (commandName) app.map.fire('commandstatechanged', { commandName, state });
		}
		await quiet();
		return (await countLayouts()) - before;
	},
};

export const measure = (name: keyof typeof measurements): Promise<number> => measurements[name]();
