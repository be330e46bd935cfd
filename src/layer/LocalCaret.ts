/**
 * The newest move of the caret that the client has made itself, until a report of the server includes it. What the
 * server says before that is older: its caret is passed over, and what it has selected waits.
 */

import type { TextPosition } from '../core/app';
import type { CursorReport } from '../protocol/cursors';

export interface CaretMove {
	/** The object in whose text it stands. */
	object: number;
	caret: TextPosition;
	/** The number of the message that has told the server. */
	sequence: number;
}

export class LocalCaret {
	private static move?: CaretMove;
	private static held: string[] = [];

	static moved(move: CaretMove): void {
		LocalCaret.move = move;
	}

	static ahead(): CaretMove | undefined {
		return LocalCaret.move;
	}

	/** Whether the report is older than the move. Otherwise the move is over, also where the report names no input. */
	static isAhead({ inputSequence }: CursorReport): boolean {
		const { move } = LocalCaret;
		if (move && inputSequence !== undefined && Number(inputSequence) < move.sequence) return true;
		LocalCaret.move = undefined;
		return false;
	}

	/** True when the message is kept; it comes out again with `takeHeld` or `release`. */
	static hold(textMsg: string): boolean {
		if (LocalCaret.move) LocalCaret.held.push(textMsg);
		return LocalCaret.move !== undefined;
	}

	/** What was kept, in the order in which it came; nothing as long as the move is ahead. */
	static takeHeld(): string[] {
		return LocalCaret.move ? [] : LocalCaret.held.splice(0);
	}

	/** The caret is gone, or another one: the move is over. */
	static release(): string[] {
		LocalCaret.move = undefined;
		return LocalCaret.takeHeld();
	}
}
