/** Finds mistakes in English: words that are often misspelt, and those that stand there twice. */

import { noWords, type Words } from '../settings/words';

/** Whether the words that are wrong are marked while people write. */
export const SPELL_ONLINE = '.vyx:SpellOnline';

/**
 * Offsets into the text that was checked, with `end` behind the last character: in "teh cat" the
 * mistake goes from 0 to 3.
 */
export interface TextError {
	start: number;
	end: number;
	/** Each word is right, but not here. */
	isGrammar: boolean;
	/** What may be meant, the likeliest first. */
	suggestions: string[];
}

/** The mistake, then what may be meant. */
const misspellings = new Map(
	`absense absence
	accomodate accommodate
	acheive achieve
	acording according
	adress address
	agressive aggressive
	alot a_lot
	amoung among
	apparant apparent
	arguement argument
	assasin assassin
	basicly basically
	becuase because
	beggining beginning
	beleive believe
	belive believe
	buisness business
	calender calendar
	catagory category
	cemetary cemetery
	collegue colleague
	comming coming
	commitee committee
	completly completely
	concious conscious
	definately definitely
	definitly definitely
	dissapear disappear
	dissapoint disappoint
	embarass embarrass
	enviroment environment
	existance existence
	familar familiar
	finaly finally
	foriegn foreign
	fourty forty
	foward forward
	freind friend
	goverment government
	gaurd guard
	happend happened
	harrass harass
	helo hello help held
	hieght height
	immediatly immediately
	independant independent
	interupt interrupt
	knowlege knowledge
	liason liaison
	libary library
	lisence licence license
	maintainance maintenance
	mispell misspell
	neccessary necessary
	necesary necessary
	noticable noticeable
	occassion occasion
	occured occurred
	occurence occurrence
	peice piece
	persistant persistent
	posession possession
	prefered preferred
	publically publicly
	realy really
	recieve receive
	recomend recommend
	refered referred
	rember remember
	remeber remember
	seperate separate
	sentance sentence
	sieze seize
	sincerly sincerely
	speach speech
	strenght strength
	succesful successful
	suprise surprise
	teh the ten
	tommorow tomorrow
	tommorrow tomorrow
	tounge tongue
	truely truly
	untill until
	wierd weird
	whereever wherever
	wich which wish witch
	wont won’t want
	wrold world
	writting writing written`
		.split('\n')
		.map((line) => {
			// Blanks part the words, so a blank within a suggestion is written as an underscore:
			// `alot a_lot` gives "a lot". The order of the line is the order of the suggestions.
			const [mistake, ...meant] = line.trim().split(' ');
			return [mistake, meant.map((word) => word.replace('_', ' '))] as const;
		}),
);

/** They may well follow themselves. */
const repeatable = new Set(['had', 'that', 'very']);

/** `own` are the words of whoever reads it. */
export function errorsIn(text: string, own: Words = noWords): TextError[] {
	// An apostrophe counts only between letters, so "won't" is one word, while quotation marks
	// around a word stay outside.
	const words = [...text.matchAll(/\p{L}+(?:['’]\p{L}+)*/gu)];
	return words.flatMap(({ 0: word, index: start }, at): TextError[] => {
		const end = start + word.length;
		const known = word.toLowerCase();
		// Words that the reader knows win over the list. Words the reader calls wrong give an
		// empty list, which still counts as a mistake below, only without suggestions.
		const meant = own.known.has(known)
			? undefined
			: (misspellings.get(known) ?? (own.wrong.has(known) ? [] : undefined));
		if (meant) {
			const suggestions = meant.map((suggestion) => withCaseOf(word, suggestion));
			return [{ start, end, isGrammar: false, suggestions }];
		}
		const [before, next] = [words[at - 1], words[at + 1]];
		// Only the first of a row of equal words reports, so "the the the" gives one mistake, from
		// 0 to 7, and not two that overlap.
		const isFirst = before?.[0].toLowerCase() !== word.toLowerCase();
		// Nothing but blanks may stand between them: "no, no" is left alone.
		const isRepeated =
			next?.[0].toLowerCase() === word.toLowerCase() && text.slice(end, next.index).trim() === '';
		if (!isFirst || !isRepeated || repeatable.has(word.toLowerCase())) return [];
		// The range covers both words and the suggestion is the first one as written, so accepting
		// it for "The the" leaves "The".
		return [{ start, end: next.index + next[0].length, isGrammar: true, suggestions: [word] }];
	});
}

/**
 * "TEH" becomes "THE" and "Teh" becomes "The". Capitals throughout are asked first, as such a word
 * begins with a capital too.
 */
function withCaseOf(word: string, other: string): string {
	if (word === word.toUpperCase()) return other.toUpperCase();
	return word[0] === word[0].toUpperCase() ? other[0].toUpperCase() + other.slice(1) : other;
}

/**
 * Made once and shared by all calls, as it keeps nothing of the texts it segments.
 */
const segmenter = new Intl.Segmenter('en', { granularity: 'sentence' });

/** The sentence around a place, without the blanks behind it. */
export function sentenceAt(text: string, offset: number): { start: number; text: string } {
	// `containing` gives undefined for an offset outside the text, which includes its very end;
	// the result is then an empty sentence at 0.
	const { index = 0, segment = '' } = segmenter.segment(text).containing(offset) ?? {};
	return { start: index, text: segment.trimEnd() };
}
