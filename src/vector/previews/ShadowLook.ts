/** How the shadow of an object looks, with every value set: the engine leaves out what is as usual. */

import { Matrix2D } from '../../geometry/Matrix2D';

export interface ShadowValues {
	color?: string | null;
	/** In twips, as the blur is. */
	offsetX?: number | null;
	offsetY?: number | null;
	/** From 0, opaque, to 1. */
	transparence?: number | null;
	blur?: number | null;
	/** Against the object's size. */
	sizeX?: number | null;
	sizeY?: number | null;
	/** The point that stays in place when the shadow has another size: a share of the object's width and height. */
	alignX?: number | null;
	alignY?: number | null;
}

export class ShadowLook {
	readonly color: string;
	readonly offsetX: number;
	readonly offsetY: number;
	readonly transparence: number;
	readonly blur: number;
	readonly sizeX: number;
	readonly sizeY: number;
	readonly alignX: number;
	readonly alignY: number;

	constructor(values: ShadowValues) {
		this.color = values.color ?? '#808080';
		this.offsetX = values.offsetX ?? 0;
		this.offsetY = values.offsetY ?? 0;
		this.transparence = values.transparence ?? 0;
		this.blur = values.blur ?? 0;
		this.sizeX = values.sizeX ?? 1;
		this.sizeY = values.sizeY ?? 1;
		this.alignX = values.alignX ?? 0;
		this.alignY = values.alignY ?? 0;
	}

	/** From an object with that size and place to its shadow. */
	matrixFor(width: number, height: number, x: number, y: number): Matrix2D {
		const fixedX = x + this.alignX * width;
		const fixedY = y + this.alignY * height;
		const isScaled = this.sizeX !== 1 || this.sizeY !== 1;
		const scaled = isScaled
			? Matrix2D.IDENTITY.translate(-fixedX, -fixedY).scale(this.sizeX, this.sizeY).translate(fixedX, fixedY)
			: Matrix2D.IDENTITY;
		return scaled.translate(this.offsetX, this.offsetY);
	}
}
