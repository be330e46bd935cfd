/** Reads the colours and widths that a style sheet gives an element, for what is drawn on the canvas. */
export class CStyleData {
	constructor(private readonly _element: Element) {}

	getPropValue(name: string): string {
		return getComputedStyle(this._element).getPropertyValue(name);
	}

	/** A length in "px" gives its number. */
	getFloatPropValue(name: string): number {
		return Number.parseFloat(this.getPropValue(name));
	}
}
