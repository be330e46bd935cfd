/** How the galleries of table styles reach the bar. What comes before the bar stands is kept for it. */

import type { WidgetAction, WidgetJSON } from '../../../protocol/dialogs/widgets';
import { WindowId } from '../../../protocol/dialogs/windows';
import { VYXKey } from '../../../protocol/keys';
import { MessageRouter } from '../../jsdialog/host/messageRouter';

const bar = { id: String(WindowId.Notebookbar), type: '', jsontype: 'notebookbar' } as const;

export function updateBar(control: WidgetJSON): void {
	MessageRouter.processMessage({ ...bar, action: 'update', control });
}

export function orderBar(data: WidgetAction): void {
	MessageRouter.processMessage({ ...bar, action: 'action', data });
}

/**
 * Makes one event of a click, and of Enter or Space, on an entry of a gallery. Other presses select the entry too, as
 * the one that opens its menu.
 */
export function whenPicked(pick: (row: number) => void): (event: string, data: unknown) => void {
	let selected = -1;
	return (event, data) => {
		if (event === 'select') selected = Number(data);
		const isKey = event === 'keypress' && (data === VYXKey.RETURN || data === VYXKey.SPACE);
		if (event === 'activate' || isKey) pick(selected);
	};
}
