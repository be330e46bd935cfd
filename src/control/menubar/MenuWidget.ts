/**
 * Makes a menubar of nested lists: submenus open by a click or by keys, and once one is open, the pointer leads from
 * menu to menu. It knows nothing of what the entries do: `Menubar` is told of them.
 */

import { TypeAhead } from '../jsdialog/focus/TypeAhead';

export interface MenuWidgetEvents {
	/** An entry has been chosen that opens no submenu. */
	onSelect(event: Event, link: HTMLElement): void;
	/** The submenu is about to show. */
	onBeforeShow(event: Event, menu: HTMLElement): void;
	/** The menus have been closed, and nothing was chosen. */
	onDismiss(): void;
}

export class MenuWidget {
	private readonly _lifetime = new AbortController();
	private readonly _typed = new TypeAhead();
	/** The entry that the pointer has moved over last. */
	private _hovered?: HTMLElement;
	/** The menu that a press on its entry closes. One that the pointer has just opened is to be seen. */
	private _pressed?: HTMLElement;

	constructor(
		private readonly _bar: HTMLElement,
		private readonly _events: MenuWidgetEvents,
	) {
		for (const menu of _bar.querySelectorAll('ul')) {
			const link = openerOf(menu);
			link.classList.add('has-submenu');
			link.ariaHasPopup = 'true';
			link.ariaExpanded = 'false';
			menu.role = 'menu';
			menu.ariaLabel = link.textContent;
		}
		const { signal } = this._lifetime;
		_bar.addEventListener('click', (event) => this._onClick(event), { signal });
		_bar.addEventListener('keydown', (event) => this._onKeyDown(event), { signal });
		_bar.addEventListener('pointermove', (event) => this._onPointerMove(event), { signal });
		_bar.addEventListener('focusin', ({ target }) => this._keepOneTabStop(target as HTMLElement), { signal });
		_bar.addEventListener(
			'focusout',
			({ relatedTarget }) => {
				if (relatedTarget && !_bar.contains(relatedTarget as Node)) this.hideAll();
			},
			{ signal },
		);
		document.addEventListener(
			'pointerdown',
			({ target }) => {
				if (!_bar.contains(target as Node)) this.hideAll();
			},
			{ capture: true, signal },
		);
		window.addEventListener('blur', () => this.hideAll(), { signal });
	}

	destroy(): void {
		this.hideAll();
		this._lifetime.abort();
	}

	get isOpen(): boolean {
		return this._open.length > 0;
	}

	hideAll(): void {
		for (const link of this._open) setOpen(link, false);
		this._hovered = undefined;
		this._pressed = undefined;
	}

	dismiss(): void {
		this.hideAll();
		this._events.onDismiss();
	}

	private get _open(): HTMLElement[] {
		return [...this._bar.querySelectorAll<HTMLElement>('a.highlighted')];
	}

	/** Closes what isn't on the way to the entry, and opens its own submenu. */
	private _show(link: HTMLElement, event: Event): void {
		for (const open of this._open) {
			if (open !== link && !submenuOf(open)!.contains(link)) setOpen(open, false);
		}
		const menu = submenuOf(link);
		if (!menu || isOpen(link) || isDisabled(link)) return;
		this._events.onBeforeShow(event, menu);
		setOpen(link, true);
	}

	private _onClick(event: MouseEvent): void {
		const link = (event.target as Element).closest<HTMLElement>('a');
		if (!link || isDisabled(link)) return;
		event.preventDefault();
		const menu = submenuOf(link);
		if (menu) {
			if (link === this._pressed && isOpen(link)) {
				this.dismiss();
				return;
			}
			if (link.closest('ul') === this._bar) this._pressed = link;
			this._show(link, event);
			// Keys click too, and go on in what has opened.
			if (event.detail === 0) entriesOf(menu)[0]?.focus();
			return;
		}
		this.hideAll();
		this._events.onSelect(event, link);
	}

	/** A menu may open under a pointer that rests, while people use the keys: only a moving one counts. */
	private _onPointerMove(event: PointerEvent): void {
		const link = (event.target as Element).closest<HTMLElement>('a');
		if (!link || link === this._hovered || event.pointerType !== 'mouse' || !this.isOpen) return;
		this._hovered = link;
		if (!isDisabled(link)) link.focus({ preventScroll: true });
		this._show(link, event);
	}

	/** Tab leads out of the bar, and back to where people were in it. */
	private _keepOneTabStop(target: HTMLElement): void {
		const links = entriesOf(this._bar);
		if (target === this._bar) {
			(links.find(({ tabIndex }) => tabIndex === 0) ?? links[0])?.focus();
			return;
		}
		this._bar.tabIndex = -1;
		const current = links.find((link) => link.parentElement!.contains(target));
		for (const link of links) link.tabIndex = link === current ? 0 : -1;
	}

	// --- Keys

	private _onKeyDown(event: KeyboardEvent): void {
		const link = (event.target as Element).closest<HTMLElement>('a');
		if (!link || event.ctrlKey || event.altKey || event.metaKey) return;
		const isTaken =
			link.closest('ul') === this._bar ? this._moveInBar(link, event) : this._moveInMenu(link, event);
		if (isTaken) this._typed.text = '';
		else if (!this._findTyped(link, event.key)) return;
		event.preventDefault();
		event.stopPropagation();
	}

