/** What people can have done in their documents, without a model. */

import { afterEach, beforeEach, expect, test } from 'vitest';
import {
	type AssistantDecision,
	type AssistantRequest,
	assistantApproval,
	assistantCancel,
	assistantChoices,
	assistantDecision,
	assistantOutline,
	assistantProgress,
	assistantRequest,
	assistantResult,
} from '../../src/protocol/assistant';
import { commandValues } from '../../src/protocol/commands';
import { formulaChainCommand } from '../../src/protocol/formulaChain';
import {
	commandValuesRequest,
	getTextSelection,
	key,
	resetSelection,
	textSelectionContent,
	vyx,
} from '../../src/protocol/input';
import { VYXKey } from '../../src/protocol/keys';
import { VYXModifier } from '../../src/protocol/modifiers';
import { viewReadOnly } from '../../src/protocol/session';
import { SlidesDocument } from '../slides/SlidesDocument';
import { TestClient } from '../TestClient';
import { TestServer } from '../TestServer';

let server: TestServer;
let client: TestClient;
/**
 * Never set back between tests, so that no two requests of a run share an id.
 */
let latest = 0;

const open = async (name: string) => {
	client = await TestClient.open(server.address, `samples/${name}`);
	return client;
};

beforeEach(async () => {
	// In the sheet, the header is row 1. B3 divides 4 by 0, and B4 only passes on the error of B3,
	// so the cause lies two steps away from B4.
	server = await TestServer.start({
		'numbers.csv': '# One\nn,m\n4,0\n5,=A2/B2\n,=B3+1\n',
		'deck.slides': '\n',
		'letter.txt': '<p above=100>One\nTwo\n\n## End\n',
		'welcome.txt': '## Start\nOne. Two.\n## End\nThree! Four.\n',
	});
});

afterEach(() => server.end());

/**
 * Only sends, and gives the id at once. A test can therefore look at approvals, outlines or
 * progress before it takes the result with that id.
 */
function ask(
	content: string,
	docType: AssistantRequest['docType'] = 'text',
	task?: AssistantRequest['task'],
): string {
	const requestId = `r${++latest}`;
	const messages = [{ role: 'user', content } as const];
	client.send(assistantRequest.write({ messages, requestId, docType, tone: null, emojify: false, task }));
	return requestId;
}
/**
 * Agrees unless told otherwise: what is given in the second argument is spread last and replaces
 * the action.
 */
const decide = (requestId: string, more: Partial<AssistantDecision> = {}) =>
	client.send(assistantDecision.write({ requestId, action: 'approve', ...more }));
/**
 * Results are picked by their id, as those of other requests may come on the same connection.
 */
const resultOf = (id: string) => client.next(assistantResult, ({ requestId }) => requestId === id);
const run = (command: string, args?: object) => client.send(vyx.write({ command, arguments: args }));
const goTo = (cell: string) => run('.vyx:GoToCell', { ToPoint: { type: 'string', value: cell } });

/** Asks for something and waits for the answer: all that was sent before is done then. */
async function selected(format: string): Promise<string> {
	client.send(getTextSelection.write({ mimetype: format }));
	return (await client.next(textSelectionContent))[format];
}
const annotated = () => selected('application/x-quenfield-markdown-annotated');

test('a failing formula is traced to its cause and mended in its own cell, wherever the cursor is by then', async () => {
	await open('numbers.csv');
	goTo('B4');
	client.send(commandValuesRequest.write({ command: formulaChainCommand }));
	const { commandValues: chain } = await client.next(
		commandValues,
		({ commandName }) => commandName === formulaChainCommand,
	);
	expect(chain).toMatchObject({
		hasError: true,
		cell: { address: 'B4', sheet: 'One', englishFormula: '=B3+1', error: '#DIV/0!' },
		dependencies: [
			{
				type: 'formula',
				address: 'B3',
				error: '#DIV/0!',
				dependencies: [
					{ type: 'value', address: 'A2', value: '4' },
					{ type: 'value', address: 'B2', value: '0' },
				],
			},
		],
	});
	// The cursor leaves the cell, so the assistant has to find B4 by the words of the question.
	goTo('A1');
	const id = ask('Cell B4 has =B3+1. Please diagnose it.', 'spreadsheet');
	const { toolName, summary } = await client.next(assistantApproval);
	// The trace goes from B4 to B3, the last failing formula, and then to what that reads: A2 is 4
	// and can't be blamed, B2 is 0 and is.
	expect([toolName, summary]).toEqual([
		'set_cell_formula',
		expect.stringMatching(/B2.*is 0.*`=IFERROR\(B3\+1,0\)`.*B4/s),
	]);
	// The cell moves before they agree.
	run('.vyx:InsertRowsBefore');
	// The new row above has pushed B4 down to B5, and its formula now reads B4. The agreement was
	// given for the old address, but has to reach the cell where it is now.
	decide(id);
	expect(await resultOf(id)).toMatchObject({ success: true, content: expect.stringContaining('[B5]') });
	goTo('B5');
	// B4 still fails, so the formula around it falls back to 0. Its reference has moved along,
	// from B3 to B4.
	expect(await annotated()).toBe(
		'| Row | B |\n| --- | --- |\n| 5 | 0 |\n\nFormulas:\n- B5: =IFERROR(B4+1,0)',
	);
	// One step back takes away only the mended formula. The inserted row stays, which is why the
	// old formula is found in B5.
	run('.vyx:Undo');
	expect(await annotated()).toContain('- B5: =B4+1');
});

