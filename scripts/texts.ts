/**
 * `npm run texts`: what the client says, for those who translate it.
 *
 *     npm run texts                      what each language lacks; brings the list of all texts up to date
 *     npm run texts hu                   what Hungarian lacks
 *     npm run texts hu 3                 what it lacks of the third portion
 *     npm run texts hu 3 answers.txt     takes translations: lines such as "17 Fájl"
 *     npm run texts hu 3 read            all of the portion, to be read by another person; answered in the same way
 *     npm run texts hu look              what may be right and often isn't
 *     npm run texts hu pictures          how it looks, and which texts have no room
 *     npm run texts hu help …            the same for the texts of the help
 *     npm run texts hu server …          and for what the document server says in its windows and bars
 */

import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { serverTexts } from '../server/translation/texts.ts';
import { faultIn, listCounts, listForALook, otherName } from './texts/checks.ts';
import { findHelpTexts } from './texts/findHelpTexts.ts';
import { findTexts, root, type Text } from './texts/findTexts.ts';
import { pluralRules } from './texts/languages.ts';
import {
	codesOfTables,
	type Form,
	fileOf,
	formsOf,
	joinForms,
	type Kind,
	readTable,
	writeTable,
	writtenByItself,
} from './texts/tables.ts';

const PORTION = 200;

const { texts: clientTexts, faults } = findTexts();
if (faults.length > 0)
	fail(`These texts can't be found, as "_" gets something else than a text:\n${faults.join('\n')}`);

const [code, ...more] = process.argv.slice(2);
const textsOf: Record<Kind, Text[]> = {
	client: clientTexts,
	help: findHelpTexts(),
	server: findServerTexts(),
};
const kind: Kind = more[0] === 'help' || more[0] === 'server' ? more[0] : 'client';
if (kind !== 'client') more.shift();
const texts = textsOf[kind];
const portion = /^\d+$/.test(more[0] ?? '') ? Number(more.shift()) : undefined;
const [order] = more;
if (!code) bringUpToDate();
else if (!Object.hasOwn(pluralRules, code))
	fail(`There is no language "${code}", only ${Object.keys(pluralRules).join(' ')}`);
else if (code === 'en-GB') writeBritish();
else if (order === 'look') console.log(listForALook(code, texts, readTable(code, kind)).join('\n'));
else if (order === 'pictures') {
	const { takePictures } = await import('./texts/pictures.ts');
	const { files, lines } = await takePictures(code);
	console.log([...lines, 'The pictures:', ...files].join('\n'));
	process.exit();
} else if (order && order !== 'read') takeAnswers(order);
else print(order === 'read');

function fail(message: string): never {
	console.error(message);
	process.exit(1);
}

/** What the client says too has its translation there. */
function findServerTexts(): Text[] {
	const known = new Set(clientTexts.map(({ key }) => key));
	const found = new Map<string, Text>();
	for (const [place, texts] of Object.entries(serverTexts)) {
		for (const key of texts) if (!known.has(key) && !found.has(key)) found.set(key, { key, places: [place] });
	}
	return [...found.values()];
}

function writeBritish(): void {
	for (const [kind, texts] of Object.entries(textsOf)) writeTable('en-GB', texts, new Map(), kind as Kind);
}

function bringUpToDate(): void {
	const { client, help, server } = textsOf;
	console.log(
		`${client.length} texts in ${Math.ceil(client.length / PORTION)} portions, ${help.length} of the help, and ${server.length} of the document server`,
	);
	const lackingIn = (code: string, kind: Kind) => {
		const known = readTable(code, kind);
		if (known.size > 0) writeTable(code, textsOf[kind], known, kind);
		const table = readTable(code, kind);
		return textsOf[kind].filter(({ key }) => !table.has(key)).length;
	};
	const codes = codesOfTables();
	if (codes.includes('en-GB')) writeBritish();
	for (const code of codes) {
		const [texts, help, server] = (['client', 'help', 'server'] as const).map((kind) =>
			lackingIn(code, kind),
		);
		console.log(`${code} lacks ${texts}, ${help} of the help, and ${server} of the document server`);
	}
}

/** The numbers that were last printed hold for the answers, even if the code has got other texts since. */
function numbersFile(): string {
	return join(root, '.vite/texts', `${code}-${kind}-${portion ?? 'all'}.json`);
}

