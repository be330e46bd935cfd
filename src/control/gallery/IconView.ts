/**
 * A view of pictures in rows, from which people pick. It may have thousands: the view listens for all of them, and a
 * picture that the engine draws comes when its entry scrolls into sight.
 */

import { app } from '../../core/app';
import { windowKeyOf } from '../../map/handler/windowKeys';
import type { IconViewEntry, IconViewJSON } from '../../protocol/dialogs/iconViews';
import { VYXKey } from '../../protocol/keys';
import { OnStateChange } from '../jsdialog/builder/enabledState';
import { OnDemandRenderer, picturesOf } from '../jsdialog/builder/entryPictures';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { whenAllIsBuilt } from '../jsdialog/builder/whenAllIsBuilt';
import { widget } from '../jsdialog/builder/widgetTable';
import type { WidgetElement } from '../jsdialog/builder/widgetTypes';
import { KeyboardListNavigation } from '../jsdialog/focus/listNavigation';
import { SetupA11yLabelForNonLabelableElement } from '../jsdialog/focus/names';
import { entryBeside, KeyboardRadioGroupNavigation } from '../jsdialog/focus/radioGroupNavigation';
import { focusMapUnlessInDialog } from '../jsdialog/host/localModals';
import { Tooltip } from '../tooltips/Tooltip';
import { createEntryPicture, createPlaceholder, forgetOldPictures, showPicture } from './entryPicture';
import { findFirst, TopRow } from './topRow';
import './iconView.css';

/** A view of more entries takes more of the window. */
const MANY = 100;

class IconView {
	private readonly element: WidgetElement;
	private readonly entries: IconViewEntry[];
	private readonly id: string;
	private readonly classes: string;
	private readonly isMultiple: boolean;
	private readonly isInBar: boolean;
	/** Says whether an entry is selected. */
	private readonly stateAttribute: string;
	private readonly topRow?: TopRow;
	/** Entries whose pictures nobody has asked for yet. */
	private readonly undrawn = new Map<Element, IconViewEntry>();
	/** The entry to which Tab leads. */
	private tabStop?: HTMLElement;

	constructor(
		parent: HTMLElement,
		private readonly data: IconViewJSON,
		private readonly builder: JSDialogBuilder,
	) {
		this.id = data.id ?? '';
		this.entries = Array.isArray(data.entries) ? data.entries : [];
		this.classes = builder.options.cssClass;
		this.isMultiple = data.selectionmode === 'multiple';
		this.isInBar = this.classes === 'notebookbar';
		this.stateAttribute = this.isMultiple ? 'aria-selected' : 'aria-checked';
		const wasShownBefore = builder.rendersCache.has(this.id);
		forgetOldPictures(builder, this.id, this.entries);

		this.element = builder._createIdentifiable('div', `${this.classes} ui-iconview`, parent, data);
		const { element } = this;
		element.classList.toggle('ui-iconview-long', this.entries.length > MANY);
		element.role = this.isMultiple ? 'listbox' : 'radiogroup';
		if (this.isMultiple) element.ariaMultiSelectable = 'true';
		SetupA11yLabelForNonLabelableElement(element, data, builder);
		whenAllIsBuilt(() => nameAfterGroup(element));
		if (data.enabled === false) element.setAttribute('disabled', 'true');
		this.showState(data.enabled !== false);
		OnStateChange(element, (enabled) => this.showState(enabled));
		element.onSelect = (position) => this.select(position);
		element.updateRenders = (position) => this.updatePicture(position);
		this.listen();
		if (data.notifytoprowscrolled) {
			this.topRow = new TopRow(element, (entry) => this.report('toprowscrolled', String(this.rowOf(entry))));
		}

		// What replaces a view is there at once, with its pictures. A new one lets the rest of its window go first.
		if (wasShownBefore) this.createEntries();
		else app.layoutingService.appendLayoutingTask(() => this.createEntries());
	}

