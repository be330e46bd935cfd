/** While the handle of the selected cells is dragged: what the last cell would say, beside the pointer. */

import type { DocumentView } from '../../map/DocumentView';
import { ValueTooltip } from '../tooltips/ValueTooltip';

export class FillPreview {
	private readonly _chip = new ValueTooltip();
	private _isPressed = false;

	constructor(map: DocumentView) {
		const options = { signal: map.signal, capture: true, passive: true };
		document.addEventListener('pointerdown', () => this._setPressed(true), options);
		for (const type of ['pointerup', 'pointercancel'])
			document.addEventListener(type, () => this._setPressed(false), options);
		document.addEventListener('pointermove', (event) => this._follow(event), options);
		map.on('openautofillpreviewpopup', ({ data }) => this._show(data.text), map.signal);
	}

	/** News may come when the drag is over. */
	private _show(value = ''): void {
		if (!this._isPressed) return;
		this._chip.render({ value, focused: true });
		this._chip.show();
	}

	private _follow({ clientX, clientY }: PointerEvent): void {
		if (this._isPressed) this._chip.placeNearPoint(clientX, clientY);
	}

	private _setPressed(isPressed: boolean): void {
		this._isPressed = isPressed;
		this._chip.hide();
	}
}
