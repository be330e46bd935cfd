/*
 * Checks how a slide layer squares what the user does at once with what the server says later. A
 * real SlidraTileLayer sits on a test map; statuses and messages are fed into it by hand, and the
 * lines that it would send collect in opened.sent. Typically a test acts first, then gives answers
 * that are late, older or contradicting, and compares the shown slide, the waiting picks and the
 * sent lines. Map and layer are made anew before each test, while app and noSelection are shared
 * objects that are changed in place.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { resizeDocumentArea } from '../../../../test/testCanvas';
import { createTestMap, type TestMap } from '../../../../test/testMap';
import { addMessages } from '../../../app/connection/messageTable';
import type { ViewLayoutFileBased } from '../../../app/view/ViewLayoutFileBased';
import { app } from '../../../core/app';
import { type Pair, SimplePoint } from '../../../geometry/SimplePoint';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { type DocumentStatus, status as statusForm, statusUpdate } from '../../../protocol/session';
import { previewRequest, tile } from '../../../protocol/tiles';
import { noSelection } from '../../../selection/noSelection';
import { caretMessages } from '../carets/messages';
import { documentMessages } from '../messages';
import { noticeMessages } from '../notices/messages';
import { partMessages } from './messages';
import { SlidraTileLayer } from './SlidraTileLayer';

addMessages(documentMessages, caretMessages, noticeMessages, partMessages);

let opened: TestMap;
let layer: SlidraTileLayer;

/**
 * Every letter of ids is one slide: 'xabcd' gives five parts and a partscount of 5. The fields in
 * more are spread last and win over the built ones, even with undefined, which is how a status
 * without a list of parts is made.
 */
const deck = (ids: string, selectedpart: string, more: Partial<DocumentStatus> = {}): DocumentStatus => ({
	type: 'presentation',
	width: 15840,
	height: 8910,
	viewid: 1,
	partscount: ids.length,
	selectedpart,
	parts: [...ids].map((part) => ({ part, visible: 1 })),
	...more,
});

// The order counts: the socket and the definitions are stubbed before the layer is made, and the
// layer is on the map before the first status reaches it. What that status made the layer send is
// thrown away at the end, so that a test sees only its own messages.
beforeEach(() => {
	opened = createTestMap();
	resizeDocumentArea(1000, 600);
	Object.assign(app.socket, { connected: () => true, setTaskHandler() {}, addTaskErrorHandler() {} });
	Object.assign(app.definitions, { graphicSelection: noSelection });
	Object.assign(opened.map.uiManager, { initializeSpecializedUI() {} });
	opened.map.initTextInput('presentation');
	app.slidra.partList = undefined;
	layer = new SlidraTileLayer({ docType: 'presentation', viewId: 1 });
	opened.map._docLayer = layer;
	opened.map.addLayer(layer);
	opened.map._docLoaded = true;
	take(deck('abcd', 'a'), statusForm);
	opened.sent.length = 0;
});
afterEach(() => {
	vi.restoreAllMocks();
	vi.useRealTimers();
});

/**
 * Gives the layer a status both as an object and as the line that carries it. The default form is
 * an update; statusForm is used for the first status of a view, at the start and after a drop.
 */
const take = (state: DocumentStatus, form = statusUpdate) => layer._onStatusMsg(state, form.write(state));
/**
 * The space keeps out longer verbs, and also a bare line such as 'status', which has to be
 * compared whole.
 */
const sent = (verb: string) => opened.sent.filter((line) => String(line).startsWith(`${verb} `));
/**
 * Picks the slides one after the other with no answer in between. setPart counts places while the
 * tests name slides, so the index is looked up for each letter.
 */
const pick = (ids: string) => {
	for (const id of ids) opened.map.setPart(layer.getIndexFromPart(id));
};
/** What is shown, and the picks that wait. */
const state = () => [layer.getSelectedPart(), layer._pendingPartPicks.join('')];

