/**
 * Numbers as people see and write them in fields, with their unit: "2,5 cm" in a German page. The engine writes and
 * reads 2.5.
 */

import { app } from '../../../core/app';
import { showText } from '../builder/typedText';

/** Stand right behind the number, all others after a blank. */
const closeUnits = new Set(['°', '″', '"', '%']);

function signs(): { decimal: string; minus: string } {
	return {
		decimal: app.localeService.getDecimalSeparator() || '.',
		minus: app.localeService.getMinusSign() || '-',
	};
}

export const decimalSign = () => signs().decimal;

/** Some languages write a minus that no keyboard has. */
const isMinus = (character: string) => character === '-' || character === signs().minus;

/** The number in a shown text, as the engine writes it. What is no number yet stays as it is, as a lone "-". */
export function _parseSpinFieldValue(shown: string): string {
	const { decimal } = signs();
	return Array.from(shown, (character) => {
		if (isMinus(character)) return '-';
		if (character === decimal) return '.';
		return /\d/.test(character) ? character : '';
	}).join('');
}

/** Millimetres. */
const lengths = new Map([
	['mm', 1],
	['cm', 10],
	['in', 25.4],
	['"', 25.4],
	['″', 25.4],
	['pt', 25.4 / 72],
]);

const lengthIn = (shown: string) => /[\p{L}"″]+(?=\s*$)/u.exec(shown)?.[0].toLowerCase() ?? '';

/** "10 mm" in a field for centimetres is 1. */
export function _convertSpinFieldValue(shown: string, unit: string): string {
	const number = _parseSpinFieldValue(shown);
	const [from, to] = [lengths.get(lengthIn(shown)), lengths.get(unit)];
	return !from || !to || from === to || !Number(number)
		? number
		: String(+((Number(number) * from) / to).toFixed(4));
}

/** Whether a text may stand in a field while somebody writes a length in another unit than that of the field. */
export function beginsLength(text: string, unit: string): boolean {
	const letters = lengthIn(text);
	const isNumber = /^[^\p{L}"″]*\d\s*[\p{L}"″]*$/u.test(text);
	return lengths.has(unit) && isNumber && [...lengths.keys()].some((known) => known.startsWith(letters));
}

export function _formatSpinFieldValue(value: number | string, unit = ''): string {
	const { decimal, minus } = signs();
	const number = String(value).replace('.', decimal).replace('-', minus);
	if (!number || !unit) return number;
	return closeUnits.has(unit) ? `${number}${unit}` : `${number} ${unit}`;
}

/** `number` is for who knows it already. */
export function _setSpinFieldValue(field: HTMLInputElement, shown: string, number?: number): void {
	showText(field, shown);
	const value = number ?? Number.parseFloat(_parseSpinFieldValue(shown));
	field.ariaValueNow = Number.isNaN(value) ? null : String(value);
	field.ariaValueText = shown && shown !== field.ariaValueNow ? shown : null;
}

/** Whether the letters may be typed into a number, of which `rest` stays. */
export function fitsIntoNumber(typed: string, rest: string): boolean {
	const { decimal } = signs();
	return Array.from(typed).every((character) => {
		if (isMinus(character)) return !Array.from(rest).some(isMinus);
		if (character === decimal) return !rest.includes(decimal);
		return /\d/.test(character);
	});
}

/** Adds a step without the tail that binary fractions leave. */
export function addStep(value: number, step: number): number {
	const decimals = Math.max(...[value, step].map((number) => String(number).split('.')[1]?.length ?? 0));
	return Number((value + step).toFixed(decimals));
}
