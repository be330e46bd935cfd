/** A row of the wizard behind which lies a level of its own: panels, pages of tabs, submenus, long lists. */

import { elementIdOf, type WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { part } from '../../jsdialog/layout/frames';

interface ExplorableEntry {
	entry: HTMLElement;
	/** Shown in the list. */
	header: HTMLElement;
	/** Shown once people have gone in; its title is that of the level. */
	content: HTMLElement;
}

/** With `fill`, what stands in the row is the caller's, and so is what leads in. */
export function explorableEntry(
	parent: HTMLElement,
	data: Pick<WidgetJSON, 'id' | 'type' | 'text' | 'enabled'>,
	builder: JSDialogBuilder,
	fill?: (header: HTMLElement) => void,
): ExplorableEntry {
	const { cssClass } = builder.options;
	const entry = builder._createIdentifiable('div', `ui-explorable-entry ${cssClass}`, parent, data);
	// Whoever is in it while it is replaced stays in it.
	if (builder._findReplaced(data)?.classList.contains('entered')) entry.classList.add('entered');
	const title = builder._cleanText(data.text);
	const header = part(fill ? 'div' : 'button', `ui-header ${cssClass}`, entry);
	if (fill) fill(header);
	else {
		part('span', 'ui-header-left', header).textContent = title;
		addArrow(header);
		if (header instanceof HTMLButtonElement) {
			header.type = 'button';
			header.disabled = data.enabled === false;
		}
		if (data.id) header.id = `${elementIdOf(data.id)}-header`;
		header.addEventListener('click', () => builder.wizard?.goLevelDown?.(entry));
	}
	const content = part('div', `ui-content ${cssClass}`, entry);
	content.title = title;
	return { entry, header, content };
}

export function addArrow(parent: HTMLElement): HTMLElement {
	const arrow = part('span', 'sub-menu-arrow', parent);
	arrow.ariaHidden = 'true';
	return arrow;
}