// Each row has the picks, the answers and the state after each answer. In the first, b, c and b
// are picked: the answer b ends one pick and leaves 'cb', c leaves 'b', the last b leaves nothing,
// and slide b is in view all along. An answer that names the last pick, as d does after b, c and
// d, ends the earlier ones with it.
test.each([
	['each confirmation ends its own pick', 'bcb', ['b', 'c', 'b'], ['b', 'cb'], ['b', 'b'], ['b', '']],
	['one confirmation of the last ends all', 'bcd', ['d'], ['d', '']],
	["a part that nobody picked is the server's own move", 'bc', ['d'], ['d', '']],
	['a part that has gone moves nothing', 'bc', ['x'], ['c', '']],
])('%s', (_name, picks, answers, ...states) => {
	pick(picks);
	expect(sent('setclientpart')).toHaveLength(picks.length);
	const confirmed: number[] = [];
	opened.map.on('setpart', ({ selectedPart }) => confirmed.push(selectedPart));
	const after = answers.map((part) => {
		layer._onMessage(`setpart: part=${part}`);
		return state();
	});
	expect(after).toEqual(states);
	// An answer fires setpart even where nothing moves, but it isn't echoed to the server as
	// another setclientpart.
	expect(confirmed).toHaveLength(answers.length);
	expect(sent('setclientpart')).toHaveLength(picks.length);
});

// Slides are followed by id, not by place: x in front moves c from index 2 to 3, and c stays in
// view. A selected slide that the old list lacks, such as x in 'abxcd', wins over the pick and
// clears it. A status of view 2 doesn't lead this view, which is number 1.
test.each([
	['the shown slide has another place', 'c', deck('xabcd', 'a'), ['c', 'c']],
	["the server's old slide doesn't take back a pick", 'b', deck('abc', 'a'), ['b', 'b']],
	['nor does an earlier pick', 'bc', deck('abcd', 'b'), ['c', 'bc']],
	['a slide that the server has inserted is shown', 'c', deck('abxcd', 'x'), ['x', '']],
	['a pick of a deleted slide is dropped', 'd', deck('abc', 'c'), ['c', '']],
	["another view's slide isn't ours", 'c', deck('xabcd', 'd', { viewid: 2 }), ['c', 'c']],
	['without a list the old one holds', 'c', deck('abcd', 'a', { parts: undefined }), ['c', 'c']],
])('a status: %s', (_name, picks, status, expected) => {
	pick(picks);
	take(status);
	expect(state()).toEqual(expected);
});

// A drop is played in three steps: _resetDocumentInfo, the socket's _reconnecting flag, then a
// status of the opening form. Without reattached the layer sends its own slide again if that still
// exists. With it the server's slide holds, unless that is a, where the view stood before c was
// picked: then the pick is the newer word.
test.each([
	['goes back to its slide', {}, 'c', ['setclientpart part=c']],
	["takes the server's when its own has gone", { parts: [{ part: 'a' }, { part: 'b' }] }, 'b', []],
	['is where the server has kept it', { reattached: true }, 'b', []],
	['keeps to what was picked last', { reattached: true, selectedpart: 'a' }, 'c', []],
])('after a drop the view %s', (_name, more, shown, messages) => {
	pick('c');
	opened.sent.length = 0;
	layer._resetDocumentInfo();
	Object.assign(app.socket, { _reconnecting: true });
	take(deck('xabcd', 'b', more), statusForm);
	expect([layer.getSelectedPart(), sent('setclientpart')]).toEqual([shown, messages]);
});

test('after a drop, the slide that was picked meanwhile stays in view until the server has heard of it', () => {
	pick('c');
	layer._resetDocumentInfo();
	Object.assign(app.socket, { _reconnecting: true });
	take(deck('abcd', 'a', { reattached: true }), statusForm);
	const answer = (part: string) => {
		layer._onMessage(`setpart: part=${part}`);
		return state();
	};
	// The first a is the old slide, told while c still waits, and is passed over. c ends the pick,
	// so the second a is a move of the server's own.
	expect(['a', 'c', 'a'].map(answer)).toEqual([
		['c', 'c'],
		['c', ''],
		['a', ''],
	]);
});

