/*
 * Checks how a deck takes in news of its slides, and when it makes their effects again. The slides
 * hold only the fields that matter here, and the navigator is a plain object whose index the test
 * sets. Effects are made when `animationsHandler` is read, so the second test reads it after each
 * change and counts the calls.
 */
import { expect, test, vi } from 'vitest';
import type { SlideInfo } from '../../protocol/slides/show';
import { MetaPresentation } from './MetaPresentation';

test('a show ends with the last slide that it has, and goes on with the news of the server', () => {
	const slides = (...hashes: string[]) =>
		hashes.map((hash) => ({ hash, hidden: hash.startsWith('hidden') }) as SlideInfo);
	const size = { docWidth: 1600, docHeight: 900 };
	const navigator: { currentSlideIndex?: number } = {};
	const deck = new MetaPresentation(
		{ ...size, slides: slides('a', 'hidden 1', 'b', 'hidden 2') },
		() => undefined,
		navigator,
	);
	expect(deck.getCurrentSlideHash()).toBeUndefined();
	// The deck reads the index anew whenever it is asked, so changing the object is enough.
	navigator.currentSlideIndex = 2;
	expect(deck.getCurrentSlideHash()).toBe('b');
	// Only a hidden slide comes after `b`, so it is the last. A hash that isn't in the deck is
	// never the last.
	expect(['a', 'hidden 1', 'b', 'gone'].map((hash) => deck.isLastSlide(hash))).toEqual([
		false,
		false,
		true,
		false,
	]);

	deck.update({ ...size, slides: slides('b', 'c') });
	expect([deck.numberOfSlides, deck.getMetaSlide('a'), deck.getSlideInfo('c')?.hash]).toEqual([
		2,
		undefined,
		'c',
	]);
	expect([deck.isLastSlide('b'), deck.getMetaSlideByIndex(1)?.transitionHandler.isValid()]).toEqual([
		false,
		false,
	]);
});

test('effects are made once for a show, and anew for a slide of another size', () => {
	const makeAnimations = vi.fn();
	const present = (slideWidth: number) => ({
		...{ docWidth: slideWidth, docHeight: 900 },
		slides: [{ hash: 'a', slideWidth, slideHeight: 900 } as SlideInfo],
	});
	const deck = new MetaPresentation(present(1600), makeAnimations, {});
	for (const width of [1600, 1200]) {
		deck.update(present(width));
		void deck.getMetaSlide('a')!.animationsHandler;
	}
	// One call for each width. The maker returns undefined here, and that result is remembered
	// like any other.
	expect(makeAnimations).toHaveBeenCalledTimes(2);
	deck.update(present(1200));
	void deck.getMetaSlide('a')!.animationsHandler;
	expect(makeAnimations).toHaveBeenCalledTimes(2);
	// The size is still 1200, so only the forgetting brings the third call.
	deck.forgetEffects();
	void deck.getMetaSlide('a')!.animationsHandler;
	expect(makeAnimations).toHaveBeenCalledTimes(3);
});
