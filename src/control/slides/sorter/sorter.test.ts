/*
 * Drives a PartsPreview on a test map and checks what the list shows, which slide it goes to and
 * what would be sent. Before each test the map, its layer and a list of four slides are built
 * anew, and the shared variables point to them. The tests play the server themselves: show
 * replaces the slides and tells the map, and fired events bring pictures, sections and answers.
 * Each letter of a string such as 'abcd' is the id of one slide, so moved, new and deleted slides
 * can be read from the strings.
 */
import { beforeEach, expect, type MockInstance, test, vi } from 'vitest';
import { addTestLayer, createTestMap, type TestMap } from '../../../../test/testMap';
import { Outbox } from '../../../app/connection/Outbox';
import { sendInput } from '../../../app/connection/sendInput';
import { LayoutingService } from '../../../app/LayoutingService';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { keyCodes } from '../../../map/handler/keyTables';
import { PartPreviews } from '../../../map/parts/PartPreviews';
import { textInput } from '../../../protocol/input';
import { SlideLinks } from '../../../slideimport/links/SlideLinks';
import { SourceExports } from '../../../slideimport/sources/SourceExports';
import { addWidgets } from '../../jsdialog/builder/widgetTable';
import { JSDialogHost } from '../../jsdialog/host/JSDialogHost';
import { firstWidgets } from '../../jsdialog/widgets';
import { slideListKeys } from '../keys';
import { PartsPreview } from '../PartsPreview';

addWidgets(firstWidgets);

let opened: TestMap;
let list: PartsPreview;
let requests: MockInstance<PartPreviews['request']>;

beforeEach(async () => {
	opened = createTestMap();
	const { map } = opened;
	// Has to be in the page before the list is made. The fixed height leaves only a few of many
	// slides in sight, on which the test of picture requests relies.
	document.body.insertAdjacentHTML(
		'beforeend',
		'<div id="presentation-controls-wrapper" style="height: 400px"><div id="slide-sorter"></div></div>',
	);
	// Requests are only counted. No picture comes unless a test fires it.
	requests = vi.spyOn(PartPreviews.prototype, 'request').mockReturnValue();
	// Runs at once what would otherwise wait for the visuals.
	vi.spyOn(RenderManager, 'appendAfterVisualsReady').mockImplementation((run) => run());
	app.layoutingService = new LayoutingService();
	// The lookups read the part list whenever they are called, so show has only to replace that
	// list. An id that isn't in it gives -1.
	addTestLayer(map, {
		_docType: 'presentation',
		_selectedPart: 0,
		getSelectedPart: () => app.slidra.partList?.[map._docLayer._selectedPart]?.part,
		getPartFromIndex: (index: number) => app.slidra.partList?.[index]?.part ?? '',
		getIndexFromPart: (id: string) => app.slidra.partList?.findIndex(({ part }) => part === id) ?? -1,
		getPartDimensions: () => new SimplePoint(1600, 900),
		isPreviewNeeded: () => true,
	});
	list = new PartsPreview();
	map.addControl(list);
	list._pictureBox = { width: 160, height: 160 };
	show('abcd');
	// The pictures may come later than the call, and the tests count on all four being there.
	await expect.poll(() => list._previewTiles.length).toBe(4);
});

/**
 * List and layer are set before the map tells of them, so that whoever listens finds both up to
 * date. The parts are new objects without a selected flag, so each call also drops the selection.
 */
function show(ids: string, current = 0): void {
	const { map } = opened;
	app.slidra.partList = [...ids].map((part) => ({ part, visible: 1 }));
	Object.assign(map._docLayer, { _parts: ids.length, _selectedPart: current });
	map._tellParts();
}

/**
 * In the order of the page, without the place before the first slide, which is a frame too.
 */
const frames = () => [...document.querySelectorAll<HTMLElement>('.preview-frame:not(#first-drop-site)')];
const pictures = () => list._previewTiles;

