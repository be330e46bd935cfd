/** Presses in text that the client draws itself: they move the caret and select, ahead of the server. */

import type { CaretMoves } from '../../../app/vector/carets/CaretMoves';
import { app } from '../../../core/app';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import { VYXModifier } from '../../../protocol/modifiers';
import type { LocalDrag, PressPlace, PressTaker } from '../pointer/presses';

/** Where texts lie. Places are those of the document. */
export interface PressedTexts {
	readonly caretMoves: CaretMoves;
	/** The text there. */
	textFrameAt(place: SimplePoint): number | undefined;
	/** Whether a press there is about more than letters: a link, a field or a picture. */
	meansMoreAt(place: SimplePoint): boolean;
	/** Whether a drag that begins there carries something, and selects no letters. */
	isCarriedAt?(place: SimplePoint): boolean;
	/** Who goes on with a drag that has left its text, if not the server. */
	dragBeyond?(from: SimplePoint, to: SimplePoint): LocalDrag | undefined;
}

/** While one of them is on, the server applies something where the button comes up. */
const appliedOnRelease = ['.vyx:FormatPaintbrush', '.vyx:CharBackgroundExt'];

export function textPresses(texts: PressedTexts): PressTaker {
	const { caretMoves } = texts;
	const textAt = ({ place, modifier }: PressPlace) => {
		const isOfServer = appliedOnRelease.some((name) => app.map.stateChangeHandler.statusOf(name).isOn);
		return modifier || isOfServer ? undefined : texts.textFrameAt(place);
	};
	return {
		click({ place, modifier }) {
			const extend = modifier === VYXModifier.SHIFT;
			const text = texts.meansMoreAt(place) ? undefined : textAt({ place, modifier: extend ? 0 : modifier });
			return text !== undefined && caretMoves.placeCaretAt(place, text, extend) && letGo();
		},
		clicks(press, count) {
			const text = texts.meansMoreAt(press.place) ? undefined : textAt(press);
			if (text === undefined || count > 3) return false;
			const isSelected =
				count === 2
					? caretMoves.selectWordAt(press.place, text)
					: caretMoves.selectParagraphAt(press.place, text);
			return isSelected && letGo();
		},
		select(press): LocalDrag | undefined {
			const text = texts.isCarriedAt?.(press.place) ? undefined : textAt(press);
			const anchor = text === undefined ? undefined : caretMoves.anchorAt(press.place, text);
			if (text === undefined || !anchor) return undefined;
			return {
				scrolls: true,
				moveTo(place) {
					const isInText = texts.textFrameAt(place) === text;
					const isHere = isInText && caretMoves.selectTo(place, text, anchor);
					return isHere ? this : texts.dragBeyond?.(press.place, place);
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
