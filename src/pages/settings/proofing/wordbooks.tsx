/** Words that are right although no dictionary has them, and such that are wrong all the same. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import { createSelectField, note } from '../fields';
import { createButton, nameOf } from '../files/fileSection';
import type { SettingsSection } from '../sections';

/** The first line of a book of exceptions. */
const EXCEPTIONS = 'exceptions';

const invalid = _('Invalid dictionary format. Please check the file.');

interface WordBook {
	name: string;
	isOfExceptions: boolean;
	words: string[];
	uri?: string;
	hasChanged?: boolean;
	/** Takes in what stands in its field. */
	takeTyped?: () => void;
}

let books: WordBook[] = [];
const removed = new Set<string>();

const linesIn = (text: string) => text.split(/\r?\n/).map((line) => line.trim());

/** Fails with what is wrong with a file from elsewhere. Words that people type may look like anything. */
function checkUpload(text: string): void {
	const lines = linesIn(text);
	// A dictionary begins with the number of its words, and has rules behind them.
	if (/^\d+$/.test(lines[0]) || lines.some((line) => /^[^/\s]+\/\S+$/.test(line))) {
		throw new Error(
			_('This file is a spelling dictionary, not a wordbook. Upload a list of words with one word per line.'),
		);
	}
	if (text.includes('\0')) throw new Error(invalid);
}

function readWordBook(name: string, text: string): WordBook {
	const lines = linesIn(text);
	const isOfExceptions = lines[0] === EXCEPTIONS;
	const words = lines.slice(Number(isOfExceptions)).filter((word) => word);
	return { name, isOfExceptions, words: [...new Set(words)] };
}

const writeWordBook = ({ isOfExceptions, words }: WordBook) =>
	[...(isOfExceptions ? [EXCEPTIONS] : []), ...words, ''].join('\n');

export const wordbookSection: SettingsSection = {
	id: 'wordbook',
	title: _('Custom dictionaries'),
	async make({ files, server }) {
		books = await Promise.all(
			(files.wordbook ?? []).map(async (file) => ({
				...readWordBook(nameOf(file), await (await server.read(file.uri)).text()),
				uri: file.uri,
			})),
		);
		const list = (<div />) as HTMLElement;
		const alert = (<p role="alert" />) as HTMLElement;
		const show = () => list.replaceChildren(...books.map((book) => makeBook(book, show)));
		const input = (
			<input
				type="file"
				id="wordbook-input"
				accept=".dic"
				hidden
				onChange={async () => {
					const [file] = input.files ?? [];
					input.value = '';
					alert.textContent = '';
					try {
						if (!file.name.toLowerCase().endsWith('.dic')) throw new Error(invalid);
						const text = await file.text();
						checkUpload(text);
						const { name } = file;
						// It takes the place of the stored one, also when people delete it.
						const uri = books.find((book) => book.name === name)?.uri;
						const book = { ...readWordBook(name, text), uri, hasChanged: true };
						books = [...books.filter((other) => other.name !== name), book];
						show();
					} catch (error) {
						alert.textContent = (error as Error).message;
					}
				}}
			/>
		) as HTMLInputElement;
		const begin = () => {
			const taken = new Set(books.map(({ name }) => name));
			let number = 1;
			while (taken.has(`words${number}.dic`)) number++;
			books.push({ name: `words${number}.dic`, isOfExceptions: false, words: [], hasChanged: true });
			show();
			list.querySelector<HTMLInputElement>('details:last-of-type input')?.focus();
		};
		show();
		return (
			<div>
				{note(
					_(
						'Add or edit words in a spell check dictionary. Words in your wordbook (.dic) will be available for spelling checks.',
					),
				)}
				{list}
				{input}
				{createButton('wordbook-add', _('Add'), begin)}
				{createButton('wordbook-button', _('Upload Wordbook'), () => input.click())}
				{alert}
			</div>
		);
	},
	async save({ server, saved }) {
		for (const uri of removed) {
			await server.ask('deleteSharedConfig', { uri });
			removed.delete(uri);
			saved.documentSettings = true;
		}
		for (const book of books) {
			book.takeTyped?.();
			if (!book.hasChanged) continue;
			const file = new File([writeWordBook(book)], book.name, { type: 'text/plain' });
			await server.ask('uploadSettings', { group: 'wordbook', file }).catch(() => {
				throw new Error(_('Something went wrong while uploading dictionary file'));
			});
			book.hasChanged = false;
			saved.documentSettings = true;
		}
	},
};

function makeBook(book: WordBook, show: () => void): HTMLElement {
	const words = (<ul class="words" />) as HTMLElement;
	const showWords = () =>
		words.replaceChildren(
			...book.words.map(
				(word) =>
					(
						<li>
							{word}
							<button
								type="button"
								class="remove"
								aria-label={_('Delete {0}').replace('{0}', () => word)}
								onClick={() => change(book.words.filter((other) => other !== word))}
							/>
						</li>
					) as HTMLElement,
			),
		);
	const change = (changed: string[]) => {
		book.words = changed;
		book.hasChanged = true;
		showWords();
	};
	const field = (
		<input
			type="text"
			aria-label={_('Type to add a word')}
			placeholder={_('Type to add a word')}
			onKeyDown={(event) => {
				if (event.key !== 'Enter') return;
				event.preventDefault();
				takeTyped();
			}}
		/>
	) as HTMLInputElement;
	const takeTyped = () => {
		const word = field.value.trim();
		if (word) change([word, ...book.words.filter((other) => other !== word)]);
		field.value = '';
	};
	book.takeTyped = takeTyped;
	const kinds = [
		{ value: '', label: _('Standard dictionary') },
		{ value: EXCEPTIONS, label: _('Dictionary of exceptions') },
	];
	const explain = () =>
		book.isOfExceptions
			? _('Exception words are underlined while checking spelling')
			: _('Words are ignored by the spell checker');
	const explanation = note(explain());
	const remove = () => {
		if (book.uri) removed.add(book.uri);
		books = books.filter((other) => other !== book);
		show();
	};
	showWords();
	const id = `wordbook-kind-${books.indexOf(book)}`;
	return (
		<details open={book.hasChanged}>
			<summary>{book.name}</summary>
			{createSelectField(
				`${id}-container`,
				_('Type'),
				id,
				kinds,
				book.isOfExceptions ? EXCEPTIONS : '',
				(kind) => {
					book.isOfExceptions = kind === EXCEPTIONS;
					book.hasChanged = true;
					explanation.textContent = explain();
				},
			)}
			{explanation}
			{field}
			{words}
			{createButton(
				`${id}-delete`,
				_('Delete {0}').replace('{0}', () => book.name),
				remove,
			)}
		</details>
	) as HTMLElement;
}