	private showState(isEnabled: boolean): void {
		this.element.classList.toggle('disabled', !isEnabled);
		this.element.ariaDisabled = isEnabled ? null : 'true';
	}

	// --- Entries

	private createEntries(): void {
		const { entries, data, element } = this;
		const hasSelection = entries.some(({ selected }) => selected === true);
		if (!hasSelection && !data.allowNoSelection) {
			const first = entries.find(({ separator }) => separator !== true);
			if (first) first.selected = true;
		}
		const built = document.createDocumentFragment();
		for (const entry of entries) {
			built.append(entry.separator === true ? this.createSeparator(entry) : this.createEntry(entry));
		}
		element.append(built);
		const first = element.querySelector<HTMLElement>('.ui-iconview-entry');
		this.setTabStop(this.getSelected()[0] ?? first ?? undefined);
		this.placeWhenShown();
	}

	private createSeparator({ text }: IconViewEntry): HTMLElement {
		const separator = document.createElement(text ? 'div' : 'hr');
		separator.className = `${this.classes} ui-iconview-separator`;
		if (text) {
			separator.classList.add('label');
			separator.textContent = text;
		}
		if (this.isMultiple) separator.role = 'none';
		return separator;
	}

	private createEntry(entry: IconViewEntry): HTMLElement {
		const { classes, builder } = this;
		const element = document.createElement('div');
		element.id = `${this.id}_${entry.row}`;
		element.className = `${classes} ui-iconview-entry`;
		element.role = this.isMultiple ? 'option' : 'radio';
		element.tabIndex = -1;
		this.setSelected(element, entry.selected === true);

		const hasTitle = this.hasTitle(entry);
		const isDrawn = entry.ondemand && !entry.command && !entry.iconpath;
		const picture = isDrawn
			? createPlaceholder(entry, classes)
			: createEntryPicture(entry, classes, hasTitle, builder);
		element.append(picture);
		if (hasTitle) {
			element.classList.add('icon-view-item-container');
			element.append(this.createTitle(entry));
		}
		if (isDrawn) this.showKnownPicture(entry, element);
		return element;
	}

	private hasTitle({ text }: IconViewEntry): boolean {
		return Boolean(this.data.textWithIconEnabled && text);
	}

	private createTitle({ text }: IconViewEntry): HTMLElement {
		const title = document.createElement('span');
		title.className = 'ui-iconview-entry-title';
		title.textContent = text!;
		return title;
	}

	/** Once the view has a size, and whenever that changes. */
	private placeWhenShown(): void {
		let isPlaced = false;
		// It lasts as long as the element.
		new ResizeObserver(() => {
			if (!this.element.offsetHeight) return;
			UpdateIconViewIndexes(this.element);
			// In a bar it gets narrower with the window, and has a row or two.
			if (!isPlaced || this.isInBar) this.scrollToSelected();
			isPlaced = true;
			this.requestPictures();
		}).observe(this.element);
		this.element.addEventListener('scroll', () => this.requestPictures(), { passive: true });
	}

	/** At once, and without moving the page around the view. */
	private scrollToSelected(): void {
		const [selected] = this.getSelected();
		if (!selected) return;
		const { scrollTop, clientHeight } = this.element;
		const { offsetTop, offsetHeight } = selected;
		const isSeen = offsetTop >= scrollTop && offsetTop + offsetHeight <= scrollTop + clientHeight;
		if (!isSeen) this.element.scrollTop = offsetTop;
	}

	// --- Pictures that the engine draws

	/** One that is there already shows at once; the others wait until they are in sight. */
	private showKnownPicture(entry: IconViewEntry, element: HTMLElement): void {
		const image = picturesOf(this.builder, this.id).images.get(String(entry.row));
		if (image) this.showPicture(entry, image, element, false);
		else this.undrawn.set(element, entry);
	}

