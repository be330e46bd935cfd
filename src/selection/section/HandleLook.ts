/** How handles and outlines over selected objects look. */

import { app } from '../../core/app';
import { themeColor } from '../../dom/themeColor';

/** CSS pixels: the side of a square, or across a circle. */
const widths = { framing: 10 };

export const HandleLook = {
	/** In core pixels. */
	widthOf: (kind: keyof typeof widths): number => widths[kind] * app.dpiScale,

	/** Of handles, and of what is being drawn. */
	get outlineColour(): string {
		return themeColor('--color-selection');
	},
};
