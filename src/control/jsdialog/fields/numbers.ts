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
