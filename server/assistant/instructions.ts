/** How a model is to answer: the first message that it reads. */

import type { AssistantRequest } from '../../src/protocol/assistant';

/**
 * Builds the system message from fixed sentences and from codes in the request, which the two maps
 * turn into words. The parts on tone and emoji are optional: where they don't apply, their entry
 * is falsy and drops out before the rest is joined with blanks.
 */
const documents = new Map([
	['text', 'a text document'],
	['spreadsheet', 'a spreadsheet'],
	['presentation', 'a presentation'],
	['drawing', 'a drawing'],
]);

const tones = new Map([
	['natural', 'naturally, as people talk'],
	['formal', 'formally'],
	['short', 'as briefly as possible'],
	['friendly', 'in a warm and friendly tone'],
	['professional', 'in a professional tone'],
	['casual', 'casually'],
]);

export function instructionsFor(asked: AssistantRequest): string {
	const { docType, tone, customToneDescription, emojify } = asked;
	// A tone that the map lacks gives undefined and an empty description stays empty; either way
	// the sentence on tone is left out.
	const voice = tone === 'custom' ? customToneDescription : tones.get(tone ?? '');
	return [
		`You help somebody who works on ${documents.get(docType) ?? 'a document'}.`,
		'Answer in Markdown, in the language of the question.',
		'Where you are asked to rewrite a text, give only the new text.',
		voice && (tone === 'custom' ? `Write in this tone: ${voice}` : `Write ${voice}.`),
		emojify && 'Put fitting emoji into the text.',
	]
		.filter(Boolean)
		.join(' ');
}
