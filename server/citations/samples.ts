/** Old sources, for trying citations out. */

export interface Source {
	/**
	 * Has to be unique and without commas, since the library splits a list of wanted keys at
	 * these.
	 */
	key: string;
	itemType: string;
	title: string;
	/**
	 * Must not be empty: the 'apa' style takes its first letter.
	 */
	firstName: string;
	lastName: string;
	/**
	 * Printed as it stands in citations, and never read as a date.
	 */
	date: string;
	/**
	 * Empty when there is none; the entry then leaves it out.
	 */
	publisher: string;
}

/**
 * All seven are strings, so the compiler doesn't notice when two are swapped.
 */
const source = (
	key: string,
	itemType: string,
	title: string,
	firstName: string,
	lastName: string,
	date: string,
	publisher: string,
): Source => ({ key, itemType, title, firstName, lastName, date, publisher });

const books: Source[] = [
	source('BOOLE54A', 'book', 'An Investigation of the Laws of Thought', 'George', 'Boole', '1854', 'Walton'),
	source(
		'CURIE03A',
		'thesis',
		'Recherches sur les substances radioactives',
		'Marie',
		'Curie',
		'1903',
		'Gauthier-Villars',
	),
	source('DARWIN59', 'book', 'On the Origin of Species', 'Charles', 'Darwin', '1859', 'John Murray'),
	source('GALIL10A', 'book', 'Sidereus Nuncius', 'Galileo', 'Galilei', '1610', 'Baglioni'),
	source(
		'HERSC87A',
		'journalArticle',
		'An Account of a New Comet',
		'Caroline',
		'Herschel',
		'1787',
		'Royal Society',
	),
	source('LOVEL43A', 'journalArticle', 'Notes on the Analytical Engine', 'Ada', 'Lovelace', '1843', 'Taylor'),
	source(
		'NEWTO87A',
		'book',
		'Philosophiæ Naturalis Principia Mathematica',
		'Isaac',
		'Newton',
		'1687',
		'Royal Society',
	),
	source('SOMER31A', 'book', 'Mechanism of the Heavens', 'Mary', 'Somerville', '1831', 'John Murray'),
];

/** Enough for several pages of a listing. */
const letters = Array.from({ length: 62 }, (_, at) =>
	source(
		`LETTER${String(at).padStart(2, '0')}`,
		'letter',
		`Letter ${at + 1} to the Academy`,
		'Mary',
		'Somerville',
		String(1820 + at),
		'',
	),
);

/**
 * Sorted once, when the module loads: pages are cut from this list by position and would overlap
 * or miss sources if the order changed between requests. Titles are compared as text, so 'Letter
 * 10' comes before 'Letter 2'.
 */
export const sources: readonly Source[] = [...books, ...letters].sort((a, b) =>
	a.title.localeCompare(b.title),
);

export const notes = [
	{ key: 'NOTE001A', note: '<p>Newton stands on the <i>shoulders of giants</i>.</p>' },
	{ key: 'NOTE002A', note: '<p>The engine weaves algebraic patterns.</p>' },
];
