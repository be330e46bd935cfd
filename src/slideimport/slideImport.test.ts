/*
 * Plays the server for the whole slide import: the tests announce sources and answer requests by
 * events on the map, and check the lines in `sent`, the `notices` and the state of pane and
 * session. The usual path is a source that becomes available and is subscribed to, connects, is
 * asked for its slides and sections, and later writes the wanted slides to a file, whose name goes
 * out again in `insertslides` or `updateslidelinks`. Export answers are matched to requests by
 * their order, so the sequence of calls within a test matters.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { addTestLayer, createTestMap, type TestMap } from '../../test/testMap';
import { LayoutingService } from '../app/LayoutingService';
import { app } from '../core/app';
import type { DocumentView } from '../map/DocumentView';
import { LinkUpdate } from '../map/parts/LinkUpdate';
import { insertSlides } from '../protocol/slides/inserts';
import { type SlideLinkEntry, updateSlideLinks } from '../protocol/slides/links';
import type { RemoteLinkEntry } from '../protocol/slides/sources';
import { startSlideImport } from './feature';
import type { SlideImportPane } from './pane/SlideImportPane';
import { VectorThumbnail } from './sources/VectorThumbnail';

const LINK = 'other deck.odp';
/**
 * Asks for the whole file as it stands; with ` slides=` and part names behind it, just for those
 * slides.
 */
const ASKS_FOR_PAGES = 'remotedoc other%20deck.odp exportslides';

let map: DocumentView;
let sent: TestMap['sent'];
let notices: string[];
let pane: SlideImportPane;

beforeEach(() => {
	({ map, sent, notices } = createTestMap());
	document.body.insertAdjacentHTML(
		'beforeend',
		'<div id="slide-import-dock-wrapper"><div id="slide-import-panel"></div></div>',
	);
	app.layoutingService = new LayoutingService();
	addTestLayer(map, {
		recalculateZoomOnResize() {},
		_docType: 'presentation',
		_selectedPart: 0,
		// Looks the list up at each call, so slides that `showSlides` puts in later count at once.
		getPartFromIndex: (index: number) => app.slidra.partList?.[index]?.part ?? '',
	});
	vi.spyOn(map, 'getDocType').mockReturnValue('presentation');
	vi.spyOn(map, 'isEditMode').mockReturnValue(true);
	vi.spyOn(map, 'getCurrentPartNumber').mockReturnValue(0);
	showSlides('A', 'B', 'C');
	startSlideImport();
	pane = map.slideImportPane!;
});

afterEach(() => {
	vi.restoreAllMocks();
});

function showSlides(...parts: string[]): void {
	app.slidra.partList = parts.map((part) => ({ part, visible: 1, selected: 0 }));
}

function tellSources(state: RemoteLinkEntry['state'], more: RemoteLinkEntry = {}): void {
	// The second entry has no link, and `openSource` checks that it doesn't become a source.
	app.remoteLinks = [{ persistentLink: LINK, name: 'Other', state, ...more }, { name: 'Nowhere' }];
	map.fire('remotelinks');
}

const answer = (textMsg: string, imgBytes?: Uint8Array, source = LINK) =>
	map.fire('remotedoccommandresult', { source, textMsg, imgBytes });

const info = (...parts: string[]) =>
	answer(
		`presentationinfo: ${JSON.stringify({ docWidth: 1600, docHeight: 900, slides: parts.map((part) => ({ part })) })}`,
	);

const lastLine = () => String(sent.at(-1));

/** With the slides p0 to p3, of which the first two are a section. */
function openSource(): void {
	// An available source has to be subscribed to first; its slides are asked for once it is
	// connected.
	tellSources('available');
	pane.open();
	expect(sent).toEqual(['remotelink subscribe other%20deck.odp']);
	tellSources('connected');
	expect(sent.slice(1)).toEqual([
		'remotedoc other%20deck.odp getpresentationinfo',
		'remotedoc other%20deck.odp getslidesections',
	]);
	info('p0', 'p1', 'p2', 'p3');
	answer('slidesections: [{"name":"Start","id":"s1","startIndex":0,"slideCount":2}]');
	expect(pane.sources).toHaveLength(1);
	expect(pane.session.state).toBe('ready');
}

