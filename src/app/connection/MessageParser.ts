/**
 * Reads and edits one message to the server: a verb and name=value tokens between single spaces, at times
 * with a JSON part, and the line feed that ends a key message. A parser never changes; an edit returns the
 * new text.
 */

/** An engine command on its way to the server. */
export class ParsedVyxCommand {
	constructor(
		/** ".vyx:ChangeTheme", with any inline arguments after a "?". */
		readonly command: string,
		/** The JSON that follows a "vyx" message's command, as text. */
		readonly json?: string,
	) {}
}

export class MessageParser {
	readonly tokens: string[];
	/** The white space at the message's end. */
	readonly tail: string;

	constructor(readonly message: string) {
		const text = message.trimEnd();
		this.tokens = text.split(' ');
		this.tail = message.slice(text.length);
	}

	/** The verb. */
	get command(): string {
		return this.tokens[0];
	}

	get length(): number {
		return this.tokens.length;
	}

	value(name: string): string | undefined {
		return this.tokens.find((token) => token.startsWith(`${name}=`))?.slice(name.length + 1);
	}

	/** The value as a whole number of 0 or more. */
	count(name: string): number | undefined {
		const value = this.value(name);
		const count = value ? Number(value) : -1;
		return Number.isInteger(count) && count >= 0 ? count : undefined;
	}

	/** The input number that the message was stamped with. */
	get sequence(): number | undefined {
		return this.count('sequence');
	}

	/** The engine command that the message runs, or whose values it asks for. */
	get vyx(): ParsedVyxCommand | undefined {
		if (this.command === 'commandvalues') {
			const command = this.value('command');
			return command === undefined ? undefined : new ParsedVyxCommand(command);
		}
		if (this.command !== 'vyx' || this.length < 2) return undefined;
		// From the text, not from the tokens: JSON holds spaces.
		const start = this.message.indexOf('{');
		return new ParsedVyxCommand(this.tokens[1], start < 0 ? undefined : this.message.slice(start));
	}

	/** The mouse moves without a button held. */
	get isHover(): boolean {
		return this.command === 'mouse' && this.value('type') === 'move' && this.value('buttons') === '0';
	}

	/** The message with this value, in the place of the old one where there was one. */
	with(name: string, value: string | number): string {
		const at = this._indexOf(name);
		return this._rebuilt(at < 0 ? this.length : at, at < 0 ? 0 : 1, `${name}=${value}`);
	}

	without(name: string): string {
		const at = this._indexOf(name);
		return at < 0 ? this.message : this._rebuilt(at, 1);
	}

	private _indexOf(name: string): number {
		return this.tokens.findIndex((token) => token.startsWith(`${name}=`));
	}

	private _rebuilt(at: number, removed: number, ...added: string[]): string {
		return this.tokens.toSpliced(at, removed, ...added).join(' ') + this.tail;
	}
}
