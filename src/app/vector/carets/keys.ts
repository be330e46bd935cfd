/** The arrow keys in text that the client draws itself. */

import { Browser } from '../../../dom/Browser';
import { VYXKey } from '../../../protocol/keys';
import { VYXModifier } from '../../../protocol/modifiers';
import type { KeyTaker } from '../../keyTable';
import type { CaretMoves } from './CaretMoves';

const { SHIFT, CTRL, ALT } = VYXModifier;
const { LEFT, RIGHT, UP, DOWN } = VYXKey;

export function caretKeys(moves: CaretMoves): KeyTaker {
	const byWord = Browser.mac ? ALT : CTRL;
	const keys = new Map<number, (extend: boolean) => boolean>([
		[LEFT, (extend) => moves.moveCaretByCharacter(-1, extend)],
		[RIGHT, (extend) => moves.moveCaretByCharacter(1, extend)],
		[UP, (extend) => moves.moveCaretByLine(-1, extend)],
		[DOWN, (extend) => moves.moveCaretByLine(1, extend)],
		[LEFT | byWord, (extend) => moves.moveCaretByWord(-1, extend)],
		[RIGHT | byWord, (extend) => moves.moveCaretByWord(1, extend)],
	]);
	return {
		move(key) {
			const move = keys.get(key & ~SHIFT);
			// Home and End lead to a side of the line, also where the caret stands there already.
			if (!move) moves.leaveColumn();
			return move?.((key & SHIFT) !== 0) ?? false;
		},
	};
}
