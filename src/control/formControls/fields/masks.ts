/** Fields with a place for each character: what is typed takes the places that are free, and nothing ever moves. */

export interface MaskedText {
	readonly value: string;
	/** Of the selection. */
	readonly start: number;
	readonly end: number;
}

const FIXED = 'L';

/** What the places take. */
const taken = new Map([
	['a', /^\p{L}$/u],
	['N', /^\p{Nd}$/u],
	['n', /^[\p{Nd} ]$/u],
	['c', /^[\p{L}\p{Nd}]$/u],
	['x', /^[\u0020-\uffff]$/],
]);
taken.set('A', taken.get('a')!);
taken.set('C', taken.get('c')!);
taken.set('X', taken.get('x')!);

/**
 * Does an edit as the browser names it ("insertText", "deleteContentBackward"). The masks have a character for each
 * place: what it takes, and what it shows while it is empty.
 */
export function editByMask(
	editMask: string,
	literalMask: string,
	{ value, ...selection }: MaskedText,
	inputType: string,
	typed: string,
): MaskedText {
	const { length } = editMask;
	const literal = literalMask.slice(0, length).padEnd(length);
	const places = [...unitsOf(value.slice(0, length)), ...unitsOf(literal.slice(value.length))];
	const [start, end] = [selection.start, selection.end].map((place) => Math.min(place, length));
	const before = places.join('');
	const isFree = (place: number) => editMask[place] !== FIXED;
	const nextFree = (place: number) => {
		while (place < length && !isFree(place)) place++;
		return place;
	};
	const at = (caret: number): MaskedText => ({ value: places.join(''), start: caret, end: caret });
	for (let place = start; place < end; place++) places[place] = literal[place];

	if (inputType.startsWith('delete')) {
		if (start !== end) return at(start);
		let place = start;
		if (inputType.includes('Backward')) {
			do place--;
			while (place >= 0 && !isFree(place));
		} else place = nextFree(start);
		if (place < 0 || place >= length) return at(start);
		places[place] = literal[place];
		return at(place);
	}

	let caret = start;
	let isAnyTaken = false;
	for (const character of typed) {
		const place = nextFree(caret);
		if (place >= length) break;
		const written = writtenAt(editMask[place], character);
		if (written !== undefined) {
			places[place] = written;
			caret = place + 1;
			isAnyTaken = true;
			continue;
		}
		// Who types what stands there anyway goes on behind it.
		const fixed = editMask.indexOf(FIXED, caret);
		if (fixed >= 0 && literal[fixed] === character) caret = fixed + 1;
	}
	if (!isAnyTaken && start !== end) return { value: before, start, end };
	return at(nextFree(caret));
}

/** Nothing where the place doesn't take the character. */
function writtenAt(mask: string, character: string): string | undefined {
	if (character.length !== 1 || !taken.get(mask)?.test(character)) return undefined;
	const capital = 'ACX'.includes(mask) ? character.toLocaleUpperCase() : character;
	return capital.length === 1 ? capital : character;
}

/** Places count as carets do. */
const unitsOf = (text: string) => text.split('');

const isRefused = new Set(['historyUndo', 'historyRedo', 'insertFromDrop', 'deleteByDrag']);

export function typeByMask(input: HTMLInputElement, editMask: string, literalMask: string): void {
	const read = (): MaskedText => ({
		value: input.value,
		start: input.selectionStart ?? 0,
		end: input.selectionEnd ?? 0,
	});
	const write = ({ value, start, end }: MaskedText) => {
		input.value = value;
		input.setSelectionRange(start, end);
	};
	let committed = input.value;
	/** What stood there when an input method began to write freely. */
	let composed: MaskedText | undefined;

	input.addEventListener('beforeinput', (event) => {
		const { isComposing, inputType, data, dataTransfer } = event;
		if (isComposing || inputType.includes('Composition')) return;
		if (!isRefused.has(inputType) && !/^(insert|delete)/.test(inputType)) return;
		event.preventDefault();
		if (isRefused.has(inputType)) return;
		const typed = data ?? dataTransfer?.getData('text/plain') ?? '';
		write(editByMask(editMask, literalMask, read(), inputType, typed));
	});
	input.addEventListener('compositionstart', () => {
		composed = read();
	});
	input.addEventListener('compositionend', ({ data }) => {
		if (composed) write(editByMask(editMask, literalMask, composed, 'insertText', data));
		composed = undefined;
	});

	const note = () => {
		committed = input.value;
	};
	input.addEventListener('focus', note);
	input.addEventListener('change', note);
	input.addEventListener('blur', () => {
		if (composed) write(composed);
		composed = undefined;
		// The browser doesn't count what it hasn't written itself.
		if (input.value !== committed) input.dispatchEvent(new Event('change', { bubbles: true }));
	});
}
