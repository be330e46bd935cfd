/** The colours of the people in the document: dark enough for white letters. */

const darkColors: readonly (readonly [red: number, green: number, blue: number])[] = [
	[145, 110, 0],
	[17, 106, 222],
	[7, 137, 7],
	[184, 50, 212],
	[220, 44, 72],
	[0, 127, 118],
	[109, 122, 37],
	[99, 115, 152],
	[193, 81, 0],
];

export const viewColors = {
	darkColors,

	/** 0xRRGGBB. -1, which is nobody's view, has a colour too. */
	getViewIdColor(viewId: number): number {
		const [red, green, blue] = darkColors[(viewId + 1) % darkColors.length];
		return (red << 16) | (green << 8) | blue;
	},

	/** 0x007f76 gives "#007f76". */
	rgbToHex(color: number): string {
		return `#${color.toString(16).padStart(6, '0')}`;
	},
};
