/** The page's side of the measurement of lists: opens both in turns, laid out and ready to be painted. */

import { LayoutingService } from '../src/app/LayoutingService';
import { JSDialogBuilder } from '../src/control/jsdialog/builder/JSDialogBuilder';
import { addWidgets } from '../src/control/jsdialog/builder/widgetTable';
import { treeWidgets } from '../src/control/jsdialog/tree/treeView';
import { app } from '../src/core/app';
import { TimerRegistry } from '../src/core/TimerRegistry';
import { ratio } from './rounds';

const ROWS = 10_000;

export function measure(): Promise<number> {
	// No client has started on this empty page, so what it would otherwise have set up is put in
	// place before the builder is made.
	app.timerRegistry = new TimerRegistry();
	app.layoutingService = new LayoutingService();
	addWidgets(treeWidgets);
	// Both sides show these same texts; row 100 gives "Name 100", "700 km" and "Place 10".
	const texts = Array.from({ length: ROWS }, (_, row) => [
		`Name ${row}`,
		`${row * 7} km`,
		`Place ${row % 90}`,
	]);
	const data = {
		type: 'treelistbox',
		id: 'list',
		headers: [{ text: 'Name' }, { text: 'Length' }, { text: 'Place' }],
		entries: texts.map((row, at) => ({ row: at, columns: row.map((text) => ({ text })) })),
	};
	const builder = new JSDialogBuilder({ cssClass: 'jsdialog', callback: () => true });
	const window = document.createElement('div');
	window.style.width = '600px';
	document.body.append(window);
	// Wraps a way of building into a repeatable round, which first removes the list of the round
	// before. Otherwise the lists would pile up in the window.
	const open = (build: () => void) => async () => {
		window.replaceChildren();
		build();
		// Whatever waits for the layout is part of it.
		await new Promise(requestAnimationFrame);
		// The frame's callback comes before the browser lays out the page; a timeout set from
		// there ends after that in the usual case.
		await new Promise((painted) => setTimeout(painted));
	};
	return ratio(
		open(() => builder.build(window, [data])),
		open(() => {
			const list = document.createElement('ul');
			// A fixed height makes the list scroll, so only a few of its 10,000 items are in view.
			list.style.cssText = 'height: 300px; overflow: auto';
			for (const row of texts) {
				const item = document.createElement('li');
				item.textContent = row.join(' ');
				list.append(item);
			}
			// Attached once it is full, so the items are added outside the document.
			window.append(list);
		}),
	);
}