test('picked slides go behind the slide that was shown, wherever it is by then', async () => {
	openSource();
	const { session } = pane;
	const inserted = vi.fn();
	app.events.on('slideimport:inserted', ({ detail }) => inserted(detail.count));
	session.setLinkToSource(true);
	session.setSelection([1, 0]);
	// The file for linked slides, which are updated meanwhile, isn't the one for this insert.
	map.slideLinks!.take([linkOf('C')]);
	LinkUpdate.updateAll(map);
	session.insertSelected();
	// The update has asked first and the insert has to wait: the last line is still the request
	// for the whole file.
	expect(lastLine()).toBe(ASKS_FOR_PAGES);
	// A new slide in front moves A from index 0 to 1, which is where `after` has to point when the
	// insert goes out.
	showSlides('New', 'A', 'B', 'C');
	answer('exportslides: {"file":"all"}');
	await expect.poll(() => lastLine()).toMatch(/^updateslidelinks /);
	expect(sent.at(-2)).toBe(`${ASKS_FOR_PAGES} slides=p0,p1`);
	answer('exportslides: {"file":"two"}');
	await expect.poll(() => lastLine()).toMatch(/^insertslides /);
	const section = { name: 'Start', id: 's1', startIndex: 0, slideCount: 2 };
	expect(insertSlides.read(lastLine())).toMatchObject({ file: 'two', after: 1, link: true, section });
	session.insertSelected();
	expect(notices).toHaveLength(1);

	// News about a file that isn't the one being inserted must not end this insert.
	session.onImportMessage({ message: { status: 'inserted', file: 'older', count: 9 } });
	expect(session.state).toBe('inserting');
	session.onImportMessage({ message: { status: 'inserted', file: 'two', count: 2 } });
	expect([session.state, session.selection.size, session.pendingInserts]).toEqual(['ready', 0, 0]);
	expect(inserted.mock.calls).toEqual([[2]]);
});

test.each<[string, () => unknown]>([
	['its source breaks off', () => tellSources('disconnected')],
	['its source is gone', () => tellSources('missing')],
	['the source writes nothing', () => answer('exportslides: {}')],
	['the answer is damaged', () => answer('exportslides: {"file')],
])('an insert says so when %s, and changes nothing', async (_name, fail) => {
	openSource();
	const { session } = pane;
	session.selectOnly(2);
	session.insertSelected();
	// The failure comes between the request for the file and its use, so no `insertslides` may
	// have gone out.
	fail();
	const shown = () => document.querySelector('.slide-import [role=alert]')?.textContent;
	await expect.poll(() => shown()).toContain('Nothing was inserted');
	expect(session.state).not.toBe('inserting');
	expect(sent.filter((line) => String(line).startsWith('insertslides'))).toEqual([]);
});

test('an insert that the server refuses ends, and can be tried again', async () => {
	openSource();
	const { session } = pane;
	// A drop brings its own slides and place, without a selection. Slide 3 lies outside the
	// section Start, hence `section: null`.
	app.events.fire('slideimport:dropinsert', { pos: -1, slides: [3] });
	answer('exportslides: {"file":"f"}');
	await expect.poll(() => insertSlides.read(lastLine())).toMatchObject({ after: -1, section: null });
	session.onImportMessage({ message: { status: 'failed', file: 'f' } });
	expect([session.state, session.pendingInserts]).toEqual(['ready', 0]);
	// Asks for the same slide p3 again, though nothing was picked.
	session.error!.retry!();
	expect(lastLine()).toBe(`${ASKS_FOR_PAGES} slides=p3`);
});

test('who looks at another source during an insert can take slides of that one next', async () => {
	openSource();
	const { session } = pane;
	session.selectOnly(0);
	session.insertSelected();
	app.remoteLinks = [...app.remoteLinks!, { persistentLink: 'third', state: 'connected' }];
	map.fire('remotelinks');
	// Makes 'third' the active source while the file of the first is still awaited; the insert
	// must go on with the answer from the first.
	pane.expandSource(pane.findSource('third')!);
	answer('presentationinfo: {"docWidth":1600,"docHeight":900,"slides":[{"part":"t"}]}', undefined, 'third');
	expect(session.state).toBe('inserting');
	answer('exportslides: {"file":"f"}');
	await expect.poll(() => lastLine()).toMatch(/^insertslides /);
	session.onImportMessage({ message: { status: 'inserted', file: 'f', count: 1 } });
	expect(session.state).toBe('ready');
});

