/*
 * Feeds lines to the rows of `slideShowMessages`, as a connection would, and listens on a test map
 * for the events that they raise. Each test finds its row by the leading word of the line and
 * calls its handler directly. Pictures are decoded asynchronously, so the first test has to wait
 * for its events, while the others can look at once.
 */
import { expect, test, vi } from 'vitest';
import { addTestLayer, createTestMap } from '../../test/testMap';
import { app } from '../core/app';
import { leadingWord } from '../protocol/forms';
import {
	type PresentationInfo,
	presentationInfo,
	type SlideLayerInfo,
	slideLayer,
	slideRenderingComplete,
} from '../protocol/slides/show';
import { slideShowMessages } from './messages';

test('layers are told in their order and decoded, the end comes last, and a damaged picture is logged', async () => {
	const { map } = createTestMap();
	// The handlers take the map from the `_map` of the layer that they are given.
	addTestLayer(map, { _map: map });
	const error = vi.spyOn(app.console, 'error').mockReturnValue();
	const told: string[] = [];
	map.on('slidelayer', ({ message, image }) => told.push(`${message.index} ${image?.naturalWidth}`));
	map.on('sliderenderingcomplete', ({ success }) => told.push(`end ${success}`));

	const take = (line: string, payload?: Uint8Array) =>
		slideShowMessages.find(({ word }) => word === leadingWord(line))!.handle(map._docLayer, line, payload);
	const png = async (width: number) => {
		const canvas = new OffscreenCanvas(width, 1);
		canvas.getContext('2d');
		const blob = await canvas.convertToBlob();
		return new Uint8Array(await blob.arrayBuffer());
	};
	const line = (index: number) => slideLayer.write({ index } as SlideLayerInfo);
	// The large picture is sent first although it has far more to decode, so the order can't come
	// out right merely because each is told when it is ready.
	const [large, small] = [await png(3000), await png(2)];
	take(line(0), large);
	// Twenty bytes end within the first chunk of a PNG, so decoding fails. The layer is still
	// told, without an image.
	take(line(1), small.slice(0, 20));
	take(line(2));
	take(line(3), small);
	take(slideRenderingComplete.write({ success: true }));
	// The handlers return before anything is decoded, so the list fills up later.
	await expect.poll(() => told).toEqual(['0 3000', '1 undefined', '2 undefined', '3 2', 'end true']);
	// Exactly once: layer 2 has no image either, but it came without a payload, which is no error.
	expect(error).toHaveBeenCalledExactlyOnceWith('Skipped a picture of a slide:', expect.anything());
	error.mockRestore();
});

test('a description of a presentation is only told when a show can use it', () => {
	const { map } = createTestMap();
	addTestLayer(map, { _map: map });
	const told = vi.fn();
	map.on('presentationinfo', told);
	const word = leadingWord(presentationInfo.prefix);
	const { handle } = slideShowMessages.find((row) => row.word === word)!;
	const take = (info: object) => handle(map._docLayer, presentationInfo.write(info as PresentationInfo));
	const size = { docWidth: 16, docHeight: 9 };
	// In turn: no slides at all, a slide that is null, and slides without a size.
	for (const wrong of [size, { ...size, slides: [null] }, { slides: [{ hash: 'a' }] }]) {
		expect(() => take(wrong)).toThrow('presentationinfo');
	}
	take({ ...size, slides: [{ hash: 'a' }] });
	// The one call is from the good description; the three wrong ones threw before anything was
	// fired.
	expect(told).toHaveBeenCalledOnce();
});

test('another user can raise the steps of a show, and no other event', () => {
	const { map } = createTestMap();
	addTestLayer(map, { _map: map });
	const heard = vi.fn();
	const tell = (line: string) =>
		slideShowMessages.find(({ word }) => word === leadingWord(line))!.handle(map._docLayer, line);
	// The refused names are listened to as well, so the last line proves that they were not fired
	// before the throw.
	map.on('displayslide error postMessage', ({ type }) => heard(type));
	tell('slideshowfollow displayslide {"currentSlide":2}');
	expect(() => tell('slideshowfollow postMessage {"msgId":"UI_Close"}')).toThrow();
	expect(() => tell('slideshowfollow error')).toThrow();
	expect(heard.mock.calls).toEqual([['displayslide']]);
});