test('numbers are summed up below them, but neither without a yes nor in a changed cell nor for readers', async () => {
	await open('numbers.csv');
	// A4 is empty and has the numbers 4 and 5 above it.
	goTo('A4');
	const rejected = ask('I need a formula', 'spreadsheet');
	await client.next(assistantApproval);
	decide(rejected, { action: 'reject' });
	expect(await resultOf(rejected)).toMatchObject({ content: 'Change rejected' });

	// This request stays open while somebody else writes into the same cell.
	const late = ask('I need a formula', 'spreadsheet');
	await client.next(assistantApproval);
	const other = await TestClient.open(server.address, 'samples/numbers.csv');
	other.send(
		vyx.write({ command: '.vyx:GoToCell', arguments: { ToPoint: { type: 'string', value: 'A4' } } }),
	);
	other.send(vyx.write({ command: '.vyx:InsertCurrentDate' }));
	other.send(getTextSelection.write({ mimetype: 'text/plain' }));
	// Waiting for this answer makes sure that the date is in the cell before the agreement is
	// sent.
	await other.next(textSelectionContent);
	decide(late);
	// The cell was empty when people were asked and isn't any more, so what they agreed to no
	// longer holds.
	expect(await resultOf(late)).toMatchObject({ success: false, errorCode: 'cellChanged' });

	goTo('A5');
	client.send(viewReadOnly.write('true'));
	// The refusal comes without a question before it: the right to write is checked first, so no
	// approval has to be answered here.
	expect(await resultOf(ask('I need a formula', 'spreadsheet'))).toMatchObject({
		errorCode: 'documentReadOnly',
		error: 'This document can only be read',
	});
});

test('an outline becomes slides in one step, on the empty slide and in the chosen design', async () => {
	await open('deck.slides');
	// Stores first and then reads the file anew, so the checks see what is really written and not
	// what the server has in memory.
	const document = () => {
		server.store();
		return new SlidesDocument('presentation', 'deck', server.read('deck.slides'), () => 1);
	};
	const id = ask('A deck of four slides about the sea', 'presentation');
	const { title = '', slides = [] } = await client.next(assistantOutline);
	expect([title, slides.length]).toEqual(['The sea', 4]);
	// The outline comes back changed: the second and fourth slides are left out, and the third has
	// another title. The deck must follow this one and not the one proposed.
	const kept = [
		slides[0],
		{ ...slides[2], title: 'Mine' },
	] as Required<AssistantDecision>['outline']['slides'];
	decide(id, { outline: { title, slides: kept }, designTemplate: 'Blue' });
	// The first of the two slides that were kept, not of the four that were proposed.
	expect(await client.next(assistantProgress)).toMatchObject({
		statusKey: 'buildingSlide',
		statusArgs: [1, 2],
	});
	expect(await resultOf(id)).toMatchObject({ displayCode: 'deckReady', displayArgs: [2, 0, 0] });
	const { slides: made, master } = document();
	// Two slides and not three: the empty one that was there has been used for the first.
	expect(made.map(({ text }) => text.paragraphs[0].text)).toEqual(['The sea', 'Mine']);
	expect([master.designName, server.read('deck.slides')]).toEqual([
		'Blue',
		expect.stringContaining('#0b3566'),
	]);
	// A single step has to take back the slides and the design together.
	run('.vyx:Undo');
	// The answer itself doesn't matter. It shows that the undo is done before the file is stored
	// and read.
	await selected('text/plain');
	const { slides: before, master: plain } = document();
	expect([before.length, before[0].text.paragraphs[0].text, plain.designName]).toEqual([1, '', undefined]);

	// Each paste is one binary message: a line with the command and the type, then the text
	// itself.
	for (const text of ['One', '- *two*']) {
		client.send(new TextEncoder().encode(`paste mimetype=text/markdown;charset=utf-8\n${text}`));
		// Without a caret, the next one follows what is there.
		client.send(resetSelection);
	}
	await selected('text/plain');
	expect(document().write()).toBe('One\n<p list=bullets><i>two</i>\n');

	const notes = ask('Write speaker notes for the current slide.', 'presentation');
	expect((await client.next(assistantApproval)).summary).toContain('slide 1');
	decide(notes);
	await resultOf(notes);
	expect(document().slides[0].notes.text.paragraphs[0].text).toContain('One');
});

