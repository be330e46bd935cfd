/** One window with every widget in each of its states: to look at them, and for the tests. */

import type { WidgetJSON } from '../../src/protocol/dialogs/widgets';
import { type DialogContent, DialogWindow } from './DialogWindow';
import { basicSamples } from './samples/basic';

/** By topic. Each folder of widgets in the client has its samples here. */
const samples: [title: string, widgets: WidgetJSON[]][] = [['Basic', basicSamples]];

export class WidgetTestDialog extends DialogWindow {
	protected override describe(): DialogContent {
		const children = samples.flatMap(([title, widgets], at): WidgetJSON[] => [
			{ type: 'fixedtext', id: `samples-${at}`, text: title },
			{ type: 'container', id: `samples-${at}-widgets`, vertical: true, children: structuredClone(widgets) },
		]);
		return {
			type: 'dialog',
			dialogid: 'WidgetTestDialog',
			title: 'Widgets',
			hasClose: true,
			vertical: true,
			responses: [{ id: 'close', response: 7 }],
			children: [
				...children,
				{ type: 'buttonbox', id: 'answers', children: [{ type: 'pushbutton', id: 'close', text: '~Close' }] },
			],
		};
	}
}