	/** Only of the rows that show: to watch thousands of entries would take as long as to build them. */
	private requestPictures(): void {
		const { element, undrawn, builder, id } = this;
		if (!undrawn.size) return;
		const { scrollTop, clientHeight } = element;
		const entries = element.children as HTMLCollectionOf<HTMLElement>;
		const isShown = ({ offsetTop, offsetHeight }: HTMLElement) => offsetTop + offsetHeight > scrollTop;
		for (let at = findFirst(entries, isShown); at < entries.length; at++) {
			const shown = entries[at];
			if (shown.offsetTop >= scrollTop + clientHeight) return;
			const entry = undrawn.get(shown);
			if (!entry || !undrawn.delete(shown)) continue;
			const name = entry.text ?? entry.tooltip ?? '';
			const placeholder = shown.firstElementChild as HTMLElement;
			OnDemandRenderer(builder, id, 'iconview', entry.row!, placeholder, shown, name);
		}
	}

	private updatePicture(position: number): void {
		const element = this.element.children[position] as HTMLElement | undefined;
		const image = picturesOf(this.builder, this.id).images.get(String(position));
		if (element && image) this.showPicture(this.entries[position], image, element, true);
		else app.console.debug(`IconView: not found entry: ${position}`);
	}

	private showPicture(
		entry: IconViewEntry,
		image: string,
		element: HTMLElement,
		waitsForDecoding: boolean,
	): void {
		const hasTitle = this.hasTitle(entry);
		const picture = createEntryPicture({ ...entry, image }, this.classes, hasTitle, this.builder);
		let content: HTMLElement = picture;
		if (hasTitle) {
			content = document.createElement('div');
			content.className = this.classes;
			content.append(picture, this.createTitle(entry));
		}
		showPicture(element, picture, content, waitsForDecoding);
	}

	// --- What is selected

	/** The server has selected an entry; -1 is none. */
	private select(position: number): void {
		const { element, entries, builder } = this;
		this.clearSelection();
		entries.forEach((entry, at) => {
			entry.selected = at === position;
		});
		const selected = element.children[position] as HTMLElement | undefined;
		if (!selected) {
			// They may not be built yet, and are built as selected then.
			if (position !== -1 && !entries[position])
				app.console.warn(`not found entry: "${position}" in: "${this.id}"`);
			return;
		}
		this.topRow?.scrolledBySelection();
		this.setSelected(selected, true);
		if (builder.options.useScrollAnimation === false) element.scrollTop = selected.offsetTop;
		else selected.scrollIntoView({ behavior: 'smooth', block: 'nearest', inline: 'nearest' });
	}

	private getSelected(): HTMLElement[] {
		return [...this.element.querySelectorAll<HTMLElement>('.ui-iconview-entry.selected')];
	}

	private clearSelection(): void {
		for (const entry of this.getSelected()) this.setSelected(entry, false);
	}

	private setSelected(entry: HTMLElement, isSelected: boolean): void {
		entry.classList.toggle('selected', isSelected);
		entry.setAttribute(this.stateAttribute, String(isSelected));
	}

	private setTabStop(entry?: HTMLElement): void {
		if (this.tabStop) this.tabStop.tabIndex = -1;
		this.tabStop = entry;
		if (entry) entry.tabIndex = 0;
	}

	// --- What people do

	private listen(): void {
		const { element } = this;
		/** For entries alone, and only while they can be used. */
		const hear = <Name extends keyof HTMLElementEventMap>(
			name: Name,
			handle: (entry: HTMLElement, event: HTMLElementEventMap[Name]) => void,
		) =>
			element.addEventListener(name, (event) => {
				const entry = (event.target as Element).closest<HTMLElement>('.ui-iconview-entry');
				if (entry && !element.hasAttribute('disabled')) handle(entry, event);
			});
		hear('click', (entry) => this.onClick(entry));
		hear('dblclick', (entry) => {
			if (!this.data.singleclickactivate) this.activate(entry);
		});
		hear('contextmenu', (entry, event) => this.onContextMenu(entry, event));
		// The document keeps the focus until the click has been dealt with.
		hear('mousedown', (_entry, event) => event.preventDefault());
		hear('keydown', (entry, event) => this.onKeyDown(entry, event));
		hear('keyup', (_entry, event) => this.report('keyrelease', windowKeyOf(event)));
		Tooltip.attachToContents(element, this.builder.map);

		element.addEventListener('focusin', ({ target }) => {
			// As the first thing in a menu it would get the focus in place of its entries.
			if (target === element) element.tabIndex = -1;
			else this.setTabStop(target as HTMLElement);
		});
		if (this.isInBar || this.data.enabled === false) return;
		if (this.isMultiple) KeyboardListNavigation(element);
		else KeyboardRadioGroupNavigation(element);
	}

