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
			return text !== undefined && caretMoves.placeCaretAt(press.place, text) && letGo();
		},
		clicks(press, count) {
			const text = manager.meansMoreAt(press.place) ? undefined : textAt(press);
			if (text === undefined || count > 3) return false;
			const isSelected =
				count === 2
					? caretMoves.selectWordAt(press.place, text)
					: caretMoves.selectParagraphAt(press.place, text);
			return isSelected && letGo();
		},
		select(press): LocalDrag | undefined {
			const text = textAt(press);
			const anchor = text === undefined ? undefined : caretMoves.anchorAt(press.place, text);
			if (text === undefined || !anchor) return undefined;
			return {
				scrolls: true,
				moveTo(place) {
					const isInText = manager.textFrameAt(place) === text;
					return isInText && caretMoves.selectTo(place, text, anchor) ? this : undefined;
				},
				end: letGo,
			};
		},
	};
}

/** The bar for what is selected comes only now. */
function letGo(): true {
	app.map.contextToolbar?.setLastInputEventType({ input: 'mouse', type: 'buttonup' });
	return true;
}
