/** Makes the long sample: a text of 300 pages, the same every time. */

const CHAPTERS = 75;
/**
 * With its heading, each chapter has 14 lines, so the text has 2 + 75 * 14 = 1052 lines.
 */
const PARAGRAPHS = 13;

const people = [
	'the ferryman',
	'Ada',
	'the clockmaker',
	'old Tobias',
	'the postmistress',
	'Miriam',
	'the cook',
	'a stranger',
];
/**
 * Tags are closed within their entry, so that no mark runs on into the words that follow.
 */
const deeds = [
	'counted the lamps along the quay',
	'wrote a long letter and <i>kept it</i>',
	'walked up to the lighthouse before dawn',
	'mended the net that nobody used any more',
	'waited for the last boat of the day',
	'read the names on the old map aloud',
	'carried the heavy parcel through the rain',
	'opened the window and listened to the harbour',
];
const reasons = [
	'because the evening was too fine to stay indoors',
	'as if there were <b>all the time in the world</b>',
	'while the tide went out as quietly as it had come',
	'though the bell had already rung twice',
	'and said nothing about it until the winter',
	'which surprised everybody but the gulls',
	'until the fog had swallowed the last of the masts',
];
const openings = [
	'That morning',
	'Later',
	'Nobody knew why',
	'As so often',
	'In the third week of March',
	'Once more',
];

export function writeLongText(): string {
	let state = 13;
	/** The next pick: no chance is wanted here, only variety. */
	const pick = (words: readonly string[]) => {
		// Stays between 1 and 2147483646, as the modulus is a prime, and the product stays below 2
		// ** 53, so it is exact. The first pick gets 13 * 48271 = 627523, and 627523 % 6 = 1
		// chooses 'Later'.
		state = (state * 48271) % 2147483647;
		return words[state % words.length];
	};
	// Four picks in this order: one more would shift all that follow, while a longer list only
	// changes what is picked from that list.
	const sentence = () => `${pick(openings)}, ${pick(people)} ${pick(deeds)}, ${pick(reasons)}.`;
	const lines = [
		'# The Harbour Chronicle',
		'Three hundred pages to scroll through, to search and to type in.',
	];
	for (let chapter = 1; chapter <= CHAPTERS; chapter++) {
		lines.push(`## Chapter ${chapter}`);
		for (let i = 0; i < PARAGRAPHS; i++) lines.push(Array.from({ length: 10 }, sentence).join(' '));
	}
	return lines.join('\n');
}