test('after a drop, a new view of the server has the slides as it says, whatever was on its way', () => {
	const slides = () =>
		app.slidra.partList!.map(({ part, selected }) => (selected ? `[${part}]` : part)).join('');
	for (const index of [2, 3]) opened.map.selectPart(index, 1);
	// Each entry is the old index of the slide that now stands there: [2, 3, 0, 1] turns abcd into
	// cdab. Slide a is selected too, because it was in view before c and d were added.
	layer._takeMove([2, 3, 0, 1], []);
	expect(slides()).toBe('[c][d][a]b');
	// On the page that shows all slides, one was edited in its place.
	app.slidra.previewEditMode = { active: true, part: 1, slideWidth: 9, slideHeight: 9 };
	layer._resetDocumentInfo();
	Object.assign(app.socket, { _reconnecting: true });
	take(deck('abcd', 'a'), statusForm);
	expect([slides(), app.slidra.previewEditMode.active]).toEqual(['abcd', false]);
});

test('slides of another size fit into the window, unless somebody has chosen a zoom', () => {
	const { map } = opened;
	const fitted = map.getZoom();
	// In a frame of 1000 by 600 the flat slide is bound by its width, 1000 / 15840, and the high
	// one by its height, 600 / 15840. The fitting scale thus falls to 0.6 of what it was.
	const high = { width: 8910, height: 15840 };
	take(deck('abcd', 'a', high));
	expect(map.getZoom()).toBeLessThan(fitted);
	take(deck('abcd', 'a'));
	expect(map.getZoom()).toBe(fitted);
	// The layout is told directly, without _fitSlide, so the level noted at the last fit stays
	// behind while the map stands two above it. That difference marks the zoom as chosen.
	app.activeDocument.activeLayout.applyFit(fitted + 2);
	take(deck('abcd', 'a', high));
	expect(map.getZoom()).toBe(fitted + 2);
});

test('a slide that was asked for counts until the answer, or until a drop', () => {
	const { map } = opened;
	vi.spyOn(map, 'isEditMode').mockReturnValue(true);
	for (let i = 0; i < 3; i++) map.insertPage();
	map.fire('commandresult', { commandName: '.vyx:InsertPage', success: true });
	// Four slides and three asked for would be seven. The answer ends the count of one, whose
	// slide would come with a status that this test doesn't send, so six are left.
	expect(map.getNumberOfParts()).toBe(6);
	map.fire('statusindicator', { statusType: 'reconnected' });
	expect(map.getNumberOfParts()).toBe(4);
});

test('slides that are selected together stay so while an older status arrives', () => {
	const selected = () => app.slidra.partList!.flatMap(({ part, selected }) => (selected ? part : []));
	const confirm = (ids: string) =>
		take(
			deck('abcd', 'a', {
				parts: [...'abcd'].map((part) => ({ part, selected: ids.includes(part) ? 1 : 0 })),
			}),
		);
	for (const index of [1, 3]) opened.map.selectPart(index, 1);
	// The 1 adds a slide to the selection; the 2 here takes out slide a, which was in it. Each
	// message carries the whole selection of its moment.
	opened.map.selectPart(0, 2);
	expect(sent('selectparts')).toEqual(['a,b', 'a,b,d', 'b,d'].map((parts) => `selectparts parts=${parts}`));
	// These statuses answer the three messages in turn. The first two still contain a, and
	// applying them as they come would bring it back for a moment.
	for (const ids of ['ab', 'abd', 'bd']) {
		confirm(ids);
		expect(selected()).toEqual(['b', 'd']);
	}
	// The server has changed it by itself.
	confirm('a');
	// No message waits any longer, so a selection that nobody here asked for is taken as it is.
	expect(selected()).toEqual(['a']);
});

