/** Which control has the keyboard, and which gets it next. */

import { app } from '../../core/app';
import type { FocusRegion } from '../../map/view/focusRing';
import type { FormControlLayer } from './VectorFormControlLayer';

const focusable = [
	'.vector-form-field:enabled',
	'.vector-form-list',
	'.vector-form-value',
	'.vector-form-image-box',
	':is([type="checkbox"], [type="radio"]):enabled',
	'button.ui-pushbutton:enabled',
].join();

/** CSS pixels that stay free around a control when the page is scrolled to it. */
const MARGIN = 20;

/** Only for looking at. */
const idle = ['tableControl', 'navigationBar'];

export const focusOrder = {
	/** For F6. It leads back to the control that had the keyboard last. */
	_region(this: FormControlLayer): FocusRegion {
		const hasFocus = () => this._holder?.contains(document.activeElement) ?? false;
		const target = () => {
			const order = this._inTabOrder().filter((id) => this._takesFocus(id, true));
			return order.find((id) => id === this._lastFocused) ?? order[0];
		};
		return {
			available: () => target() !== undefined,
			hasFocus,
			focus: () => {
				this._focusControl(target());
				this._bringIntoSight();
				return hasFocus();
			},
		};
	},

	_focusTarget(this: FormControlLayer, wrapper: HTMLElement): HTMLElement | null {
		return wrapper.querySelector<HTMLElement>(focusable);
	},

	_takesFocus(this: FormControlLayer, id: number, byTab = false): boolean {
		const entry = this._elements.get(id);
		if (!entry) return false;
		const { disabled, kind = '', tabStop } = entry.primitive;
		if (disabled || idle.includes(kind) || (byTab && tabStop === false)) return false;
		return this._focusTarget(entry.element) !== null;
	},

	/** Those without a place of their own come last, as they stand on the page. */
	_inTabOrder(this: FormControlLayer): number[] {
		const placeOf = (id: number) => this._elements.get(id)?.primitive.tabIndex || Number.MAX_VALUE;
		return [...this._shownOrder].sort((a, b) => placeOf(a) - placeOf(b));
	},

	/** On to the next one, and from the last to the first. */
	_moveFocus(this: FormControlLayer, fromId: number, forward: boolean): void {
		const order = this._inTabOrder();
		const from = order.indexOf(fromId);
		if (from < 0) return;
		const around = [...order.slice(from + 1), ...order.slice(0, from)];
		if (!forward) around.reverse();
		const next = around.find((id) => this._takesFocus(id, true));
		if (next === undefined) return;
		this._focusControl(next);
		// As browsers do: what is typed takes the place of what was there.
		const { activeElement } = document;
		if (activeElement instanceof HTMLInputElement && isText(activeElement)) activeElement.select();
		this._bringIntoSight();
	},

	/** Scrolls the page until the control that has the keyboard can be seen. */
	_bringIntoSight(this: FormControlLayer): void {
		const control = document.activeElement?.closest('.vector-form-control')?.getBoundingClientRect();
		const frame = this._holder?.getBoundingClientRect();
		if (!control || !frame) return;
		const way = (start: number, end: number, length: number) => {
			if (start < 0) return start - MARGIN;
			// The beginning of what is too large for the frame.
			return end > length ? Math.min(end - length, start) + MARGIN : 0;
		};
		const x = way(control.left - frame.left, control.right - frame.left, frame.width);
		const y = way(control.top - frame.top, control.bottom - frame.top, frame.height);
		if (x || y) app.activeDocument.activeLayout.scroll(x * app.dpiScale, y * app.dpiScale);
	},

	_focusControl(this: FormControlLayer, id: number): void {
		const entry = this._elements.get(id);
		if (entry) this._focusTarget(entry.element)?.focus({ preventScroll: true });
	},

	/** Forms may ask for it. Whoever writes in the document already, or elsewhere on the page, goes on. */
	_focusFirstControl(this: FormControlLayer): void {
		const wish = app.map.stateChangeHandler.getItemValue('.vyx:AutoControlFocus');
		if (wish === undefined) return;
		const wasDesignMode = this._leavingDesignMode;
		this._autoFocusPending = this._leavingDesignMode = false;
		const isInDocument = app.map.hasFocus() || app.map._docLayer._preview?.hasSlideFocus();
		const isElsewhere = document.activeElement !== document.body && !isInDocument;
		if (isElsewhere || app.file.textCursor.visible) return;
		const first = String(wish) === 'true' ? this._inTabOrder().find((id) => this._takesFocus(id)) : undefined;
		if (first !== undefined) this._focusControl(first);
		else if (wasDesignMode) app.map.focus();
	},

	/** The control was made anew under who had the keyboard in it. */
	_focusAgain(this: FormControlLayer, id: number, before: Element): void {
		const wrapper = this._elements.get(id)!.element;
		const target = this._focusTarget(wrapper);
		if (!target || !this._takesFocus(id)) {
			app.map.focus();
			return;
		}
		target.focus({ preventScroll: true });
		if (!isText(target)) return;
		const end = target.value.length;
		if (isText(before) && before.value === target.value) {
			const { selectionStart, selectionEnd, selectionDirection } = before;
			target.setSelectionRange(selectionStart, selectionEnd, selectionDirection ?? undefined);
		} else target.setSelectionRange(end, end);
	},
};

function isText(element: Element): element is HTMLInputElement | HTMLTextAreaElement {
	return (
		element instanceof HTMLTextAreaElement || (element instanceof HTMLInputElement && element.type === 'text')
	);
}
