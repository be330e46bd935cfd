/**
 * What the user does: keys, typed text, the mouse, commands, the clipboard. Lines that can change
 * the document are stamped with the next input number when they leave; the server names that number
 * in its answer.
 */

import { sentAs } from './delivery';
import {
	escapeToken,
	excerpt,
	flag,
	jsonForm,
	MessageError,
	type MessageForm,
	number,
	optional,
	payloadOf,
	readJson,
	readTokens,
	text,
	textForm,
	tokenForm,
	unescapeToken,
	word,
} from './forms';
import { VYXKey } from './keys';
import { KEY_MASK } from './modifiers';

/** The number with which a line was stamped stands last. Further ahead there may be something that people have written. */
export function inputNumberOf(line: string): number | undefined {
	const number = / sequence=(\d+)\s*$/.exec(line)?.[1];
	return number === undefined ? undefined : Number(number);
}

/** → Typed text. With a selection it takes the selection's place. */
export const textInput = tokenForm('textinput', { id: word, text, sequence: optional(number) });

/** → Deletes characters around the caret, or exactly the selection when there is one. */
export const removeTextContext = tokenForm('removetextcontext', {
	id: word,
	before: number,
	after: number,
	sequence: optional(number),
});

const writingKeys = [
	VYXKey.RETURN,
	VYXKey.TAB,
	VYXKey.BACKSPACE,
	VYXKey.DELETE,
	VYXKey.DELETE_TO_BEGIN_OF_PARAGRAPH,
];

/** → A key. `key` holds the engine's key code with the modifier bits. The line ends with a line feed. */
export const key = sentAs(
	(line) =>
		writingKeys.includes(Number(/ type=input .* key=(\d+)/.exec(line)?.[1]) & KEY_MASK) ? 'work' : 'view',
	withLineFeed(tokenForm('key', { type: word, char: number, key: number, sequence: optional(number) })),
);

/** → A key for a dialog that the server paints. */
export const windowKey = withLineFeed(
	tokenForm('windowkey', { id: word, type: word, char: number, key: number }),
);

/** → The mouse, in document twips. A hover move has no button and no number. */
export const mouse = sentAs(
	(line) => (/^mouse type=move .*\bbuttons=0\b/.test(line) ? 'request' : 'view'),
	tokenForm('mouse', {
		type: word,
		x: number,
		y: number,
		count: number,
		buttons: number,
		modifier: number,
		sequence: optional(number),
	}),
);

/**
 * → The client has moved the caret itself, to a place in the text of an object. With text selected, the anchor is the
 * other end. `index` counts UTF-16 units of the paragraph. `version` is the newest of the pages that the client has: the
 * place is meant by what others had written then.
 */
export const textCaret = sentAs(
	'view',
	tokenForm('textcaret', {
		object: number,
		paragraph: number,
		index: number,
		anchorparagraph: optional(number),
		anchorindex: optional(number),
		version: optional(number),
		sequence: optional(number),
	}),
);

/** → Moves the "start" or the "end" of the selected text to a place, in document twips. */
export const selectText = sentAs('view', tokenForm('selecttext', { type: word, x: number, y: number }));

export interface EngineCommand {
	/** ".vyx:Bold" and the like. */
	command: string;
	/** The command's arguments, as JSON. */
	arguments?: unknown;
}

/** → Runs an engine command; each is answered with its result. */
export const vyx: MessageForm<EngineCommand> = {
	prefix: 'vyx ',
	write({ command, arguments: args }) {
		return args === undefined ? `vyx ${command}` : `vyx ${command} ${JSON.stringify(args)}`;
	},
	read(line) {
		const [, command, json] = /^vyx (\S+)\s*([\s\S]*)$/.exec(line) ?? [];
		if (!command) throw new MessageError(`No command in: ${excerpt(line)}`);
		return { command, arguments: json ? readJson(json, command) : undefined };
	},
};

/** → Runs a function of one of the document's scripts, for the page that frames the editor. */
export const callScript: MessageForm<{ file: string; function: string; arguments: object }> = {
	prefix: 'callscript',
	write: ({ file, function: name, arguments: args }) =>
		`callscript file=${escapeToken(file)} function=${escapeToken(name)} ${JSON.stringify(args)}`,
	read(line) {
		const tokens = readTokens(line);
		const file = tokens.get('file');
		const name = tokens.get('function');
		const json = /\{[\s\S]*$/.exec(line)?.[0] ?? '{}';
		if (!file || !name) throw new MessageError(`No script in: ${excerpt(line)}`);
		return {
			file: unescapeToken(file),
			function: unescapeToken(name),
			arguments: readJson(json, 'callscript') as object,
		};
	},
};

/** → The header line of a binary message: the pasted bytes follow it. */
export const pasteHeader = tokenForm('paste', {
	mimetype: word,
	/** The text takes over the format of the place where it goes. */
	merge: optional(flag),
});

/** → Nothing on the slide is selected or written in any more. */
export const resetSelection = sentAs('view', 'resetselection');

/**
 * → Asks for the selected text in these formats, which are separated by commas; of the kind "slide" for the slides that are
 * selected together.
 */
export const getTextSelection = sentAs(
	'question',
	tokenForm('gettextselection', { mimetype: word, kind: optional(word) }),
);

/** ← The selected text, by format. Some servers send the markup alone. */
export const textSelectionContent: MessageForm<Record<string, string>> = {
	prefix: 'textselectioncontent:',
	write: (content) => `textselectioncontent: ${JSON.stringify(content)}`,
	read(line) {
		const payload = payloadOf(line, 'textselectioncontent:');
		if (!payload.startsWith('{')) return { 'text/html': payload };
		return readJson(payload, 'textselectioncontent:') as Record<string, string>;
	},
};

/** ← Whether the engine's own clipboard holds something: "true" or another text. */
export const clipboardHasContents = textForm('clipboardhascontents:');

/** ← The engine has put something on its clipboard, such as the address of a link. */
export const clipboardChanged = jsonForm<{ mimeType: string; content: string }>('clipboardchanged');

/** ← Answers the question for the selected text where there is none to give, as for a drawing object. */
export const complexSelection = textForm('complexselection:');

/** → Asks for a command's values. */
export const commandValuesRequest = sentAs('request', tokenForm('commandvalues', { command: word }));

/** → The user came back, or has been away for long. */
export const userActive = sentAs('request', 'useractive');
export const userInactive = sentAs('request', 'userinactive');

/** ← The shape of the mouse pointer over the document. */
export const mousePointer = textForm('mousepointer:');

function withLineFeed<Fields>(form: MessageForm<Fields>): MessageForm<Fields> {
	return { ...form, write: (fields) => `${form.write(fields)}\n` };
}
