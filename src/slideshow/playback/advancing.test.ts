/*
 * Runs a real handler and navigator on a stub presenter with three slides, and checks what
 * repeated calls of advance do while a slide is being left and at the end of the show.
 */
import { expect, test, vi } from 'vitest';
import type { SlideShowPresenter } from '../presenter/SlideShowPresenter';
import { SlideShowHandler } from './SlideShowHandler';
import { SlideShowNavigator } from './SlideShowNavigator';

test('a slide whose time is over takes nobody further who is leaving it already', () => {
	const presenter = {
		_slideCompositor: { fetchAndRun() {} },
		_pauseTimer: null as object | null,
		isSlideHidden: () => false,
		_getSlidesCount: () => 3,
		_isLimited: () => false,
		endPresentation: vi.fn(),
	};
	const handler = new SlideShowHandler(presenter as unknown as SlideShowPresenter);
	const navigator = new SlideShowNavigator(handler);
	navigator.setPresenter(handler.presenter);
	handler.setNavigator(navigator);

	navigator.currentSlideIndex = 0;
	handler.advance();
	expect(navigator.wantedSlideIndex).toBe(1);
	// Slide 0 is still current while 1 is wanted; counting on from the wanted slide would give 2.
	handler.advance();
	expect(navigator.wantedSlideIndex).toBe(1);

	navigator.leaveShow();
	navigator.currentSlideIndex = 2;
	handler.advance();
	expect(presenter.endPresentation).toHaveBeenCalledOnce();
	presenter._pauseTimer = {};
	// The spy keeps its earlier call, so one call in total means this advance added none.
	handler.advance();
	expect(presenter.endPresentation).toHaveBeenCalledOnce();
});