test('slides that are moved stay in their new places while older statuses arrive', () => {
	const order = () => app.slidra.partList!.map(({ part }) => part).join('');
	const confirm = (ids: string) =>
		take(deck(ids, 'a', { parts: [...ids].map((part) => ({ part, selected: Number(part === 'a') })) }));
	const sectionsAt = (startIndex: number) => [{ id: 's', name: 'S', startIndex, slideCount: 1 }];
	opened.map.selectPart(0, 1);
	// Slide a walks to the end one place at a time: [1, 0, 2, 3] makes bacd, [0, 2, 1, 3] makes
	// bcad and [0, 1, 3, 2] makes bcda. Each move brings its sections along, whose start goes from
	// 0 to 1 to 2.
	for (let i = 0; i < 3; i++) {
		const places = [0, 1, 2, 3];
		layer._takeMove(places.toSpliced(i, 2, i + 1, i), sectionsAt(i));
	}
	expect([order(), layer.getSelectedPart()]).toEqual(['bcda', 'a']);
	// The first status is from before all moves, the others confirm them one by one. The sections
	// of a move follow its status, hence i - 1, and mustn't replace the newest ones either.
	for (const [i, ids] of ['abcd', 'bacd', 'bcad', 'bcda'].entries()) {
		confirm(ids);
		expect([order(), layer.getSelectedPart()]).toEqual(['bcda', 'a']);
		if (i) layer._takeSections(sectionsAt(i - 1));
		expect(app.slidra.sections).toEqual(sectionsAt(2));
	}
	layer._takeSections([]);
	expect(app.slidra.sections).toEqual([]);
	// The server leaves them where they were.
	layer._takeMove([3, 0, 1, 2], []);
	// Read from bcda, the move just made gives abcd. The status with the old order takes that
	// back.
	confirm('bcda');
	expect(order()).toBe('bcda');
});

test('the same status changes nothing, and one of a new size of the current slide only sizes', () => {
	const told: string[] = [];
	opened.map.on('updateparts scrolllimits scrolllimit invalidateparts', ({ type }) => told.push(type));
	take(deck('abcd', 'a'));
	expect([told, opened.sent]).toEqual([[], []]);
	// Only the second slide is twice as wide, 16000. This shows in fileSize once b is picked, as
	// the size is that of the current slide.
	const partdimensions = [1, 2, 1, 1].map((times) => ({ width: 8000 * times, height: 4000 }));
	take(deck('abcd', 'a', { width: 8000, height: 4000, currentpageresized: true, partdimensions }));
	expect(told).toEqual(['scrolllimit', 'invalidateparts']);
	pick('b');
	expect(app.activeDocument.fileSize.toArray()).toEqual([16000, 4000]);
});

test('small pictures: a few at a time, of what is still there, and again after a change', () => {
	vi.useFakeTimers();
	const { map } = opened;
	vi.spyOn(layer._preview, '_isPreviewVisible').mockReturnValue(true);
	const requests = () => sent('tile').map((line) => previewRequest.read(String(line)).part);
	const answer = (part: string, id: string) => {
		const place = { nviewid: 0, tileposx: 0, tileposy: 0, tilewidth: 15840, tileheight: 8910 };
		layer._onMessage(tile.write({ ...place, part, id, width: 160, height: 90, wid: 5 }), new Uint8Array([1]));
	};
	const shown: unknown[] = [];
	map.on('tilepreview', ({ tile, partIndex }) => shown.push([partIndex, tile.src]));

	take(deck('abcdefg', 'a'));
	// Without fetchThumbnail only the size is worked out: 160 wide gives 160 * 8910 / 15840 = 90
	// high, and no request goes out.
	expect(map.previews.getPreview(0, 0, 160, 160, { fetchThumbnail: false })).toEqual({
		width: 160,
		height: 90,
	});
	expect(requests()).toEqual([]);
	// Seven are wanted, but only four requests are out at once. An answer or a tilegone frees a
	// place for the next in line: e after b's answer, f after c has gone. The first three are
	// asked for with autoUpdate, which counts further down.
	for (let i = 0; i < 7; i++) map.previews.getPreview(i, i, 160, 160, { autoUpdate: i < 3 });
	expect(requests()).toEqual(['a', 'b', 'c', 'd']);
	answer('b', '1');
	expect(shown).toEqual([[1, 'data:image/png;base64,AQ==']]);
	expect(requests()).toHaveLength(5);
	layer._onMessage('tilegone: part=c id=2');
	expect(requests()).toEqual([...'abcdef']);
	for (const [id, part] of [...'abcdefg'].entries()) answer(part, String(id));
	opened.sent.length = 0;

	// The slide in view is renewed with any other.
	for (const part of 'bbd')
		layer.handleInvalidateTilesMsg(`invalidatetiles: part=${part} x=0 y=0 width=9 height=9`);
	// 990 milliseconds aren't enough and 1010 are: changes are gathered for about a second. b
	// changed twice but is asked for once, and d not at all, since it was fetched without
	// autoUpdate.
	vi.advanceTimersByTime(990);
	expect(requests()).toEqual([]);
	vi.advanceTimersByTime(20);
	expect(requests()).toEqual(['a', 'b']);
	// Wanted once more while its answer is out.
	map.previews.getPreview(1, 1, 160, 160);
	expect(requests()).toHaveLength(2);
	// The second wish for b wasn't sent beside the open request. It was kept, and this answer lets
	// it go out.
	answer('b', '1');
	expect(requests()).toEqual(['a', 'b', 'b']);
});