function print(isToBeRead: boolean): void {
	const table = readTable(code, kind);
	const remarks = readRemarks();
	const lines: string[] = [];
	texts.forEach((text, at) => {
		const { key, places } = text;
		if (portion && Math.floor(at / PORTION) !== portion - 1) return;
		const translation = table.get(key);
		if (isToBeRead ? !translation : (translation ?? writtenByItself(code, key))) return;
		for (const form of formsOf(code, text)) {
			const english = englishOf(key, form);
			const counts = form.at === undefined ? '' : ` (for ${listCounts(form.counts)})`;
			const written = translation?.split('\0')[form.at ?? 0];
			lines.push(`${numberOf(at, form)} ${isToBeRead ? `${written} ← ` : ''}${english}${counts}`);
		}
		if (Object.hasOwn(remarks, key)) lines.push(`    ! ${remarks[key]}`);
		if (isToBeRead) return;
		// Short texts are the ones with several meanings.
		for (const place of places.slice(0, key.split(' ').length < 4 ? 2 : 1))
			lines.push(`    ${place.replace(`'${key}'`, '…').slice(0, 120)}`);
	});
	console.log(lines.length > 0 ? lines.join('\n') : 'Nothing is lacking.');
	mkdirSync(dirname(numbersFile()), { recursive: true });
	writeFileSync(numbersFile(), JSON.stringify(texts.map(({ key }) => key)));
}

/** "17", and "17.2" for the second form of a counted text. */
function numberOf(at: number, { at: form }: Form): string {
	return form === undefined ? String(at + 1) : `${at + 1}.${form + 1}`;
}

function englishOf(key: string, { counts }: Form): string {
	const [singular, plural = singular] = key.split('\0');
	return counts.length === 1 && counts[0] === 1 ? singular : plural;
}

/** What was hard to understand for one, for all others: by the English text. */
function readRemarks(): Record<string, string> {
	const file = join(root, 'l10n/terms/remarks.json');
	return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {};
}

function takeAnswers(file: string): void {
	const numbered: string[] = existsSync(numbersFile())
		? JSON.parse(readFileSync(numbersFile(), 'utf8'))
		: texts.map(({ key }) => key);
	const table = readTable(code, kind);
	const names = kind === 'help' ? readTable(code) : undefined;
	const answers = new Map<string, string>();
	const refused: string[] = [];
	for (const line of readFileSync(file, 'utf8').split(/\r?\n/)) {
		const [, number, answer] = /^\s*(\d+(?:\.\d+)?)[\s.:]\s*(.*)$/.exec(line) ?? [];
		if (!line.trim()) continue;
		if (!number) refused.push(`It doesn't begin with a number: ${line}`);
		else if (answers.has(number)) refused.push(`${number} stands there twice`);
		else answers.set(number, answer.trim());
	}

	const known = new Map(texts.map((text) => [text.key, text]));
	const lacking: string[] = [];
	let taken = 0;
	numbered.forEach((key, at) => {
		const text = known.get(key);
		if (!text) return;
		const forms = formsOf(code, text);
		const written = table.get(key)?.split('\0') ?? [];
		for (const form of forms) {
			const number = numberOf(at, form);
			const answer = answers.get(number);
			answers.delete(number);
			if (answer === undefined) continue;
			const english = englishOf(key, form);
			const fault = faultIn(code, english, answer, form) ?? (names && otherName(names, english, answer));
			if (fault) refused.push(`${number} ${english} → ${answer}: ${fault}`);
			// Blanks at the ends can't be seen in a list.
			else
				written[form.at ?? 0] = english.replace(
					/^(\s*).*?(\s*)$/s,
					(_all, before, after) => before + answer + after,
				);
		}
		const isWhole = forms.every((form) => written[form.at ?? 0]);
		if (isWhole) {
			const entry = joinForms(code, key, written);
			if (table.get(key) !== entry) taken++;
			table.set(key, entry);
		}
		const isAsked = !portion || Math.floor(at / PORTION) === portion - 1;
		if (isAsked && !isWhole && !writtenByItself(code, key))
			lacking.push(...forms.filter(({ at }) => !written[at ?? 0]).map((form) => numberOf(at, form)));
	});
	for (const number of answers.keys()) refused.push(`${number} is no number of a text`);
	writeTable(code, texts, table, kind);
	console.log(`${taken} taken into ${fileOf(code, kind)}`);
	if (refused.length > 0) console.log(`Refused:\n${refused.join('\n')}`);
	if (lacking.length > 0) console.log(`${lacking.length} lacking: ${lacking.slice(0, 300).join(' ')}`);
}
