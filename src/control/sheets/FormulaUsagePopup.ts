/** How the function is called that is being written into a formula, below the caret. */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { formulaPopup } from './formulaPopup';

export class FormulaUsagePopup {
	constructor(map: DocumentView) {
		const { signal } = map;
		const popup = formulaPopup('formula-usage');
		const close = () => popup.hidePopover();
		map.on(
			'sendformulausagetext',
			({ data }) => {
				popup.textContent = data;
				popup.showPopover();
			},
			signal,
		);
		map.on('closepopup', close, signal);
		map.on('sendformulatext', close, signal);
		app.events.on('TextCursorVisibility', ({ detail }) => detail.visible || close(), signal);
	}
}