describe('in a stack', () => {
	/** Three slides of which the first two fill more than the window. */
	const sizes = [
		{ width: 10000, height: 5000 },
		{ width: 12000, height: 6000 },
		{ width: 8000, height: 4000 },
	];
	const stack = () => app.activeDocument.activeLayout as ViewLayoutFileBased;

	// Runs after the outer beforeEach, so the layer is already there. Zoom 10 makes 15 twips a
	// pixel, on which the pixel numbers below rest: 5000 twips are 333 pixels, 6000 are 400.
	beforeEach(() => {
		layer._switchToFileBasedView();
		take(deck('abc', 'a', { width: 10000, height: 5000, partdimensions: sizes }));
		stack().applyZoom(10);
		stack().scrollToPart(0);
		layer._pendingPartPicks = [];
		opened.sent.length = 0;
	});
	afterEach(() => {
		// The flag sits on the shared app and isn't tied to the life of one layer.
		app.file.fileBasedView = false;
	});

	test('each slide has its place below the one before it, and tiles of its own', () => {
		// The width is that of the widest slide. The height is 5000 + 6000 + 4000 and three times
		// 300, a gap of 20 pixels for each slide.
		expect(app.activeDocument.fileSize.toArray()).toEqual([12000, 15900]);
		stack().scroll(0, 300);
		// b begins at 5300 twips, 353 pixels, and c at 11600, 773 pixels. Scrolled by 300, a keeps
		// its last 33 pixels, b is whole from 53 on, and c begins at 473, which leaves it 127 of
		// the window's 600 pixels.
		const panes = stack().getPanes();
		expect(panes.map(({ part, area, origin }) => [part, area.min.y, area.max.y, origin[1]])).toEqual([
			['a', 300, 333, -300],
			['b', 0, 400, 53],
			['c', 0, 127, 473],
		]);
		expect(
			new Set(
				stack()
					.getCurrentCoordList()
					.map(({ part }) => part),
			),
		).toEqual(new Set('abc'));
	});

	test('the slide that takes most of the window is selected, and places are counted from its corner', () => {
		stack().scroll(0, 10, true);
		expect([layer._selectedPart, sent('setclientpart')]).toEqual([0, []]);
		// Scrolled by 10, a showed 323 pixels and b 257. At 200 in all, a is down to 133 and b
		// shows its whole 400, so b takes over and the server is told.
		stack().scroll(0, 190, true);
		expect([layer._selectedPart, sent('setclientpart')]).toEqual([1, ['setclientpart part=b']]);
		expect(stack().documentToViewY(new SimplePoint(0, 0))).toBe(353 - 200);
		layer._onMessage('setpart: part=b');
		expect(layer._pendingPartPicks).toEqual([]);
		// The server leads elsewhere.
		layer._onMessage('setpart: part=a');
		expect([layer._selectedPart, stack().scrollProperties.viewY]).toEqual([0, 0]);
	});

	test('a slide stays in sight when others come before it or go', () => {
		stack().scrollToPart(1, true);
		const place = () => [layer.getSelectedPart(), stack().scrollProperties.viewY];
		expect(place()).toEqual(['b', 353]);
		const size = { width: 10000, height: 5000 };
		take(deck('axbc', 'b', { ...size, partdimensions: [sizes[0], sizes[0], ...sizes.slice(1)] }));
		// x is as high as a, so b now begins after two slides and their gaps: 2 * 5300 = 10600
		// twips, or 707 pixels. The view has moved along with it.
		expect(place()).toEqual(['b', 707]);
		take(deck('axc', 'a', { ...size, partdimensions: [sizes[0], sizes[0], sizes[2]] }));
		expect(place()).toEqual(['a', 0]);
	});

	test('a slide that was chosen stays selected until the user scrolls, though another takes more of the window', () => {
		pick('c');
		layer._onMessage('setpart: part=c');
		take(deck('abcd', 'c', { width: 10000, height: 5000 }));
		stack().rebuildSingleWindowView();
		// All slides are 5000 high now, so c begins at 707 pixels, below a window of 600 that
		// stands at the top. Rebuilding the view still doesn't hand the selection to a.
		expect([layer.getSelectedPart(), stack().scrollProperties.viewY]).toEqual(['c', 0]);
	});
});

