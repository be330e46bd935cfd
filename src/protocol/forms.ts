/**
 * How the lines of the wire are described. Every message has one form, with its prefix, a `write`
 * and a `read`; client and document server use the same one, so the two ends can't drift apart.
 *
 * `read` throws a `MessageError` on a line that doesn't fit; who takes messages in catches it, logs
 * it and goes on with the next message.
 */

export class MessageError extends Error {}

export interface MessageForm<Fields> {
	/** What the line begins with: "viewinfo:" from the server, "tilecombine" from the client. */
	readonly prefix: string;
	write(fields: Fields): string;
	read(line: string): Fields;
}

/** What a message is found by: "status" for "status: {…}", "viewlock" for "viewlock" and what follows it. */
export function leadingWord(line: string): string {
	return /^[^\s:]*/.exec(line)![0];
}

/** Everything behind the prefix and the blank after it. */
export function payloadOf(line: string, prefix: string): string {
	if (!line.startsWith(prefix)) throw new MessageError(`Not a "${prefix}" message: ${excerpt(line)}`);
	return line.slice(prefix.length).replace(/^ /, '');
}

/** Settings hold keys and tokens, as what add-ons store may, and some commands signatures: no log may show them. */
export function hasSecret(line: string): boolean {
	return /^(viewsetting:|updateviewsettings|accesstoken|callextension|proxycall:|proxyreturn|executescriptresult:)|\.vyx:\w*Signature\b/.test(
		line,
	);
}

/** Enough of a line to recognise it in a log. */
export function excerpt(line: string): string {
	if (hasSecret(line)) return `${/^\S*/.exec(line)![0]} …`;
	return line.length > 120 ? `${line.slice(0, 120)}…` : line;
}

/** A message whose payload is JSON. */
export function jsonForm<Fields>(prefix: string): MessageForm<Fields> {
	return {
		prefix,
		write: (fields) => `${prefix} ${JSON.stringify(fields)}`,
		read: (line) => readJson(payloadOf(line, prefix), prefix) as Fields,
	};
}

/** `prefix` says in the log whose JSON can't be read. */
export function readJson(json: string, prefix: string): unknown {
	try {
		return JSON.parse(json);
	} catch {
		const shown = hasSecret(prefix) ? '…' : excerpt(json);
		throw new MessageError(`Unreadable JSON in "${prefix}": ${shown}`);
	}
}

/** A message whose payload is plain text. */
export function textForm(prefix: string): MessageForm<string> {
	return {
		prefix,
		write: (text) => `${prefix} ${text}`,
		read: (line) => payloadOf(line, prefix),
	};
}

/** A whole number. In JSON some of the engine's come as texts. */
export type Whole = number | string;

/** How one value stands in a name=value token. */
export interface TokenType<Value> {
	write(value: Value): string;
	/** Nothing when the text isn't such a value. */
	read(text: string): Value | undefined;
	readonly optional?: true;
}

/**
 * More than the longest sheet has twips. Up to here a step of one still counts, so that a loop over places of
 * the document ends.
 */
const LARGEST = 2 ** 40;

/** Whether a document can have such a length, place or count. */
export function isPossible(value: unknown): value is number {
	return typeof value === 'number' && Math.abs(value) <= LARGEST;
}

export const number: TokenType<number> = {
	write: String,
	read(text) {
		const value = Number(text);
		return text !== '' && isPossible(value) ? value : undefined;
	},
};

/** The server's count of what it has drawn. It only grows, and may begin anywhere. */
export const version: TokenType<number> = {
	write: String,
	read(text) {
		const value = Number(text);
		return text !== '' && Number.isSafeInteger(value) ? value : undefined;
	},
};

/** Free text: blanks, line feeds and percent signs travel percent-escaped. */
export const text: TokenType<string> = {
	write: escapeToken,
	read: unescapeToken,
};

/** A word that is known to need no escaping. */
export const word: TokenType<string> = { write: (value) => value, read: (value) => value };

export const flag: TokenType<boolean> = {
	write: String,
	read: (text) => (text === 'true' ? true : text === 'false' ? false : undefined),
};

export const numbers = listOf(number);
export const versions = listOf(version);

function listOf(type: TokenType<number>): TokenType<number[]> {
	return {
		write: (values) => values.join(','),
		read(list) {
			const values = list.split(',').map(type.read);
			return values.includes(undefined) ? undefined : (values as number[]);
		},
	};
}

export function optional<Value>(type: TokenType<Value>): TokenType<Value | undefined> & { optional: true } {
	return { write: (value) => type.write(value as Value), read: type.read, optional: true };
}

type TokenTypes = Record<string, TokenType<never>>;
type ValueOf<Type> = Type extends TokenType<infer Value> ? Value : never;
type OptionalNames<Types> = {
	[Name in keyof Types]: Types[Name] extends { optional: true } ? Name : never;
}[keyof Types];

export type TokenFields<Types> = {
	[Name in Exclude<keyof Types, OptionalNames<Types>>]: ValueOf<Types[Name]>;
} & {
	[Name in OptionalNames<Types>]?: ValueOf<Types[Name]>;
};

/** A message made of name=value tokens, which are written in the order of the table. */
export function tokenForm<
	const Types extends { [Name in keyof Types]: TokenType<never> | TokenType<unknown> },
>(prefix: string, types: Types): MessageForm<TokenFields<Types>> {
	const entries = Object.entries(types as unknown as TokenTypes);
	return {
		prefix,
		write(fields) {
			let line = prefix;
			for (const [name, type] of entries) {
				const value = (fields as Record<string, unknown>)[name];
				if (value === undefined && type.optional) continue;
				line += ` ${name}=${type.write(value as never)}`;
			}
			return line;
		},
		read(line) {
			const tokens = readTokens(payloadOf(line, prefix));
			const fields: Record<string, unknown> = {};
			for (const [name, type] of entries) {
				const token = tokens.get(name);
				const value = token === undefined ? undefined : type.read(token);
				if (value !== undefined) fields[name] = value;
				else if (token !== undefined || !type.optional) {
					throw new MessageError(`"${prefix}" without a usable "${name}": ${excerpt(line)}`);
				}
			}
			return fields as TokenFields<Types>;
		},
	};
}

/** The name=value tokens of a line; the first of a name counts, and other words are passed over. */
export function readTokens(line: string): Map<string, string> {
	const tokens = new Map<string, string>();
	for (const token of line.split(/\s+/)) {
		const at = token.indexOf('=');
		if (at > 0 && !tokens.has(token.slice(0, at))) tokens.set(token.slice(0, at), token.slice(at + 1));
	}
	return tokens;
}

export function escapeToken(value: string): string {
	return encodeURIComponent(value.isWellFormed() ? value : value.toWellFormed());
}

/** A text with a malformed escape stays as it is: it is better than none. */
export function unescapeToken(value: string): string {
	try {
		return decodeURIComponent(value);
	} catch {
		return value;
	}
}
