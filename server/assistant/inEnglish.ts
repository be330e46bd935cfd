/** The stand-in knows what people want by English words. In other languages it finds them by what the page itself says. */

import { Translator } from '../translation/Translator';

/** Whole texts of the page's buttons come before single words. */
const phrases = [
	'Use section: ',
	'Make it more concise',
	'Summarize this text',
	'Expand this text',
	'Fix grammar & spelling',
	'Write speaker notes for the current slide.',
	'Please diagnose why this formula produces the {0} error.',
	'Slides',
	'Formula',
	'Notes',
	'Image',
	'Section',
];

/** These write without blanks between words. */
const unspaced = /[\p{scx=Han}\p{scx=Hira}\p{scx=Kana}\p{scx=Thai}\p{scx=Lao}]/u;

/** With the English words ahead that it stands for. */
export function withEnglish(wish: string, language: string): string {
	const meant = phrases.filter((phrase) => {
		const text = Translator.say(language, phrase);
		return text !== phrase && text.split('{0}').every((part) => stands(part.trim(), wish));
	});
	return [...meant, wish].join('\n');
}

function stands(part: string, wish: string): boolean {
	const found = part.replace(/[$()*+.?[\\\]^{|}]/g, '\\$&');
	const isWord = /^\p{L}+$/u.test(part) && !unspaced.test(part);
	return new RegExp(isWord ? `(?<!\\p{L})${found}(?!\\p{L})` : found, 'iu').test(wish);
}
