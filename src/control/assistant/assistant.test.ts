/*
 * Plays both sides of a conversation with the sidebar: people's part goes through its text box and
 * buttons, the server's through direct calls of its on... methods. What leaves is read from the
 * lines that the test map collects, and what people see from the page. Each test starts with a new
 * map and a new, open panel, so requests are counted from zero. The tests towards the end need no
 * conversation and call functions for texts, links and files directly.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { addTestLayer, createTestMap } from '../../../test/testMap';
import { QFUtil } from '../../app/QFUtil';
import type { AssistantRequest } from '../../protocol/assistant';
import { AIChatSidebar } from './AIChatSidebar';
import { cellReference } from './document/cellLinks';
import { listDependencyCells } from './document/formulaTexts';
import { imageFileType } from './document/inserting';
import { renderMarkdown, stripCodeFences } from './document/markdown';
import { describeTransform } from './requests/describeTransform';

let panel: AIChatSidebar;
let sent: string[];

beforeEach(async () => {
	const page = createTestMap();
	sent = page.sent as string[];
	document.body.insertAdjacentHTML(
		'beforeend',
		'<div id="aichat-dock-wrapper"><div id="aichat-panel"></div></div>',
	);
	addTestLayer(page.map, { recalculateZoomOnResize() {} });
	window.aiFirstUseNotice = false;
	await QFUtil.loadSanitizer();
	vi.spyOn(page.map, 'getDocType').mockReturnValue('text');
	vi.spyOn(page.map, 'isEditMode').mockReturnValue(true);
	panel = new AIChatSidebar(page.map);
	panel.show();
});

/**
 * The colon matters: lines that begin with "aichatcancel:" or "aichatapprove:" are left out, so
 * the length of this list is the number of questions sent.
 */
const requests = (): AssistantRequest[] =>
	sent.filter((line) => line.startsWith('aichat:')).map((line) => JSON.parse(line.slice(7)));
const shown = () =>
	[...document.querySelectorAll('.aichat-msg-text')].map(({ textContent }) => textContent.trim());
/**
 * The text must match exactly. A missing button comes back as undefined despite the type, and one
 * test relies on that.
 */
const button = (name: string) =>
	[...document.querySelectorAll<HTMLElement>('#aichat-main button')].find(
		({ textContent }) => textContent === name,
	)!;

async function ask(text: string): Promise<string> {
	panel.screen.text = text;
	await panel.sendMessage();
	return requests().at(-1)!.requestId;
}

test('a question goes out with what was said before, and the answer to another one changes nothing', async () => {
	const first = await ask('One');
	expect([panel.isProcessing, panel.screen.text]).toEqual([true, '']);
	// One is still under way, so this sends nothing; otherwise the two requests counted after
	// Retry would be three.
	await panel.sendMessage('Two at once');
	panel.onAIChatResult({ requestId: 'other', success: true, content: 'Wrong' });
	panel.onAIChatResult({ requestId: first, success: false, errorCode: 'apiRateLimited', error: 'x' });
	expect(shown()).toEqual(['One', 'Error: Rate limited - please wait a moment and retry']);
	button('Retry').focus();
	button('Retry').click();
	// The next letter isn't for the document.
	expect(panel.screen.hasFocus()).toBe(true);
	// The click doesn't wait for the sending, so the second request is polled for.
	await expect.poll(() => requests()).toHaveLength(2);
	panel.onAIChatResult({ requestId: requests()[1].requestId, success: true, content: '**Yes**' });
	await ask('Again');
	// The model gets its own answer back as Markdown, while people read plain "Yes". The failed
	// attempt and its error aren't sent.
	expect(requests()[2].messages.map(({ content }) => content)).toEqual(['One', '**Yes**', 'Again']);
	panel.stopRequest();
	expect(sent.at(-1)).toMatch(/^aichatcancel: aichat-/);
	expect(shown()).toEqual(['One', 'Yes', 'Again']);
});

test('to ask once more what has failed takes nothing away that was said since', async () => {
	panel.onAIChatResult({ requestId: await ask('One'), success: false });
	panel.onAIChatResult({ requestId: await ask('Two'), success: true, content: 'Yes' });
	button('Retry').click();
	await expect.poll(() => requests()).toHaveLength(3);
	// The failed question moves to the end without its error, and the later exchange stays above
	// it.
	expect(shown()).toEqual(['Two', 'Yes', 'One']);
});

test('a question about a whole book shows its beginning, and asks about all of it', async () => {
	// 18 characters 50,000 times make 900,000. The request has to hold them all, the page fewer
	// than 25,000.
	const book = 'Once upon a time. '.repeat(50_000);
	vi.spyOn(panel, 'hasSelectionToSend').mockReturnValue(true);
	vi.spyOn(panel, 'fetchSelectedMarkdown').mockResolvedValue(book);
	await ask('What is it about?');
	expect(requests()[0].messages[0].content).toContain(book);
	expect(document.querySelector('.aichat-context')!.textContent.length).toBeLessThan(25_000);
});

