/*
 * Checks what shows receive, from the list of slides to the painted layers and the steps of a
 * presenter whom others follow. Before each test a new server starts with both decks, and `client`
 * opens the first; a test that needs the other deck puts its own client in that variable, which
 * askForSlides then uses. Requests go out as messages and the answers are read in the order in
 * which they come. The test of the master page's video needs no connection and works on documents
 * directly.
 */
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type FollowStep, slideShowFollow } from '../../../src/protocol/slides/following';
import {
	getPresentationInfo,
	getSlide,
	type LayerOfTarget,
	presentationInfo,
	slideLayer,
	slideRenderingComplete,
} from '../../../src/protocol/slides/show';
import { TestClient } from '../../TestClient';
import { TestServer } from '../../TestServer';
import { characterFor } from '../../text/pictures/pictures';
import { SlidesDocument } from '../SlidesDocument';
import { presentationOf } from './presentation';

/** A GIF of one pixel. */
const GIF = 'data:image/gif;base64,R0lGODlhAQABAIAAAP8AAAAAACwAAAAAAQABAAACAkQBADs=';
/**
 * The transform holds width, two skews, height, x and y, in the order in which placeOf takes it
 * apart.
 */
const picture = (id: number, transform: number[]) =>
	JSON.stringify({ id, kind: 'picture', transform, picture: { file: GIF } });

/**
 * Four slides: one with a footer, a hidden one without the master page, one with an upright and a
 * turned GIF, and an empty one. Being hidden and hiding the master page are separate settings.
 */
const DECK = `--- footer=The%20harbour
# One
--- hidden master=hidden
# Left out
---
# Two
--- objects
{"id":2,"kind":"text"}
${picture(3, [1500, 0, 0, 1500, 300, 600])}
${picture(4, [0, 1500, -1500, 0, 3000, 600])}
---
`;

/**
 * The id sets the place, so that squares lie side by side: 3 begins at 4800, 5 at 8000 and 7 at
 * 11200.
 */
const square = (id: number, more: object) =>
	JSON.stringify({ id, kind: 'shape', transform: [1600, 0, 0, 1600, 1600 * id, 1600], ...more });

/**
 * Three kinds of targets: single paragraphs, a group whose children 5 and 6 move with it, and a
 * lone shape. Square 3 has no effect and lies between them, so it has to come on a layer of its
 * own.
 */
const MOVING = `--- animation=fly
# One &lt;b>
a
b
--- objects
{"id":2,"kind":"text"}
${square(3, { fill: { color: '#ff0000' } })}
{"id":4,"kind":"group"}
${square(5, { parent: 4, line: { color: '#0000ff' }, text: { paragraphs: ['Five'] } })}
${square(6, { parent: 4 })}
${square(7, { fill: { color: '#00ff00' }, link: 'https://a.example/' })}
--- effects
{"object":4,"kind":"spin"}
{"object":7,"kind":"color"}
`;

let server: TestServer;
let client: TestClient;

beforeEach(async () => {
	server = await TestServer.start({ 'deck.slides': DECK, 'moving.slides': MOVING });
	client = await TestClient.open(server.address, 'samples/deck.slides');
});

afterEach(() => server.end());

async function askForSlides() {
	client.send(getPresentationInfo);
	return (await client.next(presentationInfo)).slides;
}

test('shows hear of all slides, which of them follow each other, and which pictures move', async () => {
	const slides = await askForSlides();
	const [one, left, two, empty] = slides;
	// The hidden slide has a successor as well, for shows that are on it.
	expect(slides.map(({ next }) => next)).toEqual([two.hash, two.hash, empty.hash, undefined]);
	expect(slides.map((slide) => slide.empty)).toEqual([false, false, false, true]);
	expect([one, left].map((slide) => [slide.hidden, slide.masterPageObjectsVisibility])).toEqual([
		[false, true],
		[true, false],
	]);
	// The turned one stays as it is.
	expect(two.gifs).toEqual([
		expect.objectContaining({ id: 3, x: 300, y: 600, width: 1500, height: 1500, url: expect.any(String) }),
	]);
	// The address is a path on the server, which has to answer with the picture itself.
	const gif = await fetch(server.address + two.gifs![0].url);
	expect(gif.headers.get('content-type')).toBe('image/gif');
});

