/** Long texts are read a section at a time: people pick one of them first. */

import { assistantChoices } from '../../src/protocol/assistant';
import { writePlain } from '../text/copying/html';
import { paragraphStyles } from '../text/looks/paragraphStyles';
import type { Paragraph } from '../text/TextModel';
import type { TextView } from '../text/TextView';
import { firstSentence } from './plainAnswers';
import type { Answer, Request } from './Request';

/**
 * Offers the headings of a text as choices and answers for the one that is picked. offerSections
 * sends the labels; findSection gets one back within a later wish and reads the sections anew.
 * Nothing is kept between the two, so a label, made of number and heading, has to fit the text as
 * it is by then.
 */
interface Section {
	/** As people are offered it. */
	label: string;
	heading: string;
	text: readonly Paragraph[];
}

export function offerSections(request: Request): Answer {
	const sections = sectionsIn(request);
	if (!sections.length) return { content: 'This text has no headings to choose from.' };
	const choices = sections.map(({ label }) => ({ label }));
	request.send(assistantChoices.write({ requestId: request.id, choices }));
	const list = sections.map(({ heading }, i) => `${i + 1}. ${heading}`).join('\n');
	return { content: list, displayCode: 'pickSection', displayArgs: [list] };
}

export function findSection(request: Request, wish: string): Answer {
	// Cuts up to the first colon only: "Use section: 2.Costs: travel" leaves "2.Costs: travel".
	const label = wish.replace(/^.*?:\s*/, '');
	// The number tells equal headings apart, but a heading that is added further up shifts it, and
	// then the old label finds nothing.
	const section = sectionsIn(request).find((each) => each.label === label);
	if (!section) return { content: `There is no section "${label}" any more.` };
	const text = writePlain(section.text).trim();
	return { content: text ? firstSentence(text) : 'Nothing stands in this section yet.' };
}

function sectionsIn({ view }: Request): Section[] {
	// The cast relies on the list of tasks, which leads here only for documents of type `text`.
	const { paragraphs } = (view as TextView).text;
	const isHeading = ({ style, text }: (typeof paragraphs)[0]) =>
		paragraphStyles[style].level > 0 && text.trim() !== '';
	const starts = paragraphs.flatMap((paragraph, i) => (isHeading(paragraph) ? [i] : []));
	return starts.map((start, i) => {
		const heading = paragraphs[start].text.trim();
		// A section ends at the next heading of any level. For the last one `starts[i + 1]` is
		// undefined, so the slice runs to the end. Text before the first heading belongs to no
		// section.
		return { label: `${i + 1}.${heading}`, heading, text: paragraphs.slice(start + 1, starts[i + 1]) };
	});
}