describe('comments', () => {
	const section = {
		beforePartChange: vi.fn(),
		onPartChange: vi.fn(),
		openNew: vi.fn(),
		// No other comment is in the way.
		slideMarkers: { freePlaceFrom: (place: Pair) => place },
	};

	beforeEach(() => {
		// section is made once for the whole group, so the calls of the row before have to go, or
		// lastCall could be one of theirs.
		vi.clearAllMocks();
		vi.spyOn(app.sectionContainer, 'getSectionWithName').mockReturnValue(section as never);
	});

	// A new comment is a square of 566 around the object's top right corner: 3000 + 4000 - 283 =
	// 6717 and 2000 - 283 = 1717. The object at [0, 100, 200, 500] would put it at -83 and -183,
	// so both are raised to 0. A position and size that are asked for win over the object.
	test.each([
		['at the corner of the view', {}, undefined, [0, 0, 566, 566]],
		['around the corner of the selected object', {}, [3000, 2000, 4000, 500], [6717, 1717, 566, 566]],
		['on the page', {}, [0, 100, 200, 500], [0, 0, 566, 566]],
		[
			'where the user wants it',
			{ position: [1000, 2000], size: [300, 400] },
			[0, 100, 200, 500],
			[1000, 2000, 300, 400],
		],
	])('a new one opens %s', (_name, asked, object, rectangle) => {
		pick('b');
		vi.spyOn(noSelection, 'hasActiveSelection').mockReturnValue(object !== undefined);
		const [x = 0, y = 0, width = 0, height = 0] = object ?? [];
		Object.assign(noSelection, { rectangle: new SimpleRectangle(x, y, width, height) });
		app.activeDocument.activeLayout.viewedRectangle = new SimpleRectangle(0, 0, 9000, 9000);
		layer.newAnnotation({ id: 'new', ...asked } as never);
		const [comment] = section.openNew.mock.lastCall!;
		expect(comment).toMatchObject({ rectangles: [rectangle], part: 'b' });
	});
});

