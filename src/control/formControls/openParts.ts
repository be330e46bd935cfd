/** What opens below a control: a list of entries, a calendar, a menu. */

import { app } from '../../core/app';
import type { FormControlLayer } from './VectorFormControlLayer';

/**
 * The functions hang on the element itself, so whoever finds the part in the document can close it
 * or hand it keys, and no list of open parts has to be kept.
 */
interface OpenPart extends HTMLElement {
	/**
	 * Set by _openUnder; until then there is nothing to close.
	 */
	closePart?(): void;
	/** The keyboard stays in the control: it hands on the keys. True when one is done with. */
	takeKey?(key: string): boolean;
}

export const openParts = {
	/** Gives what closes it. */
	_openUnder(this: FormControlLayer, wrapper: HTMLElement, part: OpenPart, onClose?: () => void): () => void {
		// One abort takes both listeners off the window.
		const closing = new AbortController();
		const { signal } = closing;
		part.classList.add('vector-form-open-part');
		// Raises the control with its part above its neighbours while it is open.
		wrapper.style.zIndex = '1';
		wrapper.append(part);
		const close = () => {
			// Has to be asked before the part is removed, because a removed element loses the
			// focus.
			const hadFocus = part.contains(document.activeElement);
			closing.abort();
			part.remove();
			wrapper.style.zIndex = '';
			onClose?.();
			// Just when the part had the focus: after a press elsewhere it must not be pulled back
			// here.
			if (hadFocus) this._focusTarget(wrapper)?.focus({ preventScroll: true });
			// The control may have changed meanwhile.
			app.sectionContainer.requestReDraw();
		};
		// A press inside the wrapper doesn't close the part. Otherwise the control's own button
		// would find it closed and open it again.
		const onPress = ({ target }: Event) => wrapper.contains(target as Node) || close();
		const onKey = (event: KeyboardEvent) => {
			if (event.key !== 'Escape') return;
			event.preventDefault();
			event.stopPropagation();
			close();
		};
		window.addEventListener('pointerdown', onPress, { capture: true, signal });
		// Captured at the window, Escape arrives here before it gets to the control. It closes the
		// part and goes no further; the handler in _addKeys would give the focus to the map.
		window.addEventListener('keydown', onKey, { capture: true, signal });
		part.closePart = close;
		return close;
	},

	_openPartOf(this: FormControlLayer, wrapper: HTMLElement): OpenPart | null {
		return wrapper.querySelector<OpenPart>('.vector-form-open-part');
	},

	/** Whether there was one. */
	_closeOpenPart(this: FormControlLayer, wrapper: HTMLElement): boolean {
		const part = this._openPartOf(wrapper);
		part?.closePart?.();
		// Lets a caller use one press for both: close what is open, or else open it.
		return part !== null;
	},

	/** The entries of a list or a menu, one of which is chosen. */
	_openEntries(
		this: FormControlLayer,
		wrapper: HTMLElement,
		role: 'listbox' | 'menu',
		entries: readonly { text: string; isEnabled?: boolean }[],
		take: (index: number) => void,
	): void {
		const part: OpenPart = document.createElement('div');
		part.className = 'jsdialog ui-listbox';
		part.role = role;
		part.id = 'form-control-entries';
		const owner = this._focusTarget(wrapper);
		part.ariaLabel = owner?.ariaLabel ?? '';
		const rows = entries.map(({ text, isEnabled = true }, index) => {
			const row = document.createElement('div');
			row.className = 'vector-form-row';
			row.role = role === 'menu' ? 'menuitem' : 'option';
			row.id = `form-control-entry-${index}`;
			row.textContent = text;
			if (!isEnabled) row.ariaDisabled = 'true';
			row.addEventListener('click', () => {
				// A row that isn't enabled ignores the click and leaves the part open.
				if (!isEnabled) return;
				// The part is gone before the choice is acted on. close is assigned further down,
				// but no click can come before that.
				close();
				take(index);
			});
			return row;
		});
		part.append(...rows);
		let current = -1;
		// Moves a mark through the rows while the focus stays in the control. From -1 both arrows
		// mark row 0. Enter without a marked row gives false, so the control gets the key as
		// usual.
		part.takeKey = (key) => {
			const last = rows.length - 1;
			if (key === 'Enter' && current >= 0) {
				// Goes through the row's own listener, so a row that isn't enabled does nothing
				// here either, though the key counts as taken.
				rows[current].click();
				return true;
			}
			if (key === 'ArrowDown') current = Math.min(current + 1, last);
			else if (key === 'ArrowUp') current = Math.max(current - 1, 0);
			else return false;
			for (const [index, row] of rows.entries()) row.classList.toggle('current', index === current);
			// The focus doesn't move, so this is how a screen reader learns of the marked row.
			owner?.setAttribute('aria-activedescendant', rows[current].id);
			return true;
		};
		// However the part is closed, the owner loses its references to elements that are gone.
		const close = this._openUnder(wrapper, part, () => {
			owner?.removeAttribute('aria-activedescendant');
			owner?.removeAttribute('aria-controls');
			if (owner) owner.ariaExpanded = 'false';
		});
		owner?.setAttribute('aria-controls', part.id);
		if (owner) owner.ariaExpanded = 'true';
	},
};
