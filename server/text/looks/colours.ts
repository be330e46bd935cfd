/** The colours of letters and of what is behind them, and the palettes from which people choose it. */

import { colorPalettes } from '../../../src/protocol/notices';
import type { TextView } from '../TextView';
import { changeMarks, formatParagraphs } from '../writing/editing';
import { withLook } from './letterLooks';

/** Black is what letters have anyway, and -1 stands for it too; behind text it stands for nothing. */
const setters: Record<string, (view: TextView, colour: number) => void> = {
	'.vyx:FontColor': (view, colour) =>
		changeMarks(view, (marks) => withLook(marks, { colour: Math.max(colour, 0) })),
	'.vyx:CharBackColor': (view, colour) =>
		changeMarks(view, (marks) => withLook(marks, { highlight: colour < 0 ? undefined : colour })),
	'.vyx:BackgroundColor': (view, colour) =>
		formatParagraphs(view, { ground: colour < 0 ? undefined : colour }),
};

/** For any text. */
export const colourCommands = Object.entries(setters).map(
	([name, set]) =>
		[
			name,
			(view: TextView, args: unknown) => {
				const colour = colourIn(args);
				if (colour !== undefined) set(view, colour);
				return colour !== undefined;
			},
		] as const,
);

/** The only argument. */
export function colourIn(args: unknown): number | undefined {
	const value = Object.values((args ?? {}) as Record<string, { value?: unknown } | undefined>)[0]?.value;
	const colour = Number(value);
	return Number.isInteger(colour) && colour >= -1 && colour <= 0xffffff ? colour : undefined;
}

/** Rows of a colour each, from light to dark. */
const names: [name: string, values: string][] = [
	['Grey', 'FFFFFF D9D9D9 A6A6A6 595959 000000'],
	['Red', 'FBD5D5 F28B82 E53935 C62828 7F0000'],
	['Orange', 'FFE0B2 FFB74D FB8C00 EF6C00 8A3B00'],
	['Yellow', 'FFF9C4 FFF176 FDD835 F9A825 7A5C00'],
	['Green', 'C8E6C9 81C784 43A047 2E7D32 0B4F12'],
	['Teal', 'B2DFDB 4DB6AC 00897B 00695C 003D33'],
	['Blue', 'BBDEFB 64B5F6 1E88E5 1565C0 0B3C74'],
	['Purple', 'E1BEE7 BA68C8 8E24AA 6A1B9A 3C0F57'],
];

/** From the lightest to the darkest. */
export function shadesOf(colour: string): string[] {
	return names.find(([name]) => name === colour)![1].split(' ');
}

const shades = ['Lightest', 'Light', 'Plain', 'Dark', 'Darkest'];

export const standardPalettes = colorPalettes.write({
	Palettes: [
		{
			id: 'standard',
			name: 'Standard',
			colors: shades.map((shade, row) =>
				names.map(([name, values]) => ({ Value: values.split(' ')[row], Name: `${shade} ${name}` })),
			),
		},
	],
	ColorNames: names.flatMap(([name, values]) =>
		values.split(' ').map((hexCode, row) => ({ hexCode, name: `${shades[row]} ${name}` })),
	),
});
