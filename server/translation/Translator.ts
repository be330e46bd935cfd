/**
 * Says in the language of somebody's page what the rest of the server says in English. Whatever leaves for that page goes
 * through here; what people have written themselves stays as it is.
 */

import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { readPluralRule } from '../../src/core/pluralRule';
import { tableCodeOf } from '../../src/core/tableCode';
import type { TranslationTable } from '../../src/core/translate';
import { tavloFunctionList } from '../../src/protocol/cells';
import { stateChanged } from '../../src/protocol/commands';
import { jsDialog } from '../../src/protocol/dialogs/windows';
import { leadingWord, type MessageForm } from '../../src/protocol/forms';

/** What the status bar shows as it comes. */
const states =
	/^(StatePageNumber|StateWordCount|SlideStatus|PageStatus|StatusDocPos|RowColSelCount|StateTableCell)$/;

/** What stands in these, or is chosen from them by its text, belongs to the document or the person. */
const fields = new Set(['edit', 'multilineedit', 'combobox', 'formulabar', 'richtext']);

const labels = new Set(['text', 'title', 'label', 'description', 'tooltip', 'placeholder']);

const folder = fileURLToPath(new URL('../../l10n', import.meta.url));
const numbers = /-?\d[\d,]*(\.\d+)?/g;

/** Half a language is spoken only to those who write it, as on the page. */
function fileOf(name: string): string | undefined {
	const places = process.env.VITE_BEGUN_LANGUAGES ? ['', 'begun/'] : [''];
	return places.map((place) => `${folder}/${place}${name}.json`).find((file) => existsSync(file));
}

function readTable(name: string): TranslationTable {
	const file = fileOf(name);
	return file ? JSON.parse(readFileSync(file, 'utf8')) : {};
}

export class Translator {
	private static readonly known = new Map<string, Translator>();

	/** Nobody for English, and for a language that the page doesn't speak. */
	static for(language: string): Translator | undefined {
		const code = tableCodeOf(language);
		if (!/^[a-zA-Z-]+$/.test(code) || !fileOf(code)) return undefined;
		const known = Translator.known.get(code) ?? new Translator(code);
		Translator.known.set(code, known);
		return known;
	}

	/** A text that names what people have written, or what they have made: "%1" stands for that. */
	static say(language: string, english: string, name = ''): string {
		const text = Translator.for(language)?.say(english) ?? english;
		return text.replace('%1', () => name);
	}

	private readonly texts: ReadonlyMap<string, string>;
	/** Of the counted texts, by both of their English forms. */
	private readonly counted = new Map<string, string[]>();
	private readonly formOf;
	private readonly format;
	/** As it stands behind a label, with its blank in French. */
	private readonly colon: string;

	/** Between the parts of a list. */
	private readonly comma: string;

	private constructor(code: string) {
		const table = { ...readTable(code), ...readTable(`server/${code}`) };
		this.texts = new Map(Object.entries(table));
		this.formOf = readPluralRule(table['\0plural-forms']) ?? (() => 0);
		this.format = new Intl.NumberFormat(code, { maximumFractionDigits: 20 });
		this.comma = /^ar/.test(code) ? '، ' : /^(ja|zh)/.test(code) ? '、' : ', ';
		this.colon = /\s?\P{L}$/u.exec(table['Find:'] ?? '')?.[0] ?? ':';
		for (const [key, text] of this.texts) {
			if (!key.slice(1).includes('\0')) continue;
			for (const english of key.split('\0')) this.counted.set(english, text.split('\0'));
		}
	}

	/** A line for the page. */
	translate(line: string): string {
		const sayIn = <Content>(form: MessageForm<Content>, say: (content: Content) => void) => {
			const content = form.read(line);
			say(content);
			return form.write(content);
		};
		switch (leadingWord(line)) {
			case 'jsdialog':
				return sayIn(jsDialog, (message) => {
					if (message.jsontype !== 'formulabar') this.sayWithin(message);
				});
			case 'statechanged':
				return sayIn(stateChanged, (report) => {
					if (states.test(report.commandName) && typeof report.state === 'string')
						report.state = this.say(report.state);
				});
			case 'tavlofunctionlist':
				return sayIn(tavloFunctionList, (functions) => {
					if (Array.isArray(functions))
						for (const known of functions) known.description = this.say(known.description ?? '');
				});
			default:
				return line;
		}
	}

	/** "Page 3 of 12", and "878 words, 4,471 characters" part by part. */
	say(english: string): string {
		const text = english.replace('~', '');
		const known = this.texts.get(text);
		if (known !== undefined) return known;
		const label = text.endsWith(':') && this.texts.get(text.slice(0, -1));
		if (label) return label + this.colon;
		// A window has the name of the entry that opens it.
		const entry = this.texts.get(`${text}...`);
		if (entry) return entry.replace(/\s*(\.{3}|…)$/, '');
		const found = text.match(numbers) ?? [];
		if (found.length === 0) return english;
		const shown = found.map((number) => this.format.format(Number(number.replaceAll(',', ''))));
		let at = 0;
		const pattern = this.texts.get(text.replace(numbers, () => `%${++at}`));
		if (pattern) return pattern.replace(/%(\d)/g, (_, number) => shown[number - 1]);
		const forms = found.length === 1 && this.counted.get(text.replace(numbers, '%n'));
		if (forms) {
			const form = forms[this.formOf(Number(found[0].replaceAll(',', '')))] ?? forms.at(-1)!;
			return form.replace('%n', shown[0]);
		}
		const parts = text.split(', ');
		return parts.length > 1 ? parts.map((part) => this.say(part)).join(this.comma) : english;
	}

	/** The labels of a window, a widget and all that it holds. */
	private sayWithin(value: object): void {
		const record = value as Record<string, unknown>;
		const isField = fields.has(String(record.type));
		for (const [name, member] of Object.entries(record)) {
			const isOwn = isField && (name === 'text' || name === 'entries');
			if (isOwn || isOfDocument(record, name)) continue;
			if (typeof member === 'string' && labels.has(name)) record[name] = this.say(member);
			else if (typeof member === 'object' && member) {
				if (name === 'entries') this.sayEach(member as unknown[]);
				this.sayWithin(member);
			}
		}
	}

	private sayEach(entries: unknown[]): void {
		for (const [at, entry] of entries.entries()) if (typeof entry === 'string') entries[at] = this.say(entry);
	}
}

/**
 * Rows of a tree show what the document has, unless people choose from them as from a list. So do texts with runs, and
 * the cells of a preview.
 */
function isOfDocument(record: Record<string, unknown>, name: string): boolean {
	return (
		(name === 'text' && record.runs !== undefined) ||
		name === 'cells' ||
		(name === 'entries' && record.type === 'treelistbox' && record.role !== 'listbox') ||
		(name === 'paragraphs' && !record.placeholder)
	);
}