test('slides are sorted into the sections that the engine last told', () => {
	const sections = [{ name: 'Start', startIndex: 0, slideCount: 2 }];
	const log = vi.spyOn(app.console, 'warn');
	// Two entries can't be used: null, and the one without startIndex and slideCount. Each is
	// dropped with a warning, and the good one stays.
	layer._onMessage(`slidesections: ${JSON.stringify([null, ...sections, { name: 'Lost' }])}`);
	expect(app.slidra.sections).toEqual(sections);
	expect(log).toHaveBeenCalledTimes(2);
	// The list can also come as the state of a command, as text inside the JSON. '[{' can't be
	// parsed and ends as an empty list.
	for (const state of [JSON.stringify(sections), '[]', '[{']) {
		layer._onMessage(`statechanged: ${JSON.stringify({ commandName: '.vyx:SlideSections', state })}`);
		expect(app.slidra.sections).toEqual(state.endsWith(']') ? JSON.parse(state) : []);
	}
});

test('on a phone, who reads has all slides in a stack, and who edits has one', () => {
	vi.spyOn(window.mode, 'isDesktop').mockReturnValue(false);
	const type = () => app.activeDocument.activeLayout.type;
	pick('c');
	opened.map.setPermission('readonly');
	expect([type(), layer.getSelectedPart()]).toEqual(['ViewLayoutFileBased', 'c']);
	opened.map.setPermission('edit');
	expect([type(), layer.getSelectedPart()]).toEqual(['ViewLayoutSlidra', 'c']);
	expect(app.activeDocument.fileSize.toArray()).toEqual([15840, 8910]);
});

test('the host hears which slide is shown, and how many there are', () => {
	pick('bb');
	layer._onMessage('setpart: part=b');
	take(deck('abcde', 'b'));
	const told = opened.hostMessages.filter(({ msgId }) => msgId === 'Doc_PartChanged');
	// The first message comes from the opening status in beforeEach, which doesn't clear
	// hostMessages. The second pick of b and its confirmation change neither number, so they tell
	// nothing.
	expect(told.map(({ args }) => args)).toEqual([
		{ Part: 0, Parts: 4 },
		{ Part: 1, Parts: 4 },
		{ Part: 1, Parts: 5 },
	]);
});

test('the view that the user left comes back, and each change of it is remembered', () => {
	opened.map.setPermission('edit');
	app.slidra.savedViewMode = 'notes';
	const enter = (context: string) => layer._onMessage(`context: app ${context}`);
	enter('DrawPage');
	// The first context brings out the saved mode, so the notes are asked for by command. The
	// NotesPage that follows is the result of that command and not a choice, hence no
	// updateviewmode.
	expect(sent('vyx')).toEqual(['vyx .vyx:NotesMode']);
	enter('NotesPage');
	expect([app.slidra.notesMode, app.activeDocument.activeModes, sent('updateviewmode')]).toEqual([
		true,
		[2],
		[],
	]);
	enter('MasterPage');
	enter('Shape');
	// 'Shape' names no view mode: the master view holds, and no second status is asked for.
	expect([layer.isMasterView(), opened.sent.filter((line) => line === 'status')]).toEqual([true, ['status']]);
	enter('DrawPage');
	expect(sent('updateviewmode')).toEqual(['updateviewmode mode=master', 'updateviewmode mode=normal']);
	expect([layer.isMasterView(), app.activeDocument.activeModes]).toEqual([false, [0]]);

	// The server's new view is back at the slides, which nobody chose.
	enter('NotesPage');
	opened.sent.length = 0;
	layer._resetDocumentInfo();
	Object.assign(app.socket, { _reconnecting: true });
	take(deck('abcd', 'a'), statusForm);
	// The drop has put the last mode back as the saved one, so this counts as a first context
	// again and the command goes out anew.
	enter('DrawPage');
	enter('NotesPage');
	expect([sent('vyx'), sent('updateviewmode')]).toEqual([['vyx .vyx:NotesMode'], []]);
});

test('who only reads stays with the slides, where the master page was left', () => {
	opened.map.setPermission('readonly');
	app.slidra.savedViewMode = 'master';
	for (const context of ['DrawPage', 'NotesPage']) layer._onMessage(`context: app ${context}`);
	// Without the right to edit, the saved master mode is passed over and the slides count as the
	// mode last reported. NotesPage is then a real change, and the server is told.
	expect([sent('vyx'), sent('updateviewmode')]).toEqual([[], ['updateviewmode mode=notes']]);
});
