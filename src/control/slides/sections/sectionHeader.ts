/** The row above slides that belong together: their name, and a button that folds them. */

import { _ } from '../../../core/translate';
import { DomUtil } from '../../../dom/DomUtil';
import './sections.css';

interface SectionHeaderCallbacks {
	onToggle(): void;
	onSelect(): void;
}

interface SectionHeaderOptions {
	/** A click anywhere on the row folds it. */
	rowToggles?: boolean;
	toggleLabel?: string;
	/** A box that takes all slides of the section, or some of them. */
	pick?: { checked: boolean; partial: boolean; label: string; onPick(): void };
}

export function buildSlideSectionHeader(
	name: string,
	sectionIndex: number,
	collapsed: boolean,
	callbacks: SectionHeaderCallbacks,
	count = '',
	{ rowToggles, toggleLabel, pick }: SectionHeaderOptions = {},
): HTMLElement {
	const header = DomUtil.create('div', 'slide-section-header');
	header.dataset.sectionIndex = String(sectionIndex);
	header.draggable = false;
	const toggle = DomUtil.create('button', 'slide-section-toggle ui-expander-btn', header);
	toggle.type = 'button';
	nameSectionHeader(header, name, toggleLabel, DomUtil.create('span', 'slide-section-name', header));
	setHeaderCollapsed(header, collapsed);
	if (count) DomUtil.create('span', 'slide-section-count', header).textContent = count;
	if (pick) header.append(createPick(pick));

	const on = (element: HTMLElement, run: () => void) =>
		element.addEventListener('click', (event) => {
			event.stopPropagation();
			event.preventDefault();
			run();
		});
	on(toggle, () => callbacks.onToggle());
	on(header, () => (rowToggles ? callbacks.onToggle() : callbacks.onSelect()));
	return header;
}

/** Also when people have given the section another name. */
export function nameSectionHeader(
	header: HTMLElement,
	name: string,
	toggleLabel = _('Toggle section %1').replace('%1', () => name),
	label = header.querySelector<HTMLElement>('.slide-section-name')!,
): void {
	label.textContent = label.title = name;
	toggleOf(header).ariaLabel = toggleLabel;
}

export function setHeaderCollapsed(header: HTMLElement, collapsed: boolean): void {
	header.classList.toggle('collapsed', collapsed);
	toggleOf(header).ariaExpanded = String(!collapsed);
}

/** Ahead of its menu, which gives the focus back when it closes. */
export function focusHeader(header: HTMLElement): void {
	toggleOf(header).focus({ preventScroll: true });
}

function toggleOf(header: HTMLElement): HTMLElement {
	return header.querySelector('.slide-section-toggle')!;
}

function createPick({
	checked,
	partial,
	label,
	onPick,
}: NonNullable<SectionHeaderOptions['pick']>): HTMLElement {
	const box = DomUtil.create('input', 'slide-section-pick');
	box.type = 'checkbox';
	box.checked = checked;
	box.indeterminate = partial;
	box.ariaLabel = label;
	// The row has nothing to do then.
	box.addEventListener('click', (event) => event.stopPropagation());
	box.addEventListener('change', onPick);
	return box;
}