	private _moveInBar(link: HTMLElement, event: KeyboardEvent): boolean {
		const isWide = this.isOpen;
		switch (keyOf(event)) {
			case 'ArrowDown':
			case 'ArrowUp':
			case ' ':
				this._enter(link, event, event.key === 'ArrowUp' ? -1 : 0);
				return true;
			case 'ArrowRight':
			case 'ArrowLeft': {
				const next = neighbour(link, keyOf(event) === 'ArrowRight' ? 1 : -1);
				next.focus();
				if (isWide) this._show(next, event);
				return true;
			}
			case 'Home':
			case 'End':
				entriesOf(this._bar)
					.at(event.key === 'Home' ? 0 : -1)
					?.focus();
				return true;
		}
		return false;
	}

	private _moveInMenu(link: HTMLElement, event: KeyboardEvent): boolean {
		const menu = link.closest('ul')!;
		switch (keyOf(event)) {
			case 'ArrowDown':
				neighbour(link, 1).focus();
				return true;
			case 'ArrowUp':
				neighbour(link, -1).focus();
				return true;
			case 'Home':
			case 'End':
				entriesOf(menu)
					.at(event.key === 'Home' ? 0 : -1)
					?.focus();
				return true;
			case ' ':
				link.click();
				return true;
			case 'ArrowRight':
				if (submenuOf(link)) this._enter(link, event, 0);
				else this._enter(neighbour(this._topOf(link), 1), event, 0);
				return true;
			case 'ArrowLeft': {
				const opener = openerOf(menu);
				if (opener.closest('ul') === this._bar) this._enter(neighbour(opener, -1), event, 0);
				else {
					opener.focus();
					setOpen(opener, false);
				}
				return true;
			}
		}
		return false;
	}

	/** With the focus on its first entry, or on the last. */
	private _enter(link: HTMLElement, event: Event, position: 0 | -1): void {
		const menu = submenuOf(link);
		this._show(link, event);
		((menu && entriesOf(menu).at(position)) ?? link).focus();
	}

	private _topOf(link: HTMLElement): HTMLElement {
		return entriesOf(this._bar).find(({ parentElement }) => parentElement!.contains(link))!;
	}

	/** The next entry that begins with what has been typed. */
	private _findTyped(link: HTMLElement, key: string): boolean {
		if (key.length !== 1) return false;
		this._typed.add(key);
		// One letter again and again goes through all that begin with it.
		const text = this._typed.text.replace(/^(.)\1+$/, '$1');
		const links = entriesOf(link.closest('ul')!);
		const at = links.indexOf(link);
		// Another letter of the same word may still mean the entry that one is on.
		const from = text.length > 1 ? at : at + 1;
		const inOrder = [...links.slice(from), ...links.slice(0, from)];
		inOrder.find(({ textContent }) => textContent.trim().toLowerCase().startsWith(text))?.focus();
		return true;
	}
}

/** CSS pixels between a menu and the one beside it. */
const GAP = 2;
/** Above a menu's first entry, with its border: that is level with the entry that has opened it. */
const PADDING = 5;

function submenuOf(link: HTMLElement): HTMLUListElement | null {
	return link.parentElement!.querySelector(':scope > ul');
}

function openerOf(menu: Element): HTMLElement {
	return menu.parentElement!.querySelector<HTMLElement>(':scope > a')!;
}

const isOpen = (link: HTMLElement) => link.classList.contains('highlighted');
const isDisabled = (link: HTMLElement) => link.classList.contains('disabled');

function setOpen(link: HTMLElement, open: boolean): void {
	link.classList.toggle('highlighted', open);
	link.ariaExpanded = String(open);
	const menu = submenuOf(link);
	if (!menu?.isConnected || !menu.matches('ul ul ul')) return;
	// In the top layer, as Safari cuts it off at the menu around it.
	menu.popover = 'manual';
	menu.togglePopover(open);
	if (open) placeBeside(link, menu);
}

/**
 * Where there is room, from the entry's top on. Not by the style sheet: Safari finds no anchor in the menu around
 * the one that it places.
 */
function placeBeside(link: HTMLElement, menu: HTMLElement): void {
	const entry = link.getBoundingClientRect();
	const { offsetWidth: width, offsetHeight: height } = menu;
	const sides = [entry.right + GAP, entry.left - GAP - width];
	if (getComputedStyle(menu).direction === 'rtl') sides.reverse();
	const left = sides.find((side) => side >= 0 && side + width <= innerWidth) ?? sides[0];
	const top = Math.max(0, Math.min(entry.top - PADDING, innerHeight - height));
	menu.style.left = `${left}px`;
	menu.style.top = `${top}px`;
}

/** Those that can be chosen, in their order. */
function entriesOf(menu: Element): HTMLElement[] {
	const links = [...menu.querySelectorAll<HTMLElement>(':scope > li:not([hidden]) > a:not([hidden])')];
	return links.filter((link) => !isDisabled(link));
}

/** The next one to that side, around the end. */
function neighbour(link: HTMLElement, step: 1 | -1): HTMLElement {
	const links = entriesOf(link.closest('ul')!);
	return links[(links.indexOf(link) + step + links.length) % links.length] ?? link;
}

/** From right to left, "on" is the left arrow. */
function keyOf({ key, target }: KeyboardEvent): string {
	const isRightToLeft = getComputedStyle(target as Element).direction === 'rtl';
	if (!isRightToLeft) return key;
	return key === 'ArrowLeft' ? 'ArrowRight' : key === 'ArrowRight' ? 'ArrowLeft' : key;
}
