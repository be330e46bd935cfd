/** What all panes around the document have: a name, a button that closes them, and the way back to the document. */

import { _ } from '../../core/translate';
import { DomUtil } from '../../dom/DomUtil';
import type { DocumentView } from '../../map/DocumentView';
import type { FocusRegion } from '../../map/view/focusRing';
import { GetTabStops } from '../jsdialog/focus/focusables';
import { Tooltip } from '../tooltips/Tooltip';
import './docks.css';

/** Puts a header before the content, and gives its heading. */
export function addDockFrame(
	map: DocumentView,
	pane: HTMLElement,
	content: HTMLElement,
	close: () => void,
): HTMLElement {
	const header = document.createElement('div');
	header.className = 'dock-header';
	content.before(header);
	const heading = DomUtil.createWithId('h2', `${pane.id}-heading`, header);
	const button = DomUtil.create('button', 'dock-close', header);
	button.type = 'button';
	button.ariaLabel = button.dataset.vexatip = _('Close');
	Tooltip.attachEventListener(button, map);
	// Who writes in the document goes on there.
	button.addEventListener('mousedown', (event) => event.preventDefault());
	button.addEventListener('click', close);
	pane.role = 'region';
	pane.setAttribute('aria-labelledby', heading.id);
	pane.addEventListener('keydown', (event) => {
		if (event.key !== 'Escape' || event.defaultPrevented) return;
		event.preventDefault();
		map.focus();
	});
	return heading;
}

/** For F6. */
export function regionOf(pane: HTMLElement, content: HTMLElement): FocusRegion {
	const hasFocus = () => pane.contains(document.activeElement);
	return {
		available: () => pane.checkVisibility() && GetTabStops(content).length > 0,
		hasFocus,
		focus() {
			GetTabStops(content)[0].focus();
			return hasFocus();
		},
	};
}
