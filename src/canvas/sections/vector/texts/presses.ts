/** Presses in texts whose pages are drawn from what is on them: they move the caret and select, ahead of the server. */

import type { PennarVectorManager } from '../../../../app/vector/texts/PennarVectorManager';
import { app } from '../../../../core/app';
import type { LocalDrag, PressPlace, PressTaker } from '../../pointer/presses';

/** While one of them is on, the server applies something where the button comes up. */
const appliedOnRelease = ['.vyx:FormatPaintbrush', '.vyx:CharBackgroundExt'];

export function textPresses(manager: PennarVectorManager): PressTaker {
	const { caretMoves } = manager;
	const textAt = ({ place, modifier }: PressPlace) => {
		const isOfServer = appliedOnRelease.some((name) => app.map.stateChangeHandler.statusOf(name).isOn);
		return modifier || isOfServer ? undefined : manager.textFrameAt(place);
	};
	return {
		click(press) {
			const text = manager.meansMoreAt(press.place) ? undefined : textAt(press);
			return text !== undefined && caretMoves.placeCaretAt(press.place, text);
		},
		clicks(press, count) {
			const text = manager.meansMoreAt(press.place) ? undefined : textAt(press);
			if (text === undefined || count > 3) return false;
			return count === 2
				? caretMoves.selectWordAt(press.place, text)
				: caretMoves.selectParagraphAt(press.place, text);
		},
		select(press): LocalDrag | undefined {
			const text = textAt(press);
			const anchor = text === undefined ? undefined : caretMoves.anchorAt(press.place, text);
			if (text === undefined || !anchor) return undefined;
			return {
				scrolls: true,
				moveTo(place) {
					if (manager.textFrameAt(place) !== text) return undefined;
					caretMoves.selectTo(place, text, anchor);
					return this;
				},
				end() {},
			};
		},
	};
}
