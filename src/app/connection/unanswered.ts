/**
 * What the user has done and the server hasn't answered yet, in its order. After a drop of the line this says
 * what is sent again, and what is dropped with a warning. Whatever else the client sends, it asks for anew in each
 * session. A feature whose messages the user would miss gives them a row here.
 *
 * Input has numbers, and the server names the newest that it has applied, so the rest can be sent again without
 * doubling anything. Commands and insertions have none: one that follows input which hasn't arrived hasn't either,
 * but one right behind the newest input applied may have.
 */

import { selectCellRange } from '../../protocol/cells';
import { dialogEvent } from '../../protocol/dialogs/windows';
import { contentControlEvent } from '../../protocol/fields';
import { filePickerResult, insertFile, videoPoster } from '../../protocol/files';
import { key, mouse, pasteHeader, removeTextContext, textInput, vyx } from '../../protocol/input';
import { VYXKey } from '../../protocol/keys';
import { KEY_MASK } from '../../protocol/modifiers';
import { setClientPart } from '../../protocol/parts';
import { MessageParser } from './MessageParser';

/** What a message does to the text decides whether it may follow something that was dropped. */
type Kind =
	| 'typing'
	/** Takes away what stands beside the caret. */
	| 'removal'
	/** The mouse, keys that write nothing, and cells that the client has chosen. */
	| 'move'
	/** The release of a key. */
	| 'release'
	/** Has no number; its result answers it, or the next number. */
	| 'command'
	/** Has no number either. The connection sends one right behind it. */
	| 'insertion'
	/** Goes to another sheet or slide, or to a place in a text: what follows is meant for there. Sent twice, it does no harm. */
	| 'part';

/** What isn't here is never sent again. */
const rows: [form: { prefix: string }, kind: Kind | ((input: MessageParser) => Kind | undefined)][] = [
	[textInput, inDocument('typing')],
	[removeTextContext, inDocument('removal')],
	[key, kindOfKey],
	[mouse, 'move'],
	[selectCellRange, 'move'],
	[vyx, 'command'],
	[pasteHeader, 'insertion'],
	[insertFile, 'insertion'],
	[contentControlEvent, 'insertion'],
	[videoPoster, 'insertion'],
	[filePickerResult, 'insertion'],
	// A change names the whole text.
	[dialogEvent, ({ message }) => (message.includes('"cmd":"change"') ? 'part' : 'insertion')],
	[setClientPart, 'part'],
];
/** What comes by need adds its own. */
export const kinds = new Map(rows.map(([{ prefix }, kind]) => [prefix.trim(), kind]));

const typingKeys = [VYXKey.RETURN, VYXKey.TAB];
const removingKeys = [VYXKey.BACKSPACE, VYXKey.DELETE, VYXKey.DELETE_TO_BEGIN_OF_PARAGRAPH];

/** A window that the server paints answers by a picture, which names no input. */
function inDocument(kind: Kind) {
	return (input: MessageParser) => (input.value('id') === '0' ? kind : undefined);
}

function kindOfKey(input: MessageParser): Kind {
	if (input.value('type') === 'up') return 'release';
	const code = Number(input.value('key')) & KEY_MASK;
	if (typingKeys.includes(code)) return 'typing';
	return removingKeys.includes(code) ? 'removal' : 'move';
}

interface Sent {
	message: string | Blob;
	kind: Kind;
	sequence?: number;
	/** It went out on some line, and so may have arrived. */
	hasLeft: boolean;
}

export class Unanswered {
	private _sent: Sent[] = [];

	/** Keeps the message if it is one that the user would miss, and says of which kind it is then. */
	keep(message: string | Blob, hasLeft: boolean): Kind | undefined {
		const input = typeof message === 'string' ? new MessageParser(message) : undefined;
		// Only pastes are binary.
		const known = input ? kinds.get(input.command) : 'insertion';
		if (!known || input?.isHover) return undefined;
		const kind = typeof known === 'string' ? known : known(input!);
		if (!kind) return undefined;
		this._sent.push({ message, kind, sequence: input?.sequence, hasLeft });
		return kind;
	}

	/** The server has applied all input up to this number, and so what was sent before it. */
	applied(newest: number): void {
		const last = this._sent.findLastIndex(({ sequence = Infinity }) => sequence <= newest);
		this._sent.splice(0, last + 1);
	}

	/** The result of a command has come. */
	ran(command: string): void {
		const name = (message: string | Blob) => /^vyx ([^\s?]+)/.exec(String(message))?.[1];
		const at = this._sent.findIndex(({ message }) => name(message) === command.split('?', 1)[0]);
		if (at >= 0) this._sent.splice(at, 1);
	}

	/** Whether anything is among it that the server answers at once. */
	get isAnswerDue(): boolean {
		return this._sent.some(({ kind }) => kind === 'typing' || kind === 'removal' || kind === 'insertion');
	}

	/** What to send again, once the server has named the newest input applied; and whether anything was dropped. */
	afterDrop(): { again: (string | Blob)[]; dropped: boolean } {
		let mayHaveArrived = true;
		let dropped = false;
		// Until the caret is moved, a deletion or a command would meet another text than it was meant for.
		let isTextUncertain = false;
		this._sent = this._sent.filter(({ kind, sequence, hasLeft }) => {
			if (kind === 'part') return true;
			if (sequence !== undefined || !hasLeft) mayHaveArrived = false;
			if (mayHaveArrived) dropped = isTextUncertain = true;
			else if (kind === 'move') isTextUncertain = false;
			return !mayHaveArrived && !(isTextUncertain && (kind === 'removal' || kind === 'command'));
		});
		for (const sent of this._sent) sent.hasLeft = true;
		return { again: this._sent.map(({ message }) => message), dropped };
	}

	/** The session is over. Tells whether anything may be missing. */
	forget(): boolean {
		return this._sent.splice(0).some(({ kind }) => !['move', 'release', 'part'].includes(kind));
	}

	/**
	 * The server has a new view, and can't say what has arrived of what was sent. Tells whether anything may be
	 * missing.
	 */
	forgetSent(): boolean {
		const unsent = this._sent.filter(({ hasLeft }) => !hasLeft);
		this._sent = this._sent.filter(({ hasLeft }) => hasLeft);
		const isMissing = this.forget();
		this._sent = unsent;
		return isMissing;
	}

	/** What there was no line for, in its order. */
	takeUnsent(): (string | Blob)[] {
		const unsent = this._sent.filter(({ hasLeft }) => !hasLeft);
		this._sent = this._sent.filter(({ hasLeft }) => hasLeft);
		return unsent.map(({ message }) => message);
	}
}
