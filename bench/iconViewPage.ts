/** The page's side of the measurement of icon views: opens both in turns in the client's page. */

import type { OpenedWindow } from '../src/control/jsdialog/events';
import type { MessageRouter } from '../src/control/jsdialog/host/messageRouter';
import type { AppState } from '../src/core/app';
import { copier } from './copies';
import { painted, timeToPicture } from './timeToPicture';

const ENTRIES = 10_000;
const ROUNDS = 15;
/**
 * Rounds run from -3 to 14, and those below zero are not recorded, so 15 ratios remain and index
 * 15 >> 1 = 7 is their exact middle.
 */
const WARM_UP = 3;

const { app, JSDialog } = window as unknown as {
	app: AppState;
	JSDialog: { MessageRouter: typeof MessageRouter };
};

/**
 * Built anew at each opening, so the time of the client includes making 10,000 entries. `close`
 * must name the same id, 'measured'.
 */
function describe(): OpenedWindow {
	const entries = Array.from({ length: ENTRIES }, (_, row) => {
		return { row, text: `Symbol ${row}`, ondemand: true, width: 32, height: 32 };
	});
	const view = { type: 'iconview', id: 'symbols', entries };
	return { id: 'measured', jsontype: 'dialog', type: 'dialog', title: 'Measured', children: [view] };
}

function open(): void {
	JSDialog.MessageRouter.processMessage(describe());
	// Runs the waiting layout tasks at once, until none is left, so that their work falls into the
	// measured time and not into a later round.
	while (app.layoutingService.runTheTopTask());
}

function close(): void {
	JSDialog.MessageRouter.processMessage({ id: 'measured', jsontype: 'dialog', action: 'close' });
	while (app.layoutingService.runTheTopTask());
}

export async function measure(): Promise<number> {
	// The first window waits for the code of its widgets.
	open();
	while (!document.getElementById('symbols_0')) await painted();
	// The copy has to be taken while the window is open, as `close` follows.
	const copy = copier(document.getElementById('measured')!);
	close();
	const ratios: number[] = [];
	for (let round = -WARM_UP; round < ROUNDS; round++) {
		const client = await timeToPicture(open);
		close();
		const bare = await timeToPicture(() => document.body.append(copy()));
		// Relies on the copy still being the last child of the body, so nothing else may be
		// appended there meanwhile.
		document.body.lastElementChild!.remove();
		if (round >= 0) ratios.push(client / bare);
	}
	return ratios.toSorted((a, b) => a - b)[ROUNDS >> 1];
}
