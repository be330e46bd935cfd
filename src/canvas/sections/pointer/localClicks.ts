/** Clicks that the client answers itself: see `presses.ts`. What nobody takes goes to the server. */

import { QFButtons, VYXModifier } from '../../../protocol/modifiers';
import type { ClickInfo, MouseControl } from './MouseControl';
import { type PressPlace, pressTakers } from './presses';

const { SHIFT, ALT } = VYXModifier;

/** These clicks go through the objects that lie on each other, and never count as a double click. */
export function isAltClick(modifier: number): boolean {
	return modifier === ALT || modifier === (ALT | SHIFT);
}

export const localClicks = {
	takeAltClick(this: MouseControl, click: ClickInfo): boolean {
		const press = this._pressOf(click);
		return Boolean(press && pressTakers.first((taker) => taker.altClick?.(press)));
	},

	takeFirstClick(this: MouseControl, click: ClickInfo): boolean {
		const press = this._pressOf(click);
		return Boolean(press && pressTakers.first((taker) => taker.click?.(press)));
	},

	takeMultiClick(this: MouseControl, click: ClickInfo, count: number): boolean {
		const press = click.modifier ? undefined : this._pressOf(click);
		return Boolean(press && pressTakers.first((taker) => taker.clicks?.(press, count)));
	},

	/** Only of the left button. */
	_pressOf(this: MouseControl, click: ClickInfo): PressPlace | undefined {
		if (click.buttons !== QFButtons.left) return undefined;
		return { place: this.toDocumentPoint(click.sendingPosition), modifier: click.modifier };
	},
};
