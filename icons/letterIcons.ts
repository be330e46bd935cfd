/**
 * Icons that show a letter or a number, for languages in which it is another one. They lie in a folder for each; the
 * client has the list of them in `src/app/icons/iconAddresses.ts`.
 */

import fluent from '@iconify-json/fluent/icons.json' with { type: 'json' };

/** As strokes, on 24 by 24. */
const letters = {
	A: 'M6.5 19 12 4.5 17.5 19M8.5 14h7',
	C: 'M17.5 7c-3.5-4-10.5-2-10.5 4.75s7 8.75 10.5 4.75',
	D: 'M7.5 4.5V19H11c8.5 0 8.5-14.5 0-14.5z',
	F: 'M8 19.5v-15h8.5M8 11.75h7.5',
	G: 'M17 6.5c-3.5-3.5-10.5-1.5-10.5 5.25S14 20.5 17.5 17v-4.75h-4.5',
	K: 'M7.5 4.5v15M17 4.5 7.5 14M11 10.5l6.5 9',
	L: 'M8 4.5v15h8.5',
	N: 'M7 19.5v-15l10 15v-15',
	O: 'M12 4.5c-7.5 0-7.5 14.5 0 14.5s7.5-14.5 0-14.5',
	P: 'M8 19.5v-15h4.5c6 0 6 8.5 0 8.5H8',
	S: 'M16.5 6.75c-2.5-3.5-9-2.5-9 1.25 0 5 9.5 2.5 9.5 7.5 0 4.25-7.5 4.75-10 1',
	T: 'M6.5 4.5h11M12 4.5v15',
	V: 'M6.5 4.5 12 19l5.5-14.5',
	Ж: 'M12 4.5v15M5 4.5l5.5 7.5L5 19.5M19 4.5 13.5 12l5.5 7.5M10.5 12h3',
	Ч: 'M7.5 4.5v4c0 4 6 4.5 9 2.5M16.5 4.5v15',
} as const;

/**
 * Ties the table below to the strokes above: a letter that isn't drawn there doesn't pass the type
 * check.
 */
type Letter = keyof typeof letters;

interface Drawing {
	body: string;
	width: number;
	height: number;
}

/** The first letters of what people call it there. */
const looks: Record<string, { bold?: Letter; italic?: Letter; underline?: Letter }> = {
	de: { bold: 'F', italic: 'K' },
	es: { bold: 'N', italic: 'K', underline: 'S' },
	fr: { bold: 'G' },
	hu: { italic: 'D', underline: 'A' },
	it: { italic: 'C' },
	nl: { bold: 'V', underline: 'O' },
	pl: { underline: 'P' },
	ru: { bold: 'Ж', underline: 'Ч' },
	sl: { bold: 'K', italic: 'L' },
	tr: { italic: 'T' },
};

/**
 * The last parameter takes further attributes as they stand. A transform among them changes the
 * stroke's width along with the path.
 */
function lines(width: number, path: string, more = ''): Drawing {
	const strokes = `fill="none" stroke="currentColor" stroke-linecap="round" stroke-linejoin="round"`;
	return { body: `<path ${strokes} stroke-width="${width}" d="${path}" ${more}/>`, width: 24, height: 24 };
}

/** Smaller, with lines below. */
function underlined(letter: Letter, below: string): Drawing {
	// Shrinks the letter to .8 to make room: 12 stays at 12 across, while a foot at 19 moves up to
	// 14.6. The stroke shrinks too, from 1.9 to 1.52, about the 1.5 of the lines below.
	const { body } = lines(1.9, letters[letter], 'transform="matrix(.8 0 0 .8 2.4 -.6)"');
	return { body: body + lines(1.5, below).body, width: 24, height: 24 };
}

const ofLetters = Object.entries(looks).flatMap(([language, { bold, italic, underline }]) => {
	const icons: [name: string, drawing: Drawing][] = [];
	// A language that has no entry for one of the three gets no file for it.
	if (bold) icons.push(['bold', lines(3, letters[bold])]);
	// Slants the letter around the height of 12, by x - .25y + 3: what is at 4 moves 2 to the
	// right, what is at 20 moves 2 to the left.
	if (italic) icons.push(['italic', lines(1.5, letters[italic], 'transform="matrix(1 0 -.25 1 3 0)"')]);
	if (underline) {
		icons.push(['underline', underlined(underline, 'M6 19.75h12')]);
		icons.push(['underlinedouble', underlined(underline, 'M6 18.25h12M6 21.25h12')]);
	}
	return icons.map(([name, drawing]) => [`${language}/lc_${name}.svg`, drawing] as const);
});

/** The package writes numbers with a point. */
function withComma(icon: 'decimal-arrow-left' | 'decimal-arrow-right'): Drawing {
	const { body } = fluent.icons[`${icon}-20-regular`];
	// Both arcs together end where they began, at (3, 12). What takes their place ends with "M3
	// 12", so that relative commands after it still count from there.
	const point = 'M3 12a1 1 0 1 0 0-2a1 1 0 0 0 0 2';
	// Without this, replace would give back the body as it was, and the icon would keep its point
	// unnoticed.
	if (!body.includes(point)) throw new Error(`"${icon}" has another point than before`);
	return {
		body: body.replace(point, 'M3 10a1 1 0 0 1 1 1.2l-1 2.5a.4.4 0 0 1-.8-.2l.3-1.6A1 1 0 0 1 3 10M3 12'),
		width: 20,
		height: 20,
	};
}

/**
 * Three numbers, one below the other, from 15.5 to the right. The lines that are added to them
 * below end at 12 and so stay clear of them.
 */
const arabicNumbers =
	'M18.5 2.75v5M16.25 14.5V9.25c.3 2.4 4.4 2.4 4.6 0M15.5 21.5v-5.25c.2 2.1 2.9 2.1 3 0 .2 2.1 2.9 2.1 3 0';

export const letterIcons: readonly (readonly [name: string, drawing: Drawing])[] = [
	...ofLetters,
	['de/lc_numberformatdecdecimals.svg', withComma('decimal-arrow-left')],
	['de/lc_numberformatincdecimals.svg', withComma('decimal-arrow-right')],
	['ar/lc_linenumberingdialog.svg', lines(1.3, `${arabicNumbers}M3 5.25h9M3 12h9M3 18.75h9`)],
	['ar/lc_chapternumberingdialog.svg', lines(1.3, `${arabicNumbers}M3 4.5h9M3 6h9M7 12h5M7 18.75h5`)],
];
