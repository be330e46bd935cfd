/** A function in the list that phones show. A tap puts it into the cell. */

import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { widget } from '../jsdialog/builder/widgetTable';
import { part } from '../jsdialog/layout/frames';
import './functionPanel.css';

function functionPanel(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	const button = part('button', 'ui-menu-item func-panel', parent);
	button.type = 'button';
	// The server's texts, which the layer has put between tags.
	const info = new DOMParser().parseFromString(String(data.children?.[0]?.html ?? ''), 'text/html').body;
	for (const name of ['func-info-sig', 'func-info-desc']) {
		part('span', name, button).textContent = info.querySelector(`.${name}`)?.textContent ?? '';
	}
	button.addEventListener('click', () => {
		const value = String(data.functionName);
		builder.map.fire('closemobilewizard');
		builder.map.sendVyxCommand('.vyx:InsertFunction', { FunctionName: { type: 'string', value } });
		builder.map.focus();
	});
	return false;
}

export const functionWidgets = [widget('tavlofuncpanel', functionPanel, 'mobile-wizard')];