test('what a source was asked when the line dropped is asked again', () => {
	const ask = [
		'remotedoc other%20deck.odp getpresentationinfo',
		'remotedoc other%20deck.odp getslidesections',
	];
	tellSources('connected');
	pane.open();
	expect(sent).toEqual(ask);
	map.fire('statusindicator', { statusType: 'reconnected' });
	expect(sent).toEqual([...ask, ...ask]);
	info('p0', 'p1');
	// The two slides bring two more lines after the four questions. The next cut repeats these two
	// as well, behind both questions.
	expect(sent).toHaveLength(6);
	map.fire('statusindicator', { statusType: 'reconnected' });
	expect(sent.slice(6)).toEqual([...ask, ...sent.slice(4, 6)]);
	pane.session.selectOnly(1);
	pane.session.insertSelected();
	const wish = `${ASKS_FOR_PAGES} slides=p1`;
	map.fire('statusindicator', { statusType: 'reconnected' });
	expect(sent.filter((line) => line === wish)).toHaveLength(2);
	// Without a cut the answer is on its way. A second one would be taken for that to the next question.
	vi.spyOn(app.console, 'error').mockReturnValue();
	map.fire('docloaded', { status: true });
	expect(sent.filter((line) => line === wish)).toHaveLength(2);
});

test('picks follow their slides, and each source keeps its own', () => {
	openSource();
	pane.session.setSelection([1, 3]);
	const saved = { lastModifiedTime: '2025-01-31T10:00:00Z' };
	// Five minutes between the two times make the source outdated, while its four slides stay
	// until new ones are read.
	tellSources('connected', saved);
	tellSources('connected', { lastModifiedTime: '2025-01-31T10:05:00Z' });
	expect(pane.activeSource()).toMatchObject({ outdated: true, slides: { length: 4 } });
	// p3 moves from index 3 to 0 and p1 is gone, so the picks 1 and 3 become just 0.
	info('p3', 'p0', 'p2');
	expect([...pane.session.selection]).toEqual([0]);
	answer('presentationinfo: {"slides":[null]}');
	expect(pane.activeSource()!.slideParts).toEqual(['p3', 'p0', 'p2']);

	app.remoteLinks = [...app.remoteLinks!, { persistentLink: 'third', state: 'connected' }];
	map.fire('remotelinks');
	pane.expandSource(pane.findSource('third')!);
	expect(pane.session.selection.size).toBe(0);
	pane.activate(pane.findSource(LINK)!);
	expect([...pane.session.selection]).toEqual([0]);
	tellSources('idle');
	expect([pane.activeKey, pane.session.state]).toEqual(['', 'closed']);
});

/**
 * A link whose original has changed, h1 against h2; `more` is spread last and so overrides.
 */
const linkOf = (id: string, more: Partial<SlideLinkEntry> = {}): SlideLinkEntry => ({
	...{ id, unit: 'slide', source: LINK, sourceId: '', sourceHash: 'h1', currentHash: 'h2' },
	...{ lastModifiedTime: '', name: '', slides: [], ...more },
});

test('linked slides are updated one request after the other, whatever becomes of the first', async () => {
	const links = map.slideLinks!;
	tellSources('idle');
	links.take([
		linkOf('A'),
		linkOf('B'),
		linkOf('P', { unit: 'presentation', slides: ['C'], source: 'gone' }),
	]);
	// C has no link of its own, so its state is empty; `linksOf` still finds P, which covers it.
	expect(['A', 'P', 'C'].map((id) => links.getLinkState(id))).toEqual(['outdated', 'broken', '']);
	expect(links.linksOf('C').map(({ id }) => id)).toEqual(['P']);
	for (const id of ['P', 'A', 'B']) links.update(id);
	// P fails at once, since no source 'gone' is listed, and doesn't hold up A and B.
	expect(notices).toEqual(['gone, to which slides are linked, cannot be found.']);
	expect(sent).toEqual(['remotelink subscribe other%20deck.odp']);
	tellSources('connected');
	answer('exportslides: {"file":"f1"}');
	await expect.poll(() => updateSlideLinks.read(lastLine())).toMatchObject({ file: 'f1', ids: ['A'] });
	links.onUpdated({ message: { status: 'failed', file: 'f1' } });
	expect(notices.at(-1)).toContain('could not be updated');
	answer('exportslides: {"file":"f2"}');
	await expect.poll(() => updateSlideLinks.read(lastLine())).toMatchObject({ file: 'f2', ids: ['B'] });
	// The server names A and B, but this request was for B alone, so the notice counts 1 link.
	links.onUpdated({ message: { status: 'updated', file: 'f2', count: 0, notUpdated: ['A', 'B'] } });
	expect(notices.at(-1)).toBe('Nothing to update from Other. 1 link was not updated: its original is gone.');
});