	private onClick(entry: HTMLElement): void {
		this.clearSelection();
		entry.focus({ preventScroll: true });
		this.report('select', this.rowOf(entry));
		this.setSelected(entry, true);
		if (this.data.singleclickactivate) this.activate(entry);
	}

	private activate(entry: HTMLElement): void {
		this.report('activate', this.rowOf(entry));
		focusMapUnlessInDialog(this.builder);
	}

	private onContextMenu(entry: HTMLElement, event: MouseEvent): void {
		event.preventDefault();
		const { clientX, clientY } = event;
		const row = this.rowOf(entry);
		this.clearSelection();
		this.report('select', row);
		this.setSelected(entry, true);
		this.report('contextmenu', { row, clientX, clientY });
	}

	private onKeyDown(entry: HTMLElement, event: KeyboardEvent): void {
		const { key, code } = event;
		if (key === 'Enter' || key === ' ' || code === 'Space') {
			event.preventDefault();
			// The server answers with what is selected then.
			this.report('select', this.rowOf(entry));
			this.report('keypress', key === 'Enter' ? VYXKey.RETURN : VYXKey.SPACE);
			if (key === 'Enter') focusMapUnlessInDialog(this.builder);
		} else if (this.isInBar && key.startsWith('Arrow')) {
			event.preventDefault();
			const next = entryBeside(entry, key);
			if (!next) return;
			// Beyond the last entry the bar leads on.
			event.stopPropagation();
			next.focus();
		} else {
			this.report('keypress', windowKeyOf(event));
			// The focus goes there, and what is chosen with it: only the page knows how many stand in a row.
			const next = this.isMultiple ? undefined : entryBeside(entry, key);
			if (next) this.report('select', this.rowOf(next));
		}
	}

	private rowOf(entry: Element): IconViewEntry['row'] {
		return this.entries[[...this.element.children].indexOf(entry)].row;
	}

	private report(event: string, value: unknown): void {
		this.builder.callback('iconview', event, this.data, value, this.builder);
	}
}

/** In a group of the bar, a view without a name of its own is called as the group is. */
function nameAfterGroup(view: HTMLElement): void {
	const caption = view.closest('.ui-overflow-group')?.querySelector('.ui-overflow-group-label')?.textContent;
	if (caption && !view.ariaLabel && !view.hasAttribute('aria-labelledby')) view.ariaLabel = caption;
}

/** Where each entry is on the screen, for the arrow keys of bars and menus: "row:column". */
export function UpdateIconViewIndexes(view?: HTMLElement | null): void {
	const entries = [...(view?.querySelectorAll<HTMLElement>('.ui-iconview-entry') ?? [])];
	const [tops, lefts] = [
		entries.map(({ offsetTop }) => offsetTop),
		entries.map(({ offsetLeft }) => offsetLeft),
	];
	const [rows, columns] = [tops, lefts].map((offsets) => {
		const distinct = [...new Set(offsets)].sort((a, b) => a - b);
		return new Map(distinct.map((offset, number) => [offset, number]));
	});
	entries.forEach((entry, at) => {
		entry.setAttribute('index', `${rows.get(tops[at])}:${columns.get(lefts[at])}`);
	});
}

export function iconView(parent: HTMLElement, data: IconViewJSON, builder: JSDialogBuilder): boolean {
	new IconView(parent, data, builder);
	return false;
}

export const galleryWidgets = [widget('iconview', iconView)];
