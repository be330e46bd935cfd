/**
 * Follows the markup of an add-on's page from one printed value to the next, to know where each will stand. It reads only what
 * the page says itself, never what is printed. What `HtmlService` changes in the markup is changed here too: comments go,
 * unquoted attributes with values get quotes, and a "<" right before a value stays one.
 */

import type { PrintContext, PrintKind } from './printValue';
import { ScriptScanner } from './ScriptScanner';
import { StyleScanner } from './StyleScanner';

/** What the page is put together from. Code stands between the others as it is. */
export type Part =
	{ text: string } | { print: string; context: PrintContext } | { raw: string } | { code: string };

type State =
	| 'text'
	| 'comment'
	/** Behind a "<" at the end of a piece. */
	| 'tagOpen'
	| 'tag'
	| 'attrName'
	| 'beforeValue'
	| 'value'
	/** What is in these elements ends only with their end tag. */
	| 'script'
	| 'style'
	| 'rcdata';

interface Position {
	part: number;
	offset: number;
}

/** An attribute's value. */
interface Value {
	/** Empty without quotes. */
	quote: '' | '"' | "'";
	start: Position;
	/** We have put quotes around it. */
	isQuoted: boolean;
	/** As the page has it. */
	text: string;
	hasPrinted: boolean;
}

const addresses = new Set(
	'action background cite codebase data formaction href longdesc manifest poster src srcset usemap xlink:href'.split(
		' ',
	),
);

const rawTexts: Record<string, State> = {
	script: 'script',
	style: 'style',
	textarea: 'rcdata',
	title: 'rcdata',
};

export class Tracker {
	private state: State = 'text';
	private rawEnd = '';
	private tagName = '';
	private tagOpen: Position = { part: 0, offset: 0 };
	private attribute = '';
	private value: Value = { quote: '', start: this.tagOpen, isQuoted: false, text: '', hasPrinted: false };
	private scanner?: ScriptScanner | StyleScanner;
	/** Of the piece that is read. */
	private output = '';

	constructor(private readonly parts: Part[]) {}

	text(chunk: string): void {
		this.output = '';
		for (let i = 0; i < chunk.length; ) i += this.read(chunk, i);
		this.parts.push({ text: this.output });
		this.output = '';
	}

	private get here(): Position {
		return { part: this.parts.length, offset: this.output.length };
	}

	private copy(text: string): number {
		this.output += text;
		return text.length;
	}

	/** How far it has come. 0 to look at the same letter in another state. */
	private read(chunk: string, i: number): number {
		const letter = chunk[i];
		switch (this.state) {
			case 'text':
				return this.readText(chunk, i);
			case 'comment':
				if (!chunk.startsWith('-->', i)) return 1;
				this.state = 'text';
				return 3;
			case 'script':
			case 'style':
			case 'rcdata': {
				const end = chunk.slice(i, i + this.rawEnd.length);
				if (end.toLowerCase() !== this.rawEnd) {
					this.scanner?.feed(letter);
					return this.copy(letter);
				}
				this.tagName = '';
				this.scanner = undefined;
				this.state = 'tag';
				return this.copy(end);
			}
			case 'tagOpen':
				this.state = 'text';
				return 0;
			case 'tag':
				if (letter === '>') this.endTag();
				else if (!/[\s/]/.test(letter)) {
					this.attribute = '';
					this.state = 'attrName';
					return 0;
				}
				return this.copy(letter);
			case 'attrName':
				if (/[\s/>]/.test(letter)) {
					this.state = 'tag';
					return 0;
				}
				if (letter === '=') this.state = 'beforeValue';
				else this.attribute += letter;
				return this.copy(letter);
			case 'beforeValue':
				return this.readBeforeValue(letter);
			case 'value':
				return this.readValue(letter);
		}
	}

