/*
 * Drives a real FileInserter on a test map and watches what leaves it. Map events go in; forms
 * posted to a stubbed fetch, messages in `editor.sent` and the texts of error events come out.
 * Firing "childid" plays the engine's go-ahead: an insert made before it only sends "getchildid"
 * and waits, while one made after it starts at once. Whether a test fires it before or after
 * inserting therefore decides which messages it must expect.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createTestMap, type TestMap } from '../../../test/testMap';
import type { DocumentView } from '../DocumentView';
import type { MapEvents } from '../events';
import { FileInserter } from './FileInserter';

const png = new File(['PNG'], 'a b.png', { type: 'image/png' });

let editor: TestMap;
let map: DocumentView;
let errors: (string | undefined)[];
/** What was posted, and the server's answers in turn; it names files "1", "2" and so on. */
let posted: FormData[];
const answers: (() => Response | Promise<Response>)[] = [];

beforeEach(() => {
	editor = createTestMap({ fileInserter: true, doc: 'notes.txt', docParams: { access_token: 'secret' } });
	map = editor.map;
	// The picker looks its input up once, when it starts to listen, so the element has to be in
	// the page before the handler is added.
	document.body.insertAdjacentHTML('beforeend', '<input type="file" id="filepicker">');
	map.addHandler('fileInserter', FileInserter);
	map.setPermission('edit');
	errors = [];
	map.on('error', ({ msg, critical }) => errors.push(critical === false ? msg : 'critical'));
	posted = [];
	answers.length = 0;
	vi.spyOn(window, 'fetch').mockImplementation(async (address, options) => {
		// The pattern ends at "insertfile": the token goes along as a form field, not in the
		// address.
		expect(String(address)).toMatch(/\/vexa\/notes\.txt\/insertfile$/);
		// `push` returns the new length, so the first post is number 1 and, unless an answer is
		// queued, its file is named "1".
		const number = posted.push(options?.body as FormData);
		return answers.shift()?.() ?? new Response(String(number));
	});
});
afterEach(() => {
	vi.restoreAllMocks();
	// Restoring mocks doesn't undo plain assignments, and a flag left set would send later uploads
	// to the app instead of to fetch.
	window.ThisIsAnApp = window.postMobileMessage = undefined;
});

/** Chooses a file in the page's input. */
function choose(file: File): void {
	const input = document.getElementById('filepicker') as HTMLInputElement;
	// An input takes only a FileList, which a DataTransfer can supply. Setting it fires no event,
	// hence the dispatch below.
	const files = new DataTransfer();
	files.items.add(file);
	input.files = files.files;
	input.dispatchEvent(new Event('change'));
}

test('what the user inserts is uploaded, and the engine hears what it is for', async () => {
	const { sent } = editor;
	map.fire('comparedocuments', { file: png });
	map.fire('insertmultimedia', { file: png });
	map.fire('videoposter', { file: png, id: 'v1' });
	map.fire('selectbackground', { file: { filename: 'x.png', url: 'http://host/x' } });
	map.fire('inserturl', { url: 'http://host/y z', urltype: 'graphicurl' });
	expect(sent.splice(0)).toEqual(Array(5).fill('getchildid'));

	// One "childid" releases the whole queue, not just one item.
	map.fire('childid', { id: '5' });
	await expect.poll(() => sent).toHaveLength(5);
	// Uploads run side by side, so neither their numbers nor their order is fixed. The PNG sent as
	// multimedia comes out as "graphic" because its type starts with "image/".
	expect(sent.map((line) => String(line).replace(/name=\d/, 'name=staged')).sort()).toEqual([
		'insertfile name=http%3A%2F%2Fhost%2Fy%20z type=graphicurl',
		'insertfile name=staged type=comparedocuments',
		'insertfile name=staged type=graphic',
		'insertfile name=staged type=selectbackground',
		'videoposter name=staged id=v1',
	]);
	// Five inserts make four posts, as the plain address is left to the server. The host's file is
	// posted as an address and a name.
	expect(posted.map((form) => [...form.keys()].join()).sort()).toEqual([
		...Array(3).fill('access_token,file'),
		'access_token,url,filename',
	]);
});

test('nothing goes into a document that is only read', () => {
	map.setPermission('readonly');
	editor.sent.length = 0;
	const hint = vi.fn();
	map.uiManager.showViewModeAttention = hint;
	map.fire('insertgraphic', { file: png });
	map.fire('inserturl', { url: 'http://host/x', urltype: 'graphicurl' });
	expect([editor.sent, hint.mock.calls.length]).toEqual([[], 2]);
});