test('without a hash, the times of the file say what is outdated', () => {
	const links = map.slideLinks!;
	// With null for the hash the times are compared: 10:00:05 is later than 10:00:00, so A is
	// outdated.
	const read = { currentHash: null, lastModifiedTime: '2025-01-31T10:00:00Z' };
	links.take([
		linkOf('A', read),
		linkOf('B', { ...read, lastModifiedTime: '' }),
		linkOf('C', { currentHash: '' }),
	]);
	tellSources('available', { lastModifiedTime: '2025-01-31T10:00:05Z' });
	expect(['A', 'B', 'C'].map((id) => links.getLinkState(id))).toEqual(['outdated', 'connected', 'broken']);
	expect([links.countSlidesFrom(LINK), links.countOutdatedSlidesFrom(LINK)]).toEqual([3, 1]);
});

test('small pictures go to their slides, unless these have moved meanwhile', async () => {
	app.dpiScale = 1.25;
	openSource();
	const source = pane.activeSource()!;
	// The height follows the page: 200 * 900 / 1600 is 112.5, rounded to 113.
	expect(lastLine()).toContain('part=p3 mode=0 width=200 height=113 ');
	const canvas = new OffscreenCanvas(200, 113);
	canvas.getContext('2d')!.fillRect(0, 0, 9, 9);
	const png = new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer());
	// Without its first byte this is no PNG. Index 1 gets its picture from the later answer with
	// id 4.
	answer('tile: id=1', png.subarray(1));
	answer('tile: id=4', png);
	await expect.poll(() => [...source.thumbnails.keys()]).toEqual([1]);
	answer('tile: id=0', png);
	answer('zstdvectorthumbnail: id=2', packed({ width: 1600, height: 900, objects: [] }));
	answer('zstdvectorthumbnail: id=3', packed({ width: 1600, height: 900, objects: [] }));
	// p1 and p0 change places and p3 goes before the pictures are awaited. p2 is still at index 2
	// and gets its picture, while nothing may land at 0 or 3.
	info('p1', 'p0', 'p2');
	await expect.poll(() => source.thumbnails.get(2)?.picture.width).toBe(200);
	expect([...source.thumbnails.keys()]).toEqual([1, 2]);
	// `restoreAllMocks` undoes spies, not a plain assignment, and later tests share `app`.
	app.dpiScale = 1;
});

test('a slide is drawn from its objects, without those that are damaged', async () => {
	// Stands last in the list, behind a group with a number for its children and a null; its red
	// still has to reach the middle of the 16 by 9 picture.
	const page = { id: 1, kind: 'page', primitives: [{ type: 'backgroundColor', color: '#FF0000' }] };
	const damaged = { address: 'data:image/png;base64,AAAA' };
	const slide = await VectorThumbnail.decode(
		packed({
			...{ width: 1600, height: 900 },
			pictures: [{ checksum: 1, ...damaged }],
			fonts: [{ fontId: 'f1', ...damaged }],
			objects: [{ id: 2, primitives: [{ type: 'group', children: 1 }] }, null, page],
		}),
	);
	const canvas = await VectorThumbnail.draw(slide!, 16, 9);
	expect([...canvas!.getContext('2d')!.getImageData(8, 4, 1, 1).data]).toEqual([255, 0, 0, 255]);
	// Bytes that aren't a frame give undefined instead of a rejected promise.
	expect(await VectorThumbnail.decode(new Uint8Array([1, 2, 3]))).toBeUndefined();
});

/** A Zstandard frame of one block that isn't compressed. */
function packed(slide: object): Uint8Array {
	const content = new TextEncoder().encode(JSON.stringify(slide));
	const { length } = content;
	// Header of the block: the length from bit 3 up, type 0 for raw below it, and the lowest bit
	// marks the last block. 50 bytes give 401, written as 145, 1, 0. Just two of its three bytes
	// are filled, so the JSON has to stay below 8192 bytes.
	const block = (length << 3) | 1;
	const size = [length & 255, length >> 8, 0, 0];
	return new Uint8Array([0x28, 0xb5, 0x2f, 0xfd, 0xa0, ...size, block & 255, block >> 8, 0, ...content]);
}