test('each slide keeps its frame, its picture and the focus wherever it goes', () => {
	// The elements themselves are kept, so the checks below tell a moved frame from one made anew.
	const [first, , , last] = frames();
	// Stands for a picture that has arrived. Both values should travel with slide d.
	Object.assign(pictures()[3], { src: 'data:,last', fetched: true });
	pictures()[3].focus();
	// Slide d goes from the end to the start, a to the second place, b is deleted and x is new.
	show('daxc');
	expect(frames().indexOf(last)).toBe(0);
	expect(frames().indexOf(first)).toBe(1);
	expect(pictures().map(({ fetched }) => fetched)).toEqual([true, false, false, false]);
	expect(document.activeElement).toBe(pictures()[0]);
	expect(frames().map(({ textContent }) => textContent)).toEqual(['1', '2', '3', '4']);
	// The slide under the keyboard is deleted: it goes on at the current one.
	show('axc', 1);
	expect(document.activeElement).toBe(pictures()[1]);
});

test('only pictures in sight are asked for, once, and land on their slide', async () => {
	// Twenty-six slides, far more than fit into the height of the list.
	show('abcdefghijklmnopqrstuvwxyz');
	await expect.poll(() => requests.mock.calls.length).toBeGreaterThan(1);
	expect(requests.mock.calls.length).toBeLessThan(10);
	// The order changes while answers are due: b was asked for at index 1 and now stands at 2.
	show('zabcdefghijklmnopqrstuvwxy');
	const { map } = opened;
	const answer = { width: 1, height: 1, mode: 0, docType: 'presentation' as const };
	map.fire('tilepreview', { ...answer, tile: { src: 'data:,b' }, id: '1', part: 'b', partIndex: 2 });
	// The index belongs to slide z, but the id to none. The picture must not land there, because
	// the id decides.
	map.fire('tilepreview', { ...answer, tile: { src: 'data:,gone' }, id: '2', part: 'gone', partIndex: 0 });
	expect(
		pictures()
			.filter(({ fetched }) => fetched)
			.map(({ _part, src }) => [_part, src]),
	).toEqual([['b', 'data:,b']]);
});

test('the list stays at the slide that shows when others come ahead of it, unless somebody has left it there', async () => {
	show('abcd', 3);
	const scroll = vi.spyOn(list, '_scrollToPart');
	// Three slides come ahead of d, which moves from 3 to 6 and is still the current one. The list
	// has to scroll after it, once.
	show('abcxyzd', 6);
	expect(scroll).toHaveBeenCalledOnce();
	// Puts the list at its top with the current slide below the visible part, as if somebody had
	// scrolled away. The next change must leave it there.
	list._partsPreviewCont.style.cssText = 'height: 100px; overflow: auto';
	list._partsPreviewCont.scrollTop = 0;
	show('abcxyzwd', 7);
	expect(scroll).toHaveBeenCalledOnce();
});

test('a click, and what keys make of it', () => {
	// Goes through show, so each change of the current slide also clears the selection, as the
	// empty string after the first click shows.
	const setPart = vi.spyOn(opened.map, 'setPart').mockImplementation((part) => show('abcd', Number(part)));
	const selected = () =>
		app.slidra.partList!.flatMap(({ part, selected }) => (selected ? part : [])).join('');
	// Without a modifier the computed key is an empty string, which the event ignores.
	const click = (index: number, modifiers = '') =>
		pictures()[index].dispatchEvent(
			new MouseEvent('click', { bubbles: true, [modifiers]: true } as MouseEventInit),
		);
	click(1);
	expect([setPart.mock.lastCall, selected(), list.hasKeyboard()]).toEqual([[1], '', true]);
	// Slide b is the current one and stays selected when d is added.
	click(3, 'ctrlKey');
	expect(selected()).toBe('bd');
	// With Alt held, a click changes neither slide nor selection.
	click(0, 'altKey');
	expect(selected()).toBe('bd');
	click(3, 'shiftKey');
	expect(selected()).toBe('bcd');
	// The range is held at b, index 1, and its other end goes from 3 over 2 and 1 to 0, which
	// leaves a and b. As the held slide is the current one throughout, setPart isn't called again.
	for (let i = 0; i < 3; i++) list._modifySelectedPartRange('UP');
	expect([selected(), setPart.mock.calls]).toEqual(['ab', [[1]]]);
	// Tab leads to one slide of the list, however many are selected.
	expect(pictures().filter(({ tabIndex }) => tabIndex === 0)).toHaveLength(1);
});

