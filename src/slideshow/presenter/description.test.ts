/*
 * Checks what a show keeps when its description arrives anew: the objects its effects change, the
 * steps already played, a black screen and the picture of a slide. The first test hands
 * descriptions straight to the presenter. The others begin a show with 'newpresentinwindow', pass
 * slides in through describeSlides and fire 'sliderenderingcomplete' where a slide has to be there
 * before the next step. They end by force, so that no text behind the last slide holds the show
 * open.
 */
import { expect, test, vi } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { createTestPresenter, describeSlides } from '../../../test/testShow';
import { RenderManager } from '../../app/tiles/RenderManager';
import type { AnimationNodeInfo } from '../../protocol/slides/animations';
import { getPresentationInfo, type SlideInfo } from '../../protocol/slides/show';
import { AnimatedElementBitmap } from '../layers/AnimatedElementBitmap';
import { AnimatedElementVector } from '../vector/AnimatedElementVector';
import { SlideShowPresenter } from './SlideShowPresenter';

test('effects change what is drawn, also when slides come in another way than in the last show', () => {
	const presenter = new SlideShowPresenter(createTestMap().map);
	const drawsObjects = vi.spyOn(RenderManager, 'drawsSlidesFromVectors');
	const animations = { nodeName: 'Set', targetElement: '1', attributeName: 'visibility', to: 'visible' };
	const slides = [{ hash: 'a', animations } as SlideInfo];
	// Describes the same slide with either way of drawing. While the compositor still fits,
	// _describeSlides updates the MetaPresentation it has; otherwise _chooseCompositor drops it,
	// and the animations are made anew for the other kind of element.
	const elementWhen = (isDrawn: boolean) => {
		drawsObjects.mockReturnValue(isDrawn);
		presenter._describeSlides({ docWidth: 16, docHeight: 9, slides });
		return presenter
			._metaPresentation!.getMetaSlide('a')!
			.animationsHandler!.getAnimatedElementMap()
			.get('1');
	};
	const drawn = elementWhen(true);
	expect(drawn).toBeInstanceOf(AnimatedElementVector);
	expect(elementWhen(true)).toBe(drawn);
	expect(elementWhen(false)).toBeInstanceOf(AnimatedElementBitmap);
});

test('steps count also while the slide comes anew, as somebody has changed it', () => {
	const { presenter, ...page } = createTestPresenter();
	const { _slideShowNavigator: navigator, _slideShowHandler: handler } = presenter;
	const appear = (targetElement: string): AnimationNodeInfo => ({
		nodeName: 'Par',
		begin: 'OnNext',
		children: [{ nodeName: 'Set', targetElement, attributeName: 'visibility', to: 'visible', dur: '0.01' }],
	});
	// Each effect waits for a step of its own, so after the two steps on below one is still left,
	// and the show stays on slide 0.
	const effects = ['1', '2', '3'].map(appear);
	const main: AnimationNodeInfo = { nodeName: 'Seq', nodeType: 'MainSequence', children: effects };
	const animations: AnimationNodeInfo = { nodeName: 'Par', nodeType: 'TimingRoot', children: [main] };
	const slides = [{ hash: 'a', animations }, { hash: 'b' }];
	// Each effect is over at once.
	presenter._navigateSkipTransition = true;
	page.map.fire('newpresentinwindow', {});
	describeSlides(page, slides);
	const bring = () => page.map.fire('sliderenderingcomplete', { success: true });
	const state = () => [navigator.wantedSlideIndex, handler.getPlayedEffects().currentEffect];
	bring();
	navigator.stepOn();
	expect(state()).toEqual([0, 1]);
	// An equal description doesn't count as a change of notes, so the slide is fetched again. The
	// step after it comes before the slide is there: the count goes from 1 to 2 and has to outlast
	// bring(). Later the same holds for a step back, from 2 to 1.
	describeSlides(page, slides);
	navigator.stepOn();
	expect(state()).toEqual([0, 2]);
	bring();
	expect(state()).toEqual([0, 2]);
	describeSlides(page, slides);
	navigator.stepBack();
	bring();
	expect(state()).toEqual([0, 1]);
	presenter.endPresentation(true);
});

test('a show asks for the slides once more after an answer without any', () => {
	const { presenter, ...page } = createTestPresenter();
	page.map.fire('newpresentinwindow', {});
	describeSlides(page, [{ hash: 'a' }]);
	const asked = () => page.sent.filter((line) => line === getPresentationInfo).length;
	// The second onUpdateParts of a round sends nothing, as a request is still on its way. An
	// empty answer must end that wait too, or the second round couldn't ask: one request at the
	// beginning and one for each round make 3.
	for (const slides of [[], [{ hash: 'b' }]]) {
		presenter.onUpdateParts();
		presenter.onUpdateParts();
		describeSlides(page, slides);
	}
	expect([asked(), presenter._getSlidesCount()]).toEqual([3, 1]);
	presenter.endPresentation(true);
});

test('a black screen stays whatever others do to the slides, until somebody leads on', () => {
	const { presenter, ...page } = createTestPresenter();
	const { _slideShowNavigator: navigator } = presenter;
	page.map.fire('newpresentinwindow', {});
	const { dataset } = presenter.getCanvas()!;
	const describe = () => {
		describeSlides(page, [{ hash: 'a' }, { hash: 'b' }]);
		page.map.fire('sliderenderingcomplete', { success: true });
	};
	describe();
	for (const leadOn of [() => navigator.stepOn(), () => navigator.jumpTo(0)]) {
		navigator.toggleBlankScreen('black');
		describe();
		expect(dataset.blank).toBe('black');
		leadOn();
		// Leading on from a black screen brings back the slide that was there, so even stepOn
		// stays at index 0 instead of going to 'b'.
		expect([dataset.blank, navigator.currentSlideIndex]).toEqual([undefined, 0]);
	}
	presenter.endPresentation(true);
});

test('other notes are there for the console, and leave the slide alone', () => {
	const { presenter, ...page } = createTestPresenter();
	page.map.fire('newpresentinwindow', {});
	describeSlides(page, [{ hash: 'a', notes: 'Hello' }]);
	page.map.fire('sliderenderingcomplete', { success: true });
	// Set after the first slide has come, so that it counts what later descriptions fetch.
	const fetch = vi.spyOn(presenter._slideCompositor!, 'fetchAndRun');
	describeSlides(page, [{ hash: 'a', notes: 'Five minutes left' }]);
	expect([presenter.getNotes(0), fetch.mock.calls.length]).toEqual(['Five minutes left', 0]);
	// Somebody may have drawn on it.
	describeSlides(page, [{ hash: 'a', notes: 'Five minutes left' }]);
	// With equal notes differOnlyInNotes is false, and the description takes the whole way, which
	// fetches the slide once.
	expect(fetch).toHaveBeenCalledOnce();
	presenter.endPresentation(true);
});
