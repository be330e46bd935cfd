/** The page's side of the measurements of dialogs: opens and changes windows of any size in the client's page. */

import type { OpenedWindow } from '../src/control/jsdialog/events';
import type { MessageRouter } from '../src/control/jsdialog/host/messageRouter';
import type { AppState } from '../src/core/app';
import type { WidgetJSON } from '../src/protocol/dialogs/widgets';
import { copier } from './copies';

const ROUNDS = 40;
const WARM_UP = 10;
/** An update is short against the page's clock, which only counts tenths. */
const UPDATES = 20;
const SMALL = 10;
const LARGE = 1000;

const { app, JSDialog, countLayouts } = window as unknown as {
	app: AppState;
	JSDialog: { MessageRouter: typeof MessageRouter };
	countLayouts(): Promise<number>;
};

/** Rows of five widgets, as dialogs have them. */
function describe(id: string, widgets: number): OpenedWindow {
	const rows = Array.from({ length: widgets / 5 }, (_, top): WidgetJSON[] => [
		{
			type: 'fixedtext',
			id: `${id}-name${top}`,
			text: `Name ${top}:`,
			labelFor: `${id}-edit${top}`,
			left: 0,
			top,
		},
		{ type: 'edit', id: `${id}-edit${top}`, text: 'Text', labelledBy: `${id}-name${top}`, left: 1, top },
		{ type: 'spinfield', id: `${id}-number${top}`, text: '2 cm', aria: { label: 'Width' }, left: 2, top },
		{ type: 'checkbox', id: `${id}-check${top}`, text: 'Ticked', checked: true, left: 3, top },
		{ type: 'pushbutton', id: `${id}-button${top}`, text: 'More', left: 4, top },
	]);
	const grid = { type: 'grid', id: `${id}-grid`, children: rows.flat() };
	return { id, jsontype: 'dialog', type: 'dialog', title: 'Measured', children: [grid] };
}

/** Does whatever waits for its turn. */
function finish(): void {
	while (app.layoutingService.runTheTopTask());
}

function layOut(): void {
	document.body.getBoundingClientRect();
}

async function open(id: string, widgets: number): Promise<HTMLElement> {
	JSDialog.MessageRouter.processMessage(describe(id, widgets));
	// The first window waits for the code of its widgets.
	while (!document.getElementById(id)) await new Promise(requestAnimationFrame);
	return document.getElementById(id)!;
}

function close(id: string): void {
	JSDialog.MessageRouter.processMessage({ id, jsontype: 'dialog', action: 'close' });
	finish();
	layOut();
}

const median = (values: number[]) => values.toSorted((a, b) => a - b)[values.length >> 1];

function time(work: () => void): number {
	const start = performance.now();
	work();
	return performance.now() - start;
}

const measurements = {
	async opening(): Promise<number> {
		const dialog = await open('measured', 100);
		finish();
		const copy = copier(dialog);
		close('measured');
		const ratios: number[] = [];
		for (let round = -WARM_UP; round < ROUNDS; round++) {
			const client = time(() => {
				JSDialog.MessageRouter.processMessage(describe('measured', 100));
				finish();
				layOut();
			});
			close('measured');
			const plain = time(() => {
				document.body.append(copy());
				// People write in it at once, and the browser takes its time for that too.
				document.body.lastElementChild!.querySelector('input')!.focus();
				layOut();
			});
			document.body.lastElementChild!.remove();
			layOut();
			if (round >= 0) ratios.push(client / plain);
		}
		return median(ratios);
	},

	async layouts(): Promise<number> {
		// Brings the code of the widgets.
		await open('measured', 100);
		close('measured');
		await new Promise((quiet) => setTimeout(quiet, 500));
		const before = await countLayouts();
		await open('measured', 100);
		await new Promise((quiet) => setTimeout(quiet, 500));
		return (await countLayouts()) - before;
	},

	/** Without the layout, which the browser does once for all that has changed since the last frame. */
	async updating(): Promise<number> {
		for (const widgets of [SMALL, LARGE]) await open(`of${widgets}`, widgets);
		finish();
		layOut();
		const timeIn = (widgets: number) => {
			const id = `of${widgets}`;
			const spent = time(() => {
				for (let at = 0; at < UPDATES; at++) {
					const control = { type: 'edit', id: `${id}-edit1`, text: `Text ${at}`, left: 1, top: 1 };
					JSDialog.MessageRouter.processMessage({ id, jsontype: 'dialog', action: 'update', control });
					finish();
				}
			});
			layOut();
			return spent;
		};
		const ratios: number[] = [];
		for (let round = -WARM_UP; round < ROUNDS; round++) {
			const ratio = timeIn(LARGE) / timeIn(SMALL);
			if (round >= 0) ratios.push(ratio);
		}
		return median(ratios);
	},
};

export const measure = (name: keyof typeof measurements): Promise<number> => measurements[name]();
