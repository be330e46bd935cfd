/** The engine's key codes, which "key" messages carry together with the bits of `VYXModifier`. */

const digits = ['NUM0', 'NUM1', 'NUM2', 'NUM3', 'NUM4', 'NUM5', 'NUM6', 'NUM7', 'NUM8', 'NUM9'] as const;

// biome-ignore format: one row for each half of the alphabet
const letters = [
	'A', 'B', 'C', 'D', 'E', 'F', 'G', 'H', 'I', 'J', 'K', 'L', 'M',
	'N', 'O', 'P', 'Q', 'R', 'S', 'T', 'U', 'V', 'W', 'X', 'Y', 'Z',
] as const;

// biome-ignore format: as the letters
const functionKeys = [
	'F1', 'F2', 'F3', 'F4', 'F5', 'F6', 'F7', 'F8', 'F9', 'F10', 'F11', 'F12', 'F13',
	'F14', 'F15', 'F16', 'F17', 'F18', 'F19', 'F20', 'F21', 'F22', 'F23', 'F24', 'F25', 'F26',
] as const;

const cursorKeys = ['DOWN', 'UP', 'LEFT', 'RIGHT', 'HOME', 'END', 'PAGEUP', 'PAGEDOWN'] as const;

// biome-ignore format: rows that belong together
const otherKeys = [
	'RETURN', 'ESCAPE', 'TAB', 'BACKSPACE', 'SPACE', 'INSERT', 'DELETE',
	'ADD', 'SUBTRACT', 'MULTIPLY', 'DIVIDE', 'POINT', 'COMMA', 'LESS', 'GREATER', 'EQUAL',
	'OPEN', 'CUT', 'COPY', 'PASTE', 'UNDO', 'REPEAT', 'FIND', 'PROPERTIES', 'FRONT', 'CONTEXTMENU', 'HELP', 'MENU',
	'HANGUL_HANJA', 'DECIMAL', 'TILDE', 'QUOTELEFT', 'CAPSLOCK', 'NUMLOCK', 'SCROLLLOCK',
	'BRACKETLEFT', 'BRACKETRIGHT', 'SEMICOLON', 'QUOTERIGHT',
] as const;

/** Editing steps that have no key of their own; they are sent as if they were keys. */
const editing = [
	'DELETE_TO_BEGIN_OF_LINE',
	'DELETE_TO_END_OF_LINE',
	'DELETE_TO_BEGIN_OF_PARAGRAPH',
	'DELETE_TO_END_OF_PARAGRAPH',
	'DELETE_WORD_BACKWARD',
	'DELETE_WORD_FORWARD',
	'INSERT_LINEBREAK',
	'INSERT_PARAGRAPH',
	'MOVE_WORD_BACKWARD',
	'MOVE_WORD_FORWARD',
	'MOVE_TO_BEGIN_OF_LINE',
	'MOVE_TO_END_OF_LINE',
	'MOVE_TO_BEGIN_OF_PARAGRAPH',
	'MOVE_TO_END_OF_PARAGRAPH',
	'SELECT_BACKWARD',
	'SELECT_FORWARD',
	'SELECT_WORD_BACKWARD',
	'SELECT_WORD_FORWARD',
	'SELECT_WORD',
	'SELECT_LINE',
	'SELECT_PARAGRAPH',
	'SELECT_ALL',
	'SELECT_TO_BEGIN_OF_LINE',
	'SELECT_TO_END_OF_LINE',
	'MOVE_TO_BEGIN_OF_DOCUMENT',
	'MOVE_TO_END_OF_DOCUMENT',
	'SELECT_TO_BEGIN_OF_DOCUMENT',
	'SELECT_TO_END_OF_DOCUMENT',
	'SELECT_TO_BEGIN_OF_PARAGRAPH',
	'SELECT_TO_END_OF_PARAGRAPH',
] as const;

/** Each group starts at 256 times its number, counted from 1; its names take the values from there on. */
const groups = [digits, letters, functionKeys, cursorKeys, otherKeys, editing] as const;

export type KeyName = (typeof groups)[number][number];

export const VYXKey = Object.freeze(
	Object.fromEntries(
		groups.flatMap((names, group) => names.map((name, index) => [name, 256 * (group + 1) + index])),
	),
) as Readonly<Record<KeyName, number>>;
