/**
 * A gallery in a bar: a view of pictures of which as much shows as there is room for, with buttons that scroll it and
 * one that opens all of it as a dropdown. Whoever keeps the bar within its room may make it narrower.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { VYXKey } from '../../protocol/keys';
import { picturesOf } from '../jsdialog/builder/entryPictures';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { whenAllIsBuilt } from '../jsdialog/builder/whenAllIsBuilt';
import { widget } from '../jsdialog/builder/widgetTable';
import type { JSDialogCallback, WidgetElement } from '../jsdialog/builder/widgetTypes';
import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';
import { OpenDropdown, UpdateDropdown } from '../jsdialog/dropdown/dropdowns';
import {
	CloseAllDropdowns,
	CloseDropdown,
	GetDropdown,
	IsDropdownOpen,
	MoveDropdown,
	windowIdOf,
} from '../jsdialog/dropdown/openDropdowns';
import { part } from '../jsdialog/layout/frames';
import { toolButton } from '../toolButtons/toolButton';
import { galleryContent } from './galleryContent';
import './notebookbarGallery.css';

export interface GalleryJSON extends WidgetJSON {
	/** It is scrolled sideways. */
	horizontal?: boolean;
	/** The group around it is called as the view is. */
	nameFromIconView?: boolean;
}

/** What groups and the overflow manager work with. */
export interface GalleryElement extends WidgetElement {
	/** Opens the dropdown under a button that stands for the gallery, inside `overlayParent`. */
	openFoldedDropdown(button: HTMLElement, overlayParent: HTMLElement): void;
	/** In CSS pixels; null is as wide as the style sheet says. */
	setGalleryWidth(width: number | null): void;
	getGalleryWidth(): number;
	/** The width of one column. */
	getGalleryMinWidth(): number;
}

class NotebookbarGallery {
	private readonly root: GalleryElement;
	private readonly window: HTMLElement;
	private readonly views: WidgetJSON[];
	private forcedWidth: number | null = null;
	private narrowest?: { view: HTMLElement; entries: number; width: number };

	constructor(
		parent: HTMLElement,
		private readonly data: GalleryJSON,
		private readonly builder: JSDialogBuilder,
	) {
		const { cssClass } = builder.options;
		this.views = data.children ?? [];
		this.root = builder._createIdentifiable(
			'div',
			`${cssClass} ui-iconview-root`,
			parent,
			data,
		) as unknown as GalleryElement;
		const { root } = this;
		this.window = part('div', `${cssClass} ui-iconview-window`, root);
		this.window.id = `${root.id}-window`;
		root._onDropDown = (opened) => opened && this.settleDropdown(root);
		root.openFoldedDropdown = (button, overlayParent) => {
			this.settleDropdown(overlayParent);
			this.open(button);
		};
		root.setGalleryWidth = (width) => {
			this.forcedWidth = width;
			this.applyWidth();
		};
		root.getGalleryWidth = () => this.view?.offsetWidth ?? 0;
		root.getGalleryMinWidth = () => this.measureColumn();

		const shown = this.views.find(({ type }) => type === 'iconview');
		if (shown) builder.build(this.window, [shown]);
		if (!this.window.querySelector('.ui-iconview')) {
			app.console.error(`IconView cannot be created: ${root.id}`);
			return;
		}
		if (data.horizontal === true) root.classList.add('ui-iconview-root-horizontal');
		this.addButtons();
		this.follow();
	}

	/** Updates replace it, so it is asked for at each use. */
	private get view(): WidgetElement | null {
		return this.window.firstElementChild as WidgetElement | null;
	}

	private addButtons(): void {
		const { root, data, builder } = this;
		const holder = part('div', `${builder.options.cssClass} ui-iconview-buttons-container`, root);
		holder.id = `${root.id}-buttons-container`;
		const add = (name: string, kind: string, icon: string, text: string, press: () => void) => {
			const id = `${root.id}-${name}`;
			const look = { icon, text, noLabel: true, class: `ui-iconview-${kind}-button` };
			const { container, button } = toolButton(holder, { type: 'toolitem', id, ...look }, builder);
			container.addEventListener('click', press);
			return button;
		};
		const [back, on, backText, onText] =
			data.horizontal === true
				? ['lc_prevrecord.svg', 'lc_nextrecord.svg', _('Scroll Left'), _('Scroll Right')]
				: ['lc_searchprev.svg', 'lc_searchnext.svg', _('Scroll Up'), _('Scroll Down')];
		add('scroll-up', 'scroll-up', back, backText, () => this.scroll(-1));
		add('scroll-down', 'scroll-down', on, onText, () => this.scroll(1));
		const open = () => this.open(root);
		add('expand', 'expander', 'lc_iconviewexpander.svg', _('More Options'), open).ariaHasPopup = 'dialog';
	}

	/** By as much as shows. */
	private scroll(steps: number): void {
		const { view, data } = this;
		if (!view) return;
		const way =
			data.horizontal === true ? { left: steps * view.offsetWidth } : { top: steps * view.offsetHeight };
		view.scrollBy({ ...way, behavior: 'smooth' });
	}

	// --- What changes in and around it