test('a slide comes without what others have brought, and one that is gone comes to an end too', async () => {
	const slides = await askForSlides();
	// Gives a line for each layer and, as the last item, whether the slide succeeded. Without a
	// GIF the joined line ends in a space, which trim takes away.
	const layers = async (hash: string, renderBackground: number, renderMasterPage: number) => {
		const size = { width: 160, height: 90, devicePixelRatio: 1, compressedLayers: 0 };
		client.send(getSlide.write({ hash, part: hash, ...size, renderBackground, renderMasterPage }));
		const found: string[] = [];
		for (;;) {
			// Waits for either message, since a slide that fails sends no layer before its end.
			const { line } = await client.nextRaw(slideLayer.prefix, slideRenderingComplete.prefix);
			if (line.startsWith(slideRenderingComplete.prefix)) {
				return [...found, slideRenderingComplete.read(line).success];
			}
			const { group, type, index, gifId } = slideLayer.read(line);
			found.push([group, type, index, gifId].join(' ').trim());
		}
	};
	const [one, left, two] = slides.map(({ hash }) => hash);
	// The placeholder is there because some slide of the deck has a footer; the footer's own
	// picture comes separately, as TextFields.
	expect(await layers(one, 1, 1)).toEqual([
		'Background bitmap 0',
		'TextFields bitmap 0',
		'MasterPage bitmap 0',
		'MasterPage placeholder 1',
		'DrawPage bitmap 0',
		true,
	]);
	// The GIF splits the objects in three: the text below it, the GIF with its id 3, and the
	// turned picture, which is painted like any other object.
	expect(await layers(two, 0, 0)).toEqual([
		'DrawPage bitmap 0',
		'DrawPage bitmap 1 3',
		'DrawPage bitmap 2',
		true,
	]);
	// The master page was asked for, but the slide hides it. A layer for the objects comes even if
	// they show nothing.
	expect(await layers(left, 0, 1)).toEqual(['DrawPage bitmap 0', true]);
	expect(await layers('gone', 1, 1)).toEqual([false]);
});