// The last column counts posts: an empty file fails `checkFile` before any request, so its status
// 200 is never used.
test.each<[string, File, number, string, number]>([
	['too large for the server', png, 413, 'Uploading file to server failed, the file is too large.', 1],
	['refused', png, 500, 'Uploading file to server failed with status: 500', 1],
	['no picture', png, 415, 'This kind of file cannot be inserted.', 1],
	[
		'empty',
		new File([], '', { type: 'image/gif' }),
		200,
		'The file of type: image/gif cannot be uploaded to server since the file is empty',
		0,
	],
])('a file that is %s is not inserted, and the user learns why', async (_, file, status, text, posts) => {
	answers.push(() => new Response('', { status }));
	map.fire('childid', { id: '1' });
	map.fire('insertgraphic', { file });
	await expect.poll(() => errors).toEqual([text]);
	expect(posted).toHaveLength(posts);
	expect(editor.sent).toEqual([]);
});

test('the notice stays until the last of several uploads has ended', async () => {
	const shown: string[] = [];
	vi.spyOn(map, 'showBusy').mockImplementation((label) => shown.push(label));
	vi.spyOn(map, 'hideBusy').mockImplementation(() => {
		shown.length = 0;
		map.fire('hidebusy');
	});
	const ends: ((answer: Response) => void)[] = [];
	// Each answer stays open until the test calls its resolver, so the second upload can end
	// first.
	for (let i = 0; i < 2; i++) answers.push(() => new Promise((resolve) => ends.push(resolve)));
	map.fire('insertgraphic', { file: png });
	map.fire('insertgraphic', { file: png });
	map.fire('childid', { id: '1' });
	await expect.poll(() => ends).toHaveLength(2);
	ends[1](new Response('second'));
	await expect.poll(() => editor.sent).toContain('insertfile name=second type=graphic');
	// As any command's result does.
	map.hideBusy();
	// One upload is still counted, so "hidebusy" brings the notice back, but only in a microtask;
	// hence the poll.
	await expect.poll(() => shown).toEqual(['Uploading...']);
	ends[0](new Response('first'));
	await expect.poll(() => editor.sent).toContain('insertfile name=first type=graphic');
	await expect.poll(() => shown).toEqual([]);
});

test('each file answers the request that it was chosen for', async () => {
	const { sent } = editor;
	const ask = (request: MapEvents['filepicker']) => map.fire('filepicker', request);
	ask({ id: 'a', filters: ['*.*', '*.png; *.jpg'] });
	expect((document.getElementById('filepicker') as HTMLInputElement).accept).toBe('.png,.jpg');
	ask({ id: 'b' });
	expect(sent.splice(0)).toEqual(['filepickerresult id=a']);
	choose(png);
	ask({ id: 'c' });
	document.getElementById('filepicker')!.dispatchEvent(new Event('cancel'));
	// "b" left the picker when its file was chosen, so opening "c" didn't decline it. It waits for
	// "childid", whereas a refusal goes out at once.
	expect(sent.splice(0)).toEqual(['getchildid', 'filepickerresult id=c']);
	map.fire('childid', { id: '1' });
	await expect.poll(() => sent).toEqual(['filepickerresult id=b name=1']);
});

test('a native app gets the file itself', async () => {
	const toApp: string[] = [];
	window.ThisIsAnApp = true;
	window.postMobileMessage = (message) => toApp.push(message);
	map.fire('childid', { id: '1' });
	map.fire('insertgraphic', { file: png });
	map.fire('insertgraphic', { file: png });
	map.fire('filepicker', { id: 'a' });
	choose(png);
	await expect.poll(() => toApp).toHaveLength(3);
	const names = toApp.map((message) => /name=(\S+)/.exec(message)![1]);
	// With the clock at 1000 for all three, the names start with 1000, 1001 and 1002.
	expect(new Set(names).size).toBe(3);
	expect(toApp).toContain(`insertfile name=${names[0]} type=graphic data=UE5H`);
	expect(toApp.find((message) => message.includes('filepicker'))).toMatch(
		/^insertfile name=\d+-a%20b\.png type=filepicker data=UE5H id=a$/,
	);
	expect([posted, editor.sent]).toEqual([[], []]);
});