test('who presses Stop before a question is sent finds it in the box, and it never goes out', async () => {
	// Keeps the selection pending until the test hands it over, so Stop can be pressed while the
	// question is still being prepared.
	let giveSelection = (_text: string) => {};
	const selection = new Promise<string>((resolve) => {
		giveSelection = resolve;
	});
	vi.spyOn(panel, 'hasSelectionToSend').mockReturnValue(true);
	vi.spyOn(panel, 'fetchSelectedMarkdown').mockReturnValue(selection);
	panel.screen.text = 'First';
	// Not awaited, as it can't finish before the selection arrives further down.
	void panel.sendMessage();
	panel.stopRequest();
	expect(panel.screen.text).toBe('First');
	giveSelection('Selected');
	await ask('Second');
	// The late selection must not revive the stopped question. Only the second one goes out, with
	// the selection ahead of its text.
	expect(requests()).toHaveLength(1);
	expect(requests()[0].messages[0].content).toMatch(/Selected.*Second/s);
});

test('a card decides its own request alone, and nothing once that has ended', async () => {
	const requestId = await ask('Set it');
	panel.onAIChatApproval({ requestId, toolName: 'set_cell_formula', summary: 'A1' });
	panel.stopRequest();
	// Stopping takes the buttons off the card, so a request that has ended can't be approved.
	expect(button('Approve')).toBeUndefined();
	const second = await ask('Once more');
	panel.onAIChatApproval({ requestId: second, toolName: 'other' });
	button('Approve').click();
	expect(sent.at(-1)).toBe(`aichatapprove: {"requestId":"${second}","action":"approve"}`);
	// A request that was under way when the line broke ends with an error once the line is back.
	panel.onLineBack();
	expect(shown().at(-1)).toContain('Network error');
});

test('slides are gone over before they are made', async () => {
	const requestId = await ask('Slides');
	const slides = ['One', 'Two'].map((title) => ({ part: 'body', intent: 'bullets', title, gist: 'g' }));
	panel.onAIChatOutline({ requestId, title: 'Deck', slides });
	const [title] = document.querySelectorAll<HTMLInputElement>('.aichat-outline-row input');
	title.value = 'First';
	// Setting a value from a script fires no event, so the panel has to be told by hand.
	title.dispatchEvent(new Event('input'));
	document.querySelectorAll<HTMLElement>('.aichat-outline-delete')[1].click();
	button('+ Add slide').click();
	// The added slide is still empty, and an outline with such a slide can't be approved. It takes
	// the place of the deleted "Two", so index 1 removes it next.
	expect((button('Approve') as HTMLButtonElement).disabled).toBe(true);
	document.querySelectorAll<HTMLElement>('.aichat-outline-delete')[1].click();
	button('Approve').click();
	const decision = JSON.parse(sent.at(-1)!.slice('aichatapprove:'.length));
	// toEqual would fail on further fields, so the slide goes out with its new title and its other
	// fields as proposed, and without the draft's own "proposed".
	expect(decision.outline).toEqual({ title: 'Deck', slides: [{ ...slides[0], title: 'First' }] });
	expect(shown().at(-1)).toBe('Outline approved - building 1 slides.');
});

test('answers are text from outside', () => {
	const html = (text: string) => renderMarkdown(text).innerHTML.trim();
	expect(html('<img src=x onerror=alert(1)><b>a</b>')).not.toMatch(/<img|<b>/);
	expect(html('![a](http://x.example/b.png)')).toBe('<p>a</p>');
	expect(html('[B2](cell://B2) [x](cell://nothing)')).toContain('data-cell="B2"');
	expect(html('[x](cell://nothing)')).toBe('<p>x</p>');
	expect(html('[x](javascript:alert)')).not.toContain('javascript');
	// Only a fence marked as markdown is taken off; one for code belongs to the answer and stays.
	expect([stripCodeFences('```markdown\na\n```\n'), stripCodeFences('```js\na\n```')]).toEqual([
		'a',
		'```js\na\n```',
	]);
});

test.each([
	['A1', true],
	['$Sheet1.$A$1:B2', true],
	["'My%20sheet'!A1", true],
	['ABCD1', false],
	['https://a.example', false],
	['%', false],
])('"%s" names a cell: %s', (target, isCell) => {
	// ABCD1 fails because a column has at most three letters, and a lone "%" because decoding it
	// throws, which cellReference turns into undefined.
	expect(cellReference(target) !== undefined).toBe(isCell);
});

test('what a change does is counted from its commands', () => {
	const commands = [
		{ InsertMasterSlide: 1 },
		{ InsertMasterSlideByName: 1, 'SetText.0': 'a' },
		{ Odd: 1, JumpToSlide: 2 },
		{ ApplyTemplate: 'Blue' },
	];
	const json = JSON.stringify({ Transforms: { SlideCommands: commands } });
	// Both ways to insert a slide add up to 2, the unknown command is named as it stands, and the
	// jump isn't mentioned.
	expect(describeTransform(json)).toBe(
		"This will: insert 2 slides, set text in 1 place, run 1 Odd command, apply the design template 'Blue'.",
	);
	expect([describeTransform('{'), describeTransform('{"Transforms":{"SlideCommands":[null]}}')]).toEqual([
		undefined,
		undefined,
	]);
});

test('people see which cells would be sent, each once', () => {
	// A1 is listed both under B1 and by itself, yet appears once, after the formula that led to
	// it.
	const value = { type: 'value', address: 'A1', sheet: 'S', value: 1 } as const;
	expect(
		listDependencyCells([
			{ type: 'formula', address: 'B1', sheet: 'S', dependencies: [value] },
			value,
			{ type: 'range', address: 'C1:C9' },
		]),
	).toBe('- S: B1, A1\n- C1:C9 (only the cells with errors)');
	expect(imageFileType(new Uint8Array([0xff, 0xd8, 0xff])).extension).toBe('jpg');
});
