import { afterEach, beforeEach, expect, test } from 'vitest';
import {
	getPresentationInfo,
	getSlide,
	presentationInfo,
	slideLayer,
	slideRenderingComplete,
} from '../../../src/protocol/slides/show';
import { TestClient } from '../../TestClient';
import { TestServer } from '../../TestServer';

/** A GIF of one pixel. */
const GIF = 'data:image/gif;base64,R0lGODlhAQABAIAAAP8AAAAAACwAAAAAAQABAAACAkQBADs=';
const picture = (id: number, transform: number[]) =>
	JSON.stringify({ id, kind: 'picture', transform, picture: { file: GIF } });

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

let server: TestServer;
let client: TestClient;

beforeEach(async () => {
	server = await TestServer.start({ 'deck.slides': DECK });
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
	const gif = await fetch(server.address + two.gifs![0].url);
	expect(gif.headers.get('content-type')).toBe('image/gif');
});

test('a slide comes without what others have brought, and one that is gone comes to an end too', async () => {
	const slides = await askForSlides();
	const layers = async (hash: string, renderBackground: number, renderMasterPage: number) => {
		const size = { width: 160, height: 90, devicePixelRatio: 1, compressedLayers: 0 };
		client.send(getSlide.write({ hash, part: hash, ...size, renderBackground, renderMasterPage }));
		const found: string[] = [];
		for (;;) {
			const { line } = await client.nextRaw(slideLayer.prefix, slideRenderingComplete.prefix);
			if (line.startsWith(slideRenderingComplete.prefix)) {
				return [...found, slideRenderingComplete.read(line).success];
			}
			const { group, type, index, gifId } = slideLayer.read(line);
			found.push([group, type, index, gifId].join(' ').trim());
		}
	};
	const [one, left, two] = slides.map(({ hash }) => hash);
	expect(await layers(one, 1, 1)).toEqual([
		'Background bitmap 0',
		'TextFields bitmap 0',
		'MasterPage bitmap 0',
		'MasterPage placeholder 1',
		'DrawPage bitmap 0',
		true,
	]);
	expect(await layers(two, 0, 0)).toEqual([
		'DrawPage bitmap 0',
		'DrawPage bitmap 1 3',
		'DrawPage bitmap 2',
		true,
	]);
	expect(await layers(left, 0, 1)).toEqual(['DrawPage bitmap 0', true]);
	expect(await layers('gone', 1, 1)).toEqual([false]);
});
