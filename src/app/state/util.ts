/** Small services that many rooms, extensions and host pages use; `app.util`. */

import { console } from '../../core/console';
import { stamp } from '../../core/stamp';
import { Browser } from '../../dom/Browser';

let measure: CanvasRenderingContext2D | null | undefined;

export const util = {
	stamp,
	isArray: Array.isArray,
	requestAnimFrame: (run: () => void, context?: unknown) => requestAnimationFrame(() => run.call(context)),
	cancelAnimFrame: (id: number) => cancelAnimationFrame(id),

	/** The product's display name: the integrator's, or our own. */
	getProductName: (): string => window.brandProductName || 'Vexa',

	toggleFullScreen(): void {
		const switched = document.fullscreenElement
			? document.exitFullscreen()
			: document.documentElement.requestFullscreen();
		// The browser allows it only right after a click or a key.
		switched.catch((error) => console.warn('No full screen:', error));
	},

	/** A shortcut as it is written on the machine's keyboard. */
	replaceCtrlAltInMac: (shortcut: string): string =>
		Browser.mac ? shortcut.replace('Ctrl', '⌘').replace('Alt', '⌥') : shortcut,

	/** Pixels; `font` is a font of the canvas, such as "12px sans-serif". */
	getTextWidth(text: string, font: string): number {
		measure ??= document.createElement('canvas').getContext('2d');
		if (!measure) return 0;
		measure.font = font;
		return measure.measureText(text).width;
	},
};

export type AppUtil = typeof util;