/** The server answers when it is told to. */
function onSlowLine() {
	const { map } = opened;
	const sent: string[] = [];
	// push returns the new length, which is above 0, so each message is reported as sent.
	const outbox = new Outbox((message) => sent.push(String(message)) > 0);
	const line = { isThere: true };
	Object.assign(app.socket, {
		outbox,
		sendMessage: (message: string) => outbox.send(message),
		connected: () => line.isThere,
	});
	vi.spyOn(map, 'isEditMode').mockReturnValue(true);
	const keys = slideListKeys(list);
	pictures()[0].focus();
	return {
		line,
		setPart: vi.spyOn(map, 'setPart').mockImplementation((part) => show('axbcd', Number(part))),
		// Cuts each message down to its command or to textinput and drops all others, so the
		// checks don't depend on arguments.
		sentCommands: () => sent.flatMap((line) => /^(?:vyx .vyx:|textinput)\w*/.exec(line) ?? []),
		press: (keyCode: number) => keys.ownKey!(new KeyboardEvent('keydown', { keyCode })),
		// Answers with the latest sequence number, and so all that has been sent up to now.
		answer: () => map.fire('inputanswered', { inputSequence: app.file.inputSequence }),
	};
}

test('keys start from the slide that shows once the server has done what was asked before them', () => {
	const { map } = opened;
	const { setPart, sentCommands, press, answer } = onSlowLine();
	// Only this first command goes out at once. The keys, the Undo and the text behind it wait,
	// since where they apply depends on the slide that it adds.
	press(keyCodes.ENTER);
	press(keyCodes.DOWN);
	press(keyCodes.ENTER);
	// Whatever is done behind it goes behind it.
	map.sendVyxCommand('.vyx:Undo');
	press(keyCodes.DOWN);
	sendInput(textInput.write({ id: '0', text: 'a' }));
	expect([setPart.mock.calls, sentCommands()]).toEqual([[], ['vyx .vyx:InsertPage']]);
	// The server has put x at index 1 and shows it. The first Down leads from there to 2, the
	// second Enter and the Undo go out, and the second Down waits for their answer.
	show('axbcd', 1);
	answer();
	const upToUndo = ['vyx .vyx:InsertPage', 'vyx .vyx:InsertPage', 'vyx .vyx:Undo'];
	expect([setPart.mock.calls, sentCommands()]).toEqual([[[2]], upToUndo]);
	// Now the second Down leads from 2 to 3, and the text may follow.
	answer();
	expect([setPart.mock.calls, sentCommands()]).toEqual([
		[[2], [3]],
		[...upToUndo, 'textinput'],
	]);
	press(keyCodes.ENTER);
	press(keyCodes.DOWN);
	// A replaced view ends the wait without an answer: Down goes from 3 to 4.
	map.fire('viewreplaced');
	expect(setPart.mock.calls).toEqual([[2], [3], [4]]);

	// A server that says nothing of it.
	vi.useFakeTimers({ toFake: ['setTimeout'] });
	press(keyCodes.ENTER);
	press(keyCodes.UP);
	vi.runAllTimers();
	vi.useRealTimers();
	expect(setPart.mock.lastCall).toEqual([3]);
});

