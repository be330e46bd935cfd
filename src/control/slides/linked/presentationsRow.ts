/** Above the grid of slides: folds and unfolds all the linked presentations among them. */

import { _ } from '../../../core/translate';
import { DomUtil } from '../../../dom/DomUtil';

export interface SlidePresentationsRow {
	element: HTMLElement;
	/** With the number of presentations, and how many of them are unfolded. */
	update(count: number, expanded: number): void;
}

export function buildSlidePresentationsRow(callbacks: {
	onExpandAll(): void;
	onCollapseAll(): void;
}): SlidePresentationsRow {
	const element = DomUtil.create('div', 'slide-presentations-row');
	element.role = 'group';
	element.ariaLabel = _('Linked presentations');
	const add = (text: string, run: () => void) => {
		const button = DomUtil.create('button', 'ui-link', element);
		button.type = 'button';
		button.textContent = text;
		button.addEventListener('click', (event) => {
			event.stopPropagation();
			run();
		});
		return button;
	};
	const expandAll = add(_('Expand all linked presentations'), callbacks.onExpandAll);
	const collapseAll = add(_('Collapse all linked presentations'), callbacks.onCollapseAll);
	return {
		element,
		update(count, expanded) {
			const { activeElement } = document;
			element.hidden = !count;
			expandAll.disabled = expanded >= count;
			collapseAll.disabled = !expanded;
			// The keyboard stays in the row.
			if (activeElement === expandAll && expandAll.disabled) collapseAll.focus();
			else if (activeElement === collapseAll && collapseAll.disabled) expandAll.focus();
		},
	};
}
