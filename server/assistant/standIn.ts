/**
 * Answers without a model, by words in the question: enough to try all that people can do with the assistant. Where there is
 * a provider, texts come from that, and the stand-in still does what needs the document.
 */

import type { AssistantTask } from '../../src/protocol/assistant';
import type { DocumentType } from '../../src/protocol/session';
import { diagnose, sumUp } from './formulas';
import { withEnglish } from './inEnglish';
import { instructionsFor } from './instructions';
import { drawPicture } from './picture';
import { answerPlainly, isAboutText, NOTHING_SELECTED, wishIn } from './plainAnswers';
import { askProvider } from './provider';
import type { Answer, Request } from './Request';
import { findSection, offerSections } from './sections';
import { chosenProvider } from './settings';
import { buildDeck, writeNotes } from './slides';

type Task = (request: Request, wish: string) => Answer | Promise<Answer>;

/** The first one whose words are in the question, in a document of its type. */
const tasks: [type: DocumentType | 'any', words: RegExp, task: Task][] = [
	['spreadsheet', /\bdiagnose\b/i, diagnose],
	['spreadsheet', /\bformula\b|^(sum|calculate)\b/i, sumUp],
	['presentation', /\bslides\b|-slide\b/i, buildDeck],
	['presentation', /\bnotes\b/i, writeNotes],
	['any', /\b(image|watercolou?r)\b/i, (_request, wish) => drawPicture(wish)],
];

/** In place of a model that has read the whole text. */
const readings: typeof tasks = [
	['text', /^use section:/i, findSection],
	['text', /\bsection\b/i, offerSections],
];

/** What people describe once they have pressed a button for it, in whatever words. */
const byButton: Record<AssistantTask, Task> = {
	slides: buildDeck,
	image: (_request, wish) => drawPicture(wish),
	formula: sumUp,
};

export async function answerFor(request: Request): Promise<Answer> {
	const { question, signal, asked, view } = request;
	const wish = wishIn(question);
	if (asked.task && suits(asked.task, view)) return byButton[asked.task](request, wish);
	const meant = withEnglish(wish, view.language);
	const provider = view.provider ?? chosenProvider();
	const isFor = ([type, words]: (typeof tasks)[0]) =>
		(type === 'any' || type === view.document.type) && words.test(meant);
	const known = isAboutText(meant) ? [] : [...tasks, ...(provider ? [] : readings)];
	const [, , task] = known.find(isFor) ?? [];
	if (task) return task(request, wish);
	const messages = asked.messages.map(({ role, content }) => ({ role, content }));
	if (!provider) {
		const onWait = () => request.progress('working');
		const content = await answerPlainly({ messages, wish: meant, signal, onWait });
		return { content: content === NOTHING_SELECTED ? request.say(content) : content };
	}
	const first = { role: 'system', content: instructionsFor(asked) } as const;
	return { content: await askProvider(provider, [first, ...messages], signal) };
}

function suits(task: AssistantTask, { document: { type } }: Request['view']): boolean {
	if (task === 'image') return true;
	return task === 'slides' ? type === 'presentation' : task === 'formula' && type === 'spreadsheet';
}