test('what effects move comes alone, in its place among the rest', async () => {
	client = await TestClient.open(server.address, 'samples/moving.slides');
	const [{ hash, a11y, interactions }] = await askForSlides();
	expect([a11y, interactions]).toEqual([
		'<h1>One &#60;b&#62;</h1><li>a</li><li>b</li><li>Five</li>',
		[{ id: '7', x: 11200, y: 1600, width: 1600, height: 1600, link: 'https://a.example/' }],
	]);
	const size = { width: 99, height: 56, devicePixelRatio: 1, compressedLayers: 0 };
	client.send(getSlide.write({ hash, part: hash, ...size, renderBackground: 0, renderMasterPage: 0 }));
	const layers: unknown[] = [];
	// Six layers are expected, and the message of the end is left unread.
	for (let i = 0; i < 6; i++) {
		const { line, payload } = await client.nextRaw(slideLayer.prefix);
		const { type, index, content } = slideLayer.read(line);
		const { hash: target, bounds, colors } = content as Partial<LayerOfTarget>;
		const context = createCanvas(99, 56).getContext('2d');
		context.drawImage(await loadImage(payload!), 0, 0);
		// One row of pixels through the squares, each about ten pixels wide at this size. Square 3
		// is looked for at pixel 35 and square 7 at 75, by the fourth byte, the opacity.
		const { data } = context.getImageData(0, 15, 99, 1);
		const seen = [3, 7].filter((id) => data[(10 * id + 5) * 4 + 3]);
		layers.push([index, type, target, colors, bounds?.x, seen]);
	}
	const text = { fontColor: expect.stringMatching(/^#/) };
	// The title is paragraph 0 and stays on the first layer, while 2_1 and 2_2 are the two below
	// it. The group begins at 7970, a little left of its square at 8000, which has a line; square
	// 7 has only a fill and begins exactly at 11200.
	expect(layers).toEqual([
		[0, 'bitmap', undefined, undefined, undefined, []],
		[1, 'animated', '2_1', text, 900, []],
		[2, 'animated', '2_2', text, 900, []],
		[3, 'bitmap', undefined, undefined, undefined, [3]],
		[4, 'animated', '4', text, 7970, []],
		[5, 'animated', '7', { fillColor: '#00ff00' }, 11200, [7]],
	]);
});

test('a video plays behind all slides that have no background of their own, until that is undone', () => {
	const deck = new SlidesDocument('presentation', 'deck.slides', DECK, () => 1);
	const videosOf = (document: SlidesDocument) =>
		presentationOf(document).slides.map(({ masterVideos }) => masterVideos?.map(({ loop }) => loop));
	// Stands for one step of editing: setUndone below takes back what was done under this same
	// object, which is the second video only.
	const edit = {};
	deck.master.setVideo({}, 'data:video/webm;base64,AAAA', 'video/webm');
	deck.master.setVideo(edit, 'data:video/mp4;base64,AAAA', 'video/mp4');
	deck.setBackground({}, deck.slides[3], characterFor(Buffer.from(GIF.split(',')[1], 'base64'))!);
	const again = new SlidesDocument('presentation', 'deck.slides', deck.write(), () => 1);
	// The second slide hides the master page and the fourth has a background, so neither has the
	// video, before and after writing and reading.
	for (const document of [deck, again]) expect(videosOf(document)).toEqual([[true], [], [true], []]);
	expect(again.master.video?.fields.media?.mimeType).toBe('video/mp4');
	deck.setUndone(edit, true);
	expect(deck.master.video?.fields.media?.mimeType).toBe('video/webm');
	// That one has the rest of the master page on itself.
	expect(deck.slides.map(({ masterPartId }) => masterPartId === deck.master.id)).toEqual([
		...[true, false, true, false],
	]);
});

test('of two who present to all the last one is heard, and then nobody presents', async () => {
	const other = await TestClient.open(server.address, 'samples/deck.slides');
	client.send(slideShowFollow.write({ event: 'newfollowmepresentation' }));
	expect((await other.next(slideShowFollow)).event).toBe('newfollowmepresentation');
	other.send(slideShowFollow.write({ event: 'newfollowmepresentation' }));
	// It presents no more.
	expect((await client.next(slideShowFollow)).event).toBe('endpresentation');
	expect(await client.next(slideShowFollow)).toEqual({
		event: 'newfollowmepresentation',
		data: { viewId: 2 },
	});
	// These two come from the one who was replaced. Were they passed on, slide 1 or an end could
	// arrive where slide 2 is expected.
	client.send(slideShowFollow.write({ event: 'displayslide', data: { currentSlide: 1 } }));
	client.send(slideShowFollow.write({ event: 'endpresentation' }));
	other.send(slideShowFollow.write({ event: 'displayslide', data: { currentSlide: 2 } }));
	expect(await client.next(slideShowFollow)).toEqual({ event: 'displayslide', data: { currentSlide: 2 } });

	// The leader has come back to it from the next one.
	other.send(slideShowFollow.write({ event: 'skipalleffect' }));
	// Once this has arrived, the server has taken the step, so whoever joins next must be told of
	// it.
	await client.next(slideShowFollow);
	const third = await TestClient.open(server.address, 'samples/deck.slides');
	const heard: FollowStep[] = [];
	while (heard.length < 3) heard.push(await third.next(slideShowFollow));
	// A latecomer gets the current slide first, then what happened on it, and last the word to
	// follow.
	expect(heard.map(({ event }) => event)).toEqual(['displayslide', 'skipalleffect', 'slideshowfollowon']);
	other.send(slideShowFollow.write({ event: 'endpresentation' }));
	// The end reaches the presenter too, not only the followers.
	for (const each of [client, other, third]) {
		expect((await each.next(slideShowFollow)).event).toBe('endpresentation');
	}
});