	private readText(chunk: string, i: number): number {
		if (chunk.startsWith('<!--', i)) {
			this.state = 'comment';
			return 4;
		}
		const [tag, solidus, name] = /^<(\/?)([A-Za-z][A-Za-z0-9:-]*)/.exec(chunk.slice(i, i + 100)) ?? [];
		if (tag) {
			this.tagName = solidus ? '' : name;
			this.state = 'tag';
			return this.copy(tag);
		}
		const rest = chunk.slice(i);
		if (rest === '<' || rest === '</') {
			this.tagOpen = this.here;
			this.state = 'tagOpen';
			return this.copy(rest);
		}
		return this.copy(chunk[i]);
	}

	private endTag(): void {
		const name = this.tagName.toLowerCase();
		this.state = Object.hasOwn(rawTexts, name) ? rawTexts[name] : 'text';
		this.rawEnd = `</${name}`;
		this.scanner =
			name === 'script' ? new ScriptScanner() : name === 'style' ? new StyleScanner(false) : undefined;
	}

	// --- Attributes

	private readBeforeValue(letter: string): number {
		if (letter === '"' || letter === "'") {
			const length = this.copy(letter);
			this.beginValue(letter);
			return length;
		}
		if (/\s/.test(letter)) return this.copy(letter);
		if (letter === '>') this.state = 'tag';
		else this.beginValue('');
		return 0;
	}

	private beginValue(quote: Value['quote']): void {
		const name = this.attribute.toLowerCase();
		this.state = 'value';
		this.value = { quote, start: this.here, isQuoted: false, text: '', hasPrinted: false };
		this.scanner = name.startsWith('on')
			? new ScriptScanner()
			: name === 'style'
				? new StyleScanner(true)
				: undefined;
	}

	private readValue(letter: string): number {
		const { value } = this;
		if (value.quote ? letter === value.quote : /[\s>]/.test(letter)) {
			if (value.isQuoted) this.copy('"');
			this.state = 'tag';
			this.scanner = undefined;
			return value.quote ? this.copy(letter) : 0;
		}
		value.text += letter;
		this.scanner?.feed(letter);
		return this.copy(letter);
	}

	// --- Printed values

	/** Where the next one stands. `isEscaped` is false for one that is printed as it is. */
	context(isEscaped: boolean): PrintContext {
		if (this.state === 'tagOpen') {
			const part = this.parts[this.tagOpen.part] as { text: string };
			const { offset } = this.tagOpen;
			part.text = `${part.text.slice(0, offset)}&lt;${part.text.slice(offset + 1)}`;
			this.state = 'text';
		}
		if (this.state === 'beforeValue') this.beginValue('');
		const { value } = this;
		if (this.state === 'value' && !value.quote && !value.isQuoted && isEscaped) this.quote(value);
		switch (this.state) {
			case 'comment':
				return { kind: 'drop' };
			case 'tag':
			case 'attrName':
				this.attribute = '';
				this.state = 'attrName';
				return { kind: 'attrName' };
			case 'script':
			case 'style':
				return { kind: this.scanner!.kind };
			case 'value':
				return { kind: this.kindOfValue, quote: value.quote || (value.isQuoted ? '"' : undefined) };
			default:
				return { kind: 'text', quote: '' };
		}
	}

	private quote(value: Value): void {
		const { part, offset } = value.start;
		const first = this.parts[part];
		if (first && 'text' in first) first.text = `${first.text.slice(0, offset)}"${first.text.slice(offset)}`;
		else this.parts.splice(part, 0, { text: '"' });
		value.isQuoted = true;
	}

	private get kindOfValue(): PrintKind {
		const { scanner, value } = this;
		const name = this.attribute.toLowerCase();
		if (scanner) return scanner.kind;
		if (name === 'srcdoc') return 'page';
		if (!addresses.has(name)) return 'attr';
		if (!value.text.trim() && !value.hasPrinted) return 'url';
		return /[?#]/.test(value.text) ? 'urlQuery' : 'urlPath';
	}

	printed(): void {
		this.scanner?.printed();
		this.value.hasPrinted = true;
	}

	finish(): void {
		if (this.state === 'value' && this.value.isQuoted) this.parts.push({ text: '"' });
	}
}
