/** A small chip with a value. Its owner moves it about and can show several at once, as the rulers do. */

import { iconAddresses } from '../../app/icons/iconAddresses';
import './ValueTooltip.css';

export interface ValueTooltipContent {
	value: string;
	/** The one that changes. It alone has a label and an icon. */
	focused: boolean;
	label?: string;
	iconName?: string;
}

/** CSS pixels between the pointer and the chip. */
const GAP = 12;

export class ValueTooltip {
	private readonly _element = document.createElement('div');

	constructor() {
		this._element.className = 'vexa-value-tooltip';
		// What it says stands at the control too.
		this._element.ariaHidden = 'true';
		this.hide();
		document.body.append(this._element);
	}

	render({ value, focused, label, iconName }: ValueTooltipContent): void {
		this._element.classList.toggle('vexa-value-tooltip--focused', focused);
		this._element.textContent = focused && label ? `${label}: ${value}` : value;
		if (!focused || !iconName) return;
		const icon = document.createElement('span');
		icon.className = 'vexa-value-tooltip-icon';
		icon.style.backgroundImage = `url("${iconAddresses.getImageURL(iconName)}")`;
		this._element.prepend(icon);
	}

	show(): void {
		this._element.style.display = 'block';
	}

	hide(): void {
		this._element.style.display = 'none';
	}

	isVisible(): boolean {
		return this._element.style.display === 'block';
	}

	/** Right below the pointer, or on its other side where the window ends. */
	placeNearPoint(x: number, y: number): void {
		const { offsetWidth: width, offsetHeight: height } = this._element;
		const left = x + GAP + width > innerWidth ? x - width - GAP : x + GAP;
		const top = y + GAP + height > innerHeight ? y - height - GAP : y + GAP;
		this.setPosition(Math.max(0, left), Math.max(0, top));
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
