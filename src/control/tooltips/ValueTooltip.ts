/** A small chip with a value. Its owner moves it about and can show several at once, as the rulers do. */

import './ValueTooltip.css';

export interface ValueTooltipContent {
	value: string;
	/** The one that changes. It alone has a label. */
	focused: boolean;
	label?: string;
}

export class ValueTooltip {
	private readonly _element = document.createElement('div');

	constructor() {
		this._element.className = 'vexa-value-tooltip';
		// What it says stands at the control too.
		this._element.ariaHidden = 'true';
		this.hide();
		document.body.append(this._element);
	}

	render({ value, focused, label }: ValueTooltipContent): void {
		this._element.classList.toggle('vexa-value-tooltip--focused', focused);
		this._element.textContent = focused && label ? `${label}: ${value}` : value;
	}

	show(): void {
		this._element.style.display = 'block';
	}

	hide(): void {
		this._element.style.display = 'none';
	}

	/** CSS pixels of the window. */
	setPosition(left: number, top: number): void {
		this._element.style.left = `${left}px`;
		this._element.style.top = `${top}px`;
	}

	get offsetWidth(): number {
		return this._element.offsetWidth;
	}

	destroy(): void {
		this._element.remove();
	}
}
