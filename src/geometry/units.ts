/**
 * Conversions between the units of a document position: twips (1440 per inch), core pixels (canvas pixels)
 * and CSS pixels. They read the factors in force at each call, as a zoom changes them.
 */

import { app } from '../core/app';

/** To the nearest whole number, halves up. Never -0, which strict comparisons tell from 0. */
export function round(value: number): number {
	return Math.round(value) + 0;
}

export function twipsToCore(twips: number): number {
	return round(twips * app.twipsToPixels);
}

export function coreToTwips(pixels: number): number {
	return round(pixels * app.pixelsToTwips);
}

export function twipsToCss(twips: number): number {
	return round((twips * app.twipsToPixels) / app.dpiScale);
}

export function cssToTwips(pixels: number): number {
	return round(pixels * app.dpiScale * app.pixelsToTwips);
}