test('keys and clicks in the list keep their order', () => {
	const { line, setPart, press, answer } = onSlowLine();
	const clickLast = () =>
		pictures()
			.at(-1)!
			.dispatchEvent(new MouseEvent('click', { bubbles: true }));
	// Down, the click and Up all wait for the new slide. After the answer they run in this order:
	// from 1 to 2, to the last slide at 4, and back to 3.
	press(keyCodes.ENTER);
	press(keyCodes.DOWN);
	clickLast();
	press(keyCodes.UP);
	expect(setPart.mock.calls).toEqual([]);
	show('axbcd', 1);
	answer();
	expect(setPart.mock.calls).toEqual([[2], [4], [3]]);

	// The answer to a command would lead away from a slide that was clicked behind it.
	press(keyCodes.ENTER);
	// Taken before the click, so the answer fired below is for the command alone. It ends at the
	// clicked slide, 4, and Up still waits for a later answer.
	const { inputSequence } = app.file;
	clickLast();
	press(keyCodes.UP);
	opened.map.fire('inputanswered', { inputSequence });
	expect(setPart.mock.lastCall).toEqual([4]);
	answer();
	expect(setPart.mock.lastCall).toEqual([3]);

	// The keyboard was elsewhere.
	list._leaveKeyboard();
	opened.map.sendVyxCommand('.vyx:DuplicatePage');
	clickLast();
	press(keyCodes.UP);
	expect(setPart.mock.lastCall).toEqual([4]);
	answer();
	expect(setPart.mock.lastCall).toEqual([3]);

	// Nobody can answer while the line is gone.
	vi.useFakeTimers({ toFake: ['setTimeout'] });
	// Ten seconds pass without a step, as the wait doesn't run out while the line is gone. Once it
	// is back, two seconds are enough for Up to lead from 3 to 2.
	line.isThere = false;
	press(keyCodes.ENTER);
	press(keyCodes.UP);
	vi.advanceTimersByTime(10_000);
	expect(setPart.mock.lastCall).toEqual([3]);
	line.isThere = true;
	vi.advanceTimersByTime(2000);
	vi.useRealTimers();
	expect(setPart.mock.lastCall).toEqual([2]);
});

test('a menu is about its slide, also when others add some before that', async () => {
	const { map } = opened;
	map.jsdialog = new JSDialogHost().addTo(map);
	Object.assign(map._docLayer, { isMasterView: () => false });
	vi.spyOn(map, 'isEditMode').mockReturnValue(true);
	// A drawing leaves out the entries for presentations, such as the layouts.
	vi.spyOn(map, 'getDocType').mockReturnValue('drawing');
	vi.spyOn(map, 'setPart').mockReturnValue(undefined);
	const paste = vi.spyOn(list, '_pasteSlide').mockResolvedValue();
	pictures()[1].dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }));
	// Counted from 0, so this is the second entry, behind Copy.
	const entry = () => document.getElementById('slide-img-menu-entry-1');
	// The entries are loaded only when a menu is opened, so the menu comes some time after the
	// event.
	await expect.poll(() => entry()?.textContent).toBe('Paste');
	// Slide b moves from index 1 to 2 while its menu is open. Paste must then go behind it, to
	// place 3 and not 2.
	show('xabcd', 2);
	entry()!.click();
	expect(paste.mock.calls).toEqual([[3]]);
});

test('sections have headers that stay while their slides change, and fold them', () => {
	const { map } = opened;
	const tell = (...names: [id: string, name: string, startIndex: number, slideCount: number][]) => {
		app.slidra.sections = names.map(([id, name, startIndex, slideCount]) => ({
			id,
			name,
			startIndex,
			slideCount,
		}));
		map.fire('updatesections', { sections: app.slidra.sections });
	};
	// Names and numbers in the order of the page, which shows between which slides a header
	// stands.
	const order = () =>
		[...document.querySelectorAll('.slide-section-name, .preview-slide-number')].map(
			({ textContent }) => textContent,
		);
	// The first name must show as text and not as markup. The last section starts at index 9,
	// where no slide is yet, and gets no header.
	tell(['s', '<b>Start</b>', 0, 1], ['m', 'Middle', 1, 3], ['x', 'Ahead of its slide', 9, 1]);
	expect(order()).toEqual(['<b>Start</b>', '1', 'Middle', '2', '3', '4']);
	const toggle = document.querySelectorAll<HTMLElement>('.slide-section-toggle')[1];
	toggle.focus();
	toggle.click();
	const folded = () => frames().filter((frame) => frame.classList.contains('section-collapsed')).length;
	// Middle folds its three slides. The focus is on its toggle, which has keys of its own, so the
	// list doesn't count as having the keyboard.
	expect([folded(), list.hasKeyboard()]).toEqual([3, false]);
	show('abxcd');
	// The same id with another name and place: the header moves with its focus and stays folded,
	// now over two slides.
	tell(['m', 'New name', 3, 2]);
	expect([order(), folded()]).toEqual([['1', '2', '3', 'New name', '4', '5'], 2]);
	expect(document.activeElement).toBe(toggle);
	// The current slide lies in the folded section, which has to open for it.
	show('abxcd', 4);
	expect(folded()).toBe(0);
	tell();
	expect([order(), folded()]).toEqual([['1', '2', '3', '4', '5'], 0]);
	expect(document.querySelector('[role=listbox]')?.id).toBe('slide-sorter');
});

