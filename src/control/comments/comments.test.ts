/*
 * Plays the server to a real CommentSection on a test map and checks that nobody's words get lost.
 * Tests write into cards, feed answers in through hear or a 'commandresult' event, then read the
 * commands that went out. Most of the cases are about bad timing: an answer that comes late, a
 * refusal, or a comment, change or sheet that somebody removes while its writer is still at it.
 * The setup runs before each test, so list and sent start afresh.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { addTestLayer, createTestMap } from '../../../test/testMap';
import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import type { CommentReport } from '../../protocol/comments';
import { vyx } from '../../protocol/input';
import type { Comment } from './Comment';
import { CommentSection } from './CommentSection';
import { NEW, readComment } from './records/CommentData';

let map: DocumentView;
let list: CommentSection;
let sent: (string | Blob)[];

beforeEach(async () => {
	const page = createTestMap();
	({ map, sent } = page);
	// Neither a sheet nor a slide: tests that need one of those change this layer or the map
	// themselves.
	const layer = { isTavlo: () => false, isSlidra: () => false, _clickInto() {}, _postSelectTextEvent() {} };
	addTestLayer(map, layer);
	Object.assign(map.uiManager, { isCommandVisible: () => true, closeModal() {}, showInfoModal() {} });
	// The same name as the author in report, so the comments in these tests are the user's own.
	vi.spyOn(map, 'getViewName').mockReturnValue('Ada');
	vi.spyOn(map, 'focus').mockReturnValue();
	app.QFUtil = QFUtil;
	await QFUtil.loadSanitizer();
	// Tasks run at once, so a test sees their effect on its next line.
	app.layoutingService = { appendLayoutingTask: (task: () => void) => void task() } as never;
	list = new CommentSection();
	vi.spyOn(list, 'scrollCommentIntoView').mockReturnValue();
	// The section is never added to a container here, so its lifetime is begun by hand.
	list._lifetime.begin();
	list.unanswered.followConnection();
});

const report = (id: string, text: string, more: Partial<CommentReport> = {}): CommentReport => ({
	...{ id, text, author: 'Ada', dateTime: '', textRange: '0, 0, 10, 10' },
	...more,
});
const hear = (action: string, comment: CommentReport) =>
	list.onACKComment({ comment: { action, ...comment } as CommentReport });
/**
 * Each command as its short name and then its bare argument values, in the order sent, such as
 * 'EditAnnotation', '7', 'Ada', 'One and two'.
 */
const commands = () =>
	sent
		.map((line) => vyx.read(String(line)))
		.map(({ command, arguments: args = {} }) => [
			command.replace('.vyx:', ''),
			...Object.values(args as Record<string, { value: unknown }>).map(({ value }) => value),
		]);
/**
 * A card with the id NEW, which the server doesn't know yet, open and with text in its box but
 * nothing sent.
 */
const begin = (text: string): Comment => {
	const card = list.add(readComment(report(NEW, ''))!);
	card.edit();
	write(card, text);
	return card;
};
const write = (card: Comment, text: string) => {
	card.elements.editText.textContent = text;
};

test('what is written while the server has yet to answer a new comment reaches it too', () => {
	const card = begin('One');
	card.leaveBox();
	write(card, 'One and two');
	card.saveText();
	// leaveBox has sent 'One'. The second save sends nothing so far, as there is no id yet that an
	// edit could name.
	expect(commands()).toEqual([['InsertAnnotation', 'Ada', 'One']]);
	// The answer brings the id 7, and with it the waiting words go out as an edit.
	hear('Add', report('7', 'One'));
	expect(commands()[1]).toEqual(['EditAnnotation', '7', 'Ada', 'One and two']);
	expect(card.data.text).toBe('One and two');
});

test('a refused comment opens with the newest words, unless its writer has taken it back', () => {
	const refuse = () => map.fire('commandresult', { commandName: '.vyx:InsertAnnotation', success: false });
	const card = begin('One');
	card.leaveBox();
	write(card, 'One and two');
	card.saveText();
	refuse();
	expect(card.elements.editText.textContent).toBe('One and two');
	card.saveText();
	hear('Add', report('7', 'One and two'));
	// Both are insertions: the refused comment never got an id, so saving again has to create it,
	// not edit it.
	expect(commands().map(([name]) => name)).toEqual(['InsertAnnotation', 'InsertAnnotation']);

	const unwanted = begin('Three');
	unwanted.leaveBox();
	// Taken back while the answer is pending. The refusal then must not reopen the card, and just
	// the first comment is left.
	unwanted.cancelEdit();
	refuse();
	expect(list.commentList).toEqual([card]);
});

test('who saves a comment as it was goes on to see what others make of it', () => {
	hear('Add', report('7', 'One'));
	const card = list.threads.get('7')!;
	list.modify(card);
	// Nothing was changed, so this save must not leave the card holding on to its old words
	// against the 'Two' that follows.
	card.saveText();
	hear('Modify', report('7', 'Two'));
	expect(card.data.text).toBe('Two');
});