	private follow(): void {
		const { root, window, data, builder } = this;
		this.adoptView();
		const replacements = new MutationObserver(() => {
			this.adoptView();
			this.updateDropdown();
		});
		replacements.observe(window, { childList: true });
		if (data.nameFromIconView) app.layoutingService.appendLayoutingTask(() => this.nameGroup());

		// The bar can't know how wide an entry is before there is one.
		const hasEntries = () => window.querySelector('.ui-iconview-entry') !== null;
		const firstEntries = new MutationObserver(() => {
			if (!hasEntries()) return;
			firstEntries.disconnect();
			app.layoutingService.appendLayoutingTask(() => builder.map.fire('refreshoverflows', { force: true }));
		});
		if (!hasEntries()) firstEntries.observe(window, { childList: true, subtree: true });

		// The dropdown would stay where the gallery was.
		const sizes = new ResizeObserver(() => this.closeDropdown());
		sizes.observe(root);
		builder.signal.addEventListener('abort', () => {
			for (const observer of [replacements, firstEntries, sizes]) observer.disconnect();
			this.closeDropdown();
		});
	}

	private adoptView(): void {
		const { view } = this;
		if (!view) return;
		this.applyWidth();
		if (this.data.nameFromIconView) this.nameGroup();
		// The dropdown has a copy of it, which shows the same.
		const { onSelect, updateRenders } = view;
		const copy = () => GetDropdown(this.root.id)?.querySelector<WidgetElement>(`#${CSS.escape(view.id)}`);
		view.onSelect = (position) => {
			onSelect?.(position);
			copy()?.onSelect?.(position);
		};
		view.updateRenders = (position) => {
			updateRenders?.(position);
			copy()?.updateRenders?.(position);
		};
	}

	private nameGroup(): void {
		const name = this.view?.ariaLabel;
		const group = this.root.closest('.ui-overflow-group');
		if (!name || !group) return;
		group.querySelector('.ui-overflow-group-label')!.textContent = name;
		group.querySelector('.ui-overflow-group-inner')!.ariaLabel = name;
	}
	// --- Its width

	/** The style sheet insists on its own. */
	private applyWidth(): void {
		const { view, forcedWidth } = this;
		for (const name of ['width', 'min-width']) {
			if (forcedWidth === null) view?.style.removeProperty(name);
			else view?.style.setProperty(name, `${forcedWidth}px`, 'important');
		}
	}

	/** Entries share the room of their row. Without any room, one is as wide as it has to be. */
	private measureColumn(): number {
		const { view } = this;
		if (!view) return 0;
		const { offsetWidth, clientWidth } = view;
		const [first, second] = view.querySelectorAll<HTMLElement>(':scope > .ui-iconview-entry');
		if (!second) return offsetWidth;
		const entries = view.childElementCount;
		if (this.narrowest?.view !== view || this.narrowest.entries !== entries) {
			const { paddingLeft, paddingRight } = getComputedStyle(view);
			const frame =
				offsetWidth - clientWidth + Number.parseFloat(paddingLeft) + Number.parseFloat(paddingRight);
			for (const name of ['width', 'min-width']) view.style.setProperty(name, '0px', 'important');
			const width = Math.ceil(first.offsetWidth + frame);
			this.applyWidth();
			this.narrowest = { view, entries, width };
		}
		return Math.min(offsetWidth, this.narrowest.width);
	}

	// --- The dropdown

	private open(popupParent: HTMLElement): void {
		const { root, views, builder } = this;
		CloseAllDropdowns();
		OpenDropdown(root.id, popupParent, this.describeContent(), this.onDropdownEvent);
		// It has a builder of its own, which would ask for all pictures anew.
		const copies = app.map.jsdialog?.dialogs.get(windowIdOf(root.id))?.builder.rendersCache;
		for (const { id } of views) if (id) copies?.set(id, picturesOf(builder, id));
	}

	private describeContent(): DropdownEntry[] {
		const { wizard } = this.builder;
		return galleryContent(this.views.map(({ id }) => wizard?.getWidgetSnapshot?.(id ?? '')));
	}

	private updateDropdown(): void {
		const { id } = this.root;
		if (IsDropdownOpen(id)) UpdateDropdown(id, this.describeContent(), this.onDropdownEvent);
	}

	private closeDropdown(): void {
		const { id } = this.root;
		if (IsDropdownOpen(id)) CloseDropdown(id);
	}

	/** What people do there, they do to the views of the bar. */
	private readonly onDropdownEvent: JSDialogCallback = (type, event, object, data) => {
		if (event === 'close') return true;
		const { builder } = this;
		builder.callback(type, event, object, data, builder);
		// With the choice of an entry people go on in the document.
		const isChoice = event === 'activate' || (event === 'keypress' && data === VYXKey.RETURN);
		if (type !== 'iconview' || isChoice) CloseAllDropdowns();
		return true;
	};

	/** Inside the bar, whose updates and orders look for the views there. It is called before the dropdown opens. */
	private settleDropdown(place: HTMLElement): void {
		const { id } = this.root;
		whenAllIsBuilt(() => {
			if (!MoveDropdown(id, place)) app.console.error(`iconview._onDropDown: expander missing: "${id}"`);
		});
	}
}

export function notebookbarIconViewList(
	parent: HTMLElement,
	data: GalleryJSON,
	builder: JSDialogBuilder,
): boolean {
	new NotebookbarGallery(parent, data, builder);
	return false;
}

export const notebookbarGalleryWidgets = [widget('iconviewlist', notebookbarIconViewList)];