test('a linked presentation is folded to its first slide, and opens in a panel with the slide that people go to', () => {
	const { map } = opened;
	Object.assign(map._docLayer, { recalculateZoomOnResize() {} });
	const links = new SlideLinks(map, new SourceExports(map));
	map.slideLinks = links;
	// Describes a whole presentation and a single slide from the same source. The hashes differ,
	// which makes the slides count as changed, and the $& in the source would spoil a careless
	// replacement.
	const follow = (slides: string) =>
		links.take(
			['p', 'c'].map((id) => ({
				...{ id, unit: id === 'p' ? 'presentation' : 'slide', source: 'x/$&.odp', sourceId: '' },
				...{ sourceHash: 'h1', currentHash: 'h2', lastModifiedTime: '', name: '', slides: [...slides] },
			})),
		);
	// Only frames that can be seen, by their numbers, with those in the panel marked.
	const inSight = () =>
		frames()
			.filter((frame) => frame.checkVisibility())
			.map((frame) => `${frame.closest('.slide-link-panel') ? 'panel ' : ''}${frame.textContent}`);
	app.remoteLinks = [{ persistentLink: 'x/$&.odp', state: 'connected' }];
	show('abcde');
	follow('bcd');
	// The linked slides b, c and d stand at 2 to 4 and are folded to the first.
	expect(inSight()).toEqual(['1', '2', '5']);
	expect(pictures()[2].alt).toBe('preview of page 3, changed in $&.odp');

	pictures()[0].focus();
	// Slide c is inside the folded presentation, so the panel opens with all three slides and the
	// focus follows to c. The first one keeps its tile in the list as well.
	show('abcde', 2);
	expect(inSight()).toEqual(['1', '2', '5', 'panel 2', 'panel 3', 'panel 4']);
	expect(document.activeElement).toBe(pictures()[2]);
	const deck = document.querySelector('.slide-link-panel-deck');
	// A slide ahead of them moves each number up by one. The panel has to keep its deck element
	// and the focus instead of being built anew.
	show('xabcde', 3);
	expect(inSight()).toEqual(['1', '2', '3', '6', 'panel 3', 'panel 4', 'panel 5']);
	expect([document.activeElement, document.querySelector('.slide-link-panel-deck')]).toEqual([
		pictures()[3],
		deck,
	]);
	document.querySelector<HTMLElement>('.slide-link-panel .dock-close')!.click();
	expect(inSight()).toEqual(['1', '2', '3', '6']);

	// Somebody has put a slide between them.
	show('abxcde');
	expect([inSight().length, document.querySelector('.slide-presentation-header')]).toEqual([6, null]);
});

test('a capital letter, with the Shift key before it, is for the slide', () => {
	const { map } = opened;
	// A call of focus on the map is the sign that a key is handed on to the slide. Shift by itself
	// must not do that, or the letter after it would no longer come from the list.
	const focus = vi.spyOn(map, 'focus').mockReturnValue();
	pictures()[1].focus();
	const keys = slideListKeys(list);
	const press = (key: string) => keys.ownKey!(new KeyboardEvent('keydown', { key, shiftKey: true }));
	press('Shift');
	expect(focus).not.toHaveBeenCalled();
	press('H');
	expect(focus).toHaveBeenCalledOnce();
});