test('words that were refused are saved again as their writer leaves, and no key takes them away', () => {
	hear('Add', report('7', 'One'));
	const card = list.threads.get('7')!;
	list.modify(card);
	write(card, 'Two');
	card.saveText();
	map.fire('commandresult', { commandName: '.vyx:EditAnnotation', success: false });
	expect(card.hasUnsavedText()).toBe(true);
	card.leaveBox();
	// The same edit twice: once from saveText, and once more from leaveBox, because the refusal
	// left the words unsaved.
	expect(commands()).toEqual(Array(2).fill(['EditAnnotation', '7', 'Ada', 'Two']));
});

test('buttons are about the comment that is left, once the chosen answer to it has gone', () => {
	hear('Add', report('7', 'One'));
	hear('Add', report('8', 'Two', { parent: '7' }));
	list.select(list.threads.get('8')!);
	// The selected answer goes, and the choice falls back to comment 7, which it belonged to.
	hear('Remove', report('8', ''));
	expect(list.chosenComment()?.data.id).toBe('7');
});

test('an answer to what others remove meanwhile becomes a comment at the same place', () => {
	hear('Add', report('7', 'One'));
	const reply = list.saveReply(list.threads.get('7')!, { text: 'Two', html: '' });
	// The parent goes before the reply is refused, so a second try as a reply would have nothing
	// to answer.
	hear('Remove', report('7', ''));
	map.fire('commandresult', { commandName: '.vyx:ReplyComment', success: false });
	reply.saveText();
	expect(commands().at(-1)).toEqual(['InsertAnnotation', 'Ada', 'Two']);
	hear('Add', report('9', 'Two'));
	// The waiting card takes on the id 9; a second card for the same words would show up here.
	expect(list.commentList).toEqual([reply]);
});

test('nothing of a thread comes back to who removes it while writing in it', () => {
	hear('Add', report('7', 'One'));
	const card = list.threads.get('7')!;
	list.modify(card);
	write(card, 'Two');
	// The writer removes the thread, so the unsaved 'Two' goes with it, unlike words under which
	// somebody else removes the comment.
	list.removeThread(card);
	hear('Remove', report('7', ''));
	expect(list.commentList).toEqual([]);
});

test('what is written about a recorded change stays as a comment once somebody accepts the change', () => {
	const redline = { index: 3, author: 'Ada', dateTime: '', textRange: '0, 0, 10, 10', comment: '' };
	list.onACKComment({ redline: { action: 'Add', ...redline } });
	// The card of a recorded change goes by its index, here 3.
	const card = list.threads.get('change-3')!;
	list.modify(card);
	write(card, 'Why?');
	// An empty list of changes means that change 3 is gone, while its box is still open.
	list.importChanges([]);
	// Asks the list for the open card, as the words need not be in the same card as before.
	list.openCard!.saveText();
	expect(commands()).toEqual([['InsertAnnotation', 'Ada', 'Why?']]);
});

test('a comment on a slide that others remove under its writer keeps its place', () => {
	vi.spyOn(map, 'isPresentationOrDrawing').mockReturnValue(true);
	hear('Add', report('7', 'One', { textRange: undefined, rectangle: '30, 40, 10, 10' }));
	const card = list.threads.get('7')!;
	list.modify(card);
	write(card, 'Two');
	hear('Remove', report('7', ''));
	list.openCard!.saveText();
	// 30 and 40 are the first two numbers of the rectangle; the size isn't sent.
	expect(commands()).toEqual([['InsertAnnotation', 'Ada', 'Two', 30, 40]]);
});

test('an open box that shows no more, with nothing new in it, keeps nobody from the next comment', () => {
	hear('Add', report('7', 'One'));
	hear('Add', report('8', 'Two'));
	list.modify(list.threads.get('7')!);
	list.setViewResolved(false);
	// Resolved comments are hidden now, so this takes card 7 out of sight with its box open and
	// its text unchanged.
	hear('Resolve', report('7', 'One', { resolved: 'true' }));
	const next = list.threads.get('8')!;
	list.modify(next);
	expect(list.openCard).toBe(next);
	next.closeBox();

	begin('');
	// The host page has the focus, and leads to another slide.
	vi.spyOn(document, 'hasFocus').mockReturnValue(false);
	list.beforePartChange();
	// The empty new comment is dropped along with its box, which leaves 7 and 8.
	expect([list.openCard, list.commentList.length]).toEqual([undefined, 2]);
});

test.each([
	['a new comment', true],
	['a changed one', false],
])('%s stays in sight of its writer when somebody deletes its sheet', (_name, isNew) => {
	vi.spyOn(list, 'update').mockReturnValue();
	const layer = Object.assign(map._docLayer, { isTavlo: () => true, _selectedPart: 1 });
	const place = { textRange: undefined, tab: '1', cellRange: '2, 2, 2, 2' };
	list.importComments(isNew ? [] : [report('7', 'One', place)]);
	if (isNew) list.add(readComment(report(NEW, '', place))!).edit();
	else list.threads.get('7')!.edit();
	write(list.openCard!, 'Two');
	// By old sheet number: sheet 0 stays 0, and sheet 1, where the comment stands, is gone.
	list.followSheets([0, -1]);
	layer._selectedPart = 0;
	list.onPartChange();
	// Sheet 0 is shown by now, so the card must have moved there, with its unsaved words.
	expect(list.isOnShownSheet(list.openCard!.data)).toBe(true);
	expect(list.openCard!.newWords()).toMatchObject({ html: 'Two' });
});