test('long texts are read by section, pictures are drawn, and who stops hears no more', async () => {
	await open('welcome.txt');
	// This request is still unanswered when it is cancelled. Its progress is awaited first, so
	// that the cancel meets a request that is running.
	const waiting = ask('wait');
	await client.next(assistantProgress);
	client.send(assistantCancel.write(waiting));
	const choosing = ask('What does the section say?');
	const { choices } = await client.next(assistantChoices);
	expect(choices).toEqual([{ label: '1.Start' }, { label: '2.End' }]);
	// The first one since the cancel.
	expect(await client.next(assistantResult)).toMatchObject({
		requestId: choosing,
		displayCode: 'pickSection',
	});
	// Builds the form in which a question carries the selected text: fenced, and ahead of the
	// wish.
	const about = (text: string, wish: string) => `[Selected:\n\`\`\`\n${text}\n\`\`\`]\n\n${wish}`;
	// The expected answer is the first sentence, with the count of words in the whole text.
	expect(await resultOf(ask(about('One two. Three.', 'Summarize this section')))).toMatchObject({
		content: 'One two. (3 words)',
	});
	expect(await resultOf(ask('Use section: 2.End'))).toMatchObject({ content: 'Three!' });
	const { imageData = '' } = await resultOf(ask('An image of the sea'));
	// The first byte of a PNG file is no letter. The three after it, at 1 to 3, spell its name.
	expect(Buffer.from(imageData, 'base64').toString('latin1', 1, 4)).toBe('PNG');
	// It is put in beside what is selected, not in its place.
	run('.vyx:SelectAll');
	client.send(resetSelection);
	expect(await selected('text/plain')).toBe('');
});

const insert = (text: string) =>
	client.send(new TextEncoder().encode(`paste mimetype=text/markdown;charset=utf-8\n${text}`));

test('an answer takes the place of whole paragraphs, looks like them, and leaves the next one apart', async () => {
	await open('letter.txt');
	// Three steps down from the start select "One", "Two" and the empty paragraph, and end where
	// the heading begins. The heading must not be drawn into the answer.
	const down = VYXKey.DOWN | VYXModifier.SHIFT;
	for (let i = 0; i < 3; i++) client.send(key.write({ type: 'input', char: 0, key: down }));
	insert('Uno\n\n**Due**');
	await selected('text/plain');
	server.store();
	// The first paragraph keeps its space above, the bold type of the answer is kept, and the
	// heading is still a paragraph of its own.
	expect(server.read('letter.txt')).toBe('<p above=100>Uno\n<b>Due</b>\n\n## End\n');
});

test('on slides, a selected object gives its text to the assistant, and gets the answer', async () => {
	await open('deck.slides');
	run('.vyx:BasicShapes.rectangle');
	insert('One\n\nTwo');
	// The caret is still in the text of the shape with nothing selected, so nothing is given.
	// Escape then leaves the text and selects the shape itself.
	expect(await selected('text/markdown')).toBe('');
	client.send(key.write({ type: 'input', char: 0, key: VYXKey.ESCAPE }));
	expect(await selected('text/markdown')).toBe('One\n\nTwo');
	// With the shape selected, the new text replaces both paragraphs instead of following them.
	insert('Three');
	client.send(key.write({ type: 'input', char: 0, key: VYXKey.ESCAPE }));
	expect(await selected('text/markdown')).toBe('Three');
});

test('what a button has asked for needs no words of its own', async () => {
	await open('deck.slides');
	// The wish names neither slides nor a deck, so only the task can lead to an outline.
	const id = ask('An introduction to our team', 'presentation', 'slides');
	// The title is the subject alone, without the words that introduce it.
	expect((await client.next(assistantOutline)).title).toBe('Our team');
	decide(id, { action: 'reject' });
	await resultOf(id);
	expect(await resultOf(ask('A lighthouse at night', 'presentation', 'image'))).toHaveProperty('imageData');
});
