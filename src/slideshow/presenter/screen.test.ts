/*
 * Drives whole shows through the events that a browser would send to the canvas or the page: a
 * lost graphics card, keys and touches. Each test makes its own presenter, begins a show by firing
 * newpresentinwindow and ends it with endPresentation(true).
 */
import { expect, test, vi } from 'vitest';
import { createTestPresenter, describeSlides } from '../../../test/testShow';

/** As when the machine has slept. */
async function loseGraphicsCard(canvas: HTMLCanvasElement): Promise<void> {
	// Asking again for the same kind of context returns the one that the renderer draws with, so
	// the loss hits the show itself.
	const card = canvas.getContext('webgl2')!.getExtension('WEBGL_lose_context')!;
	const happens = (name: string) => new Promise((happened) => canvas.addEventListener(name, happened));
	const isLost = happens('webglcontextlost');
	card.loseContext();
	await isLost;
	const isBack = happens('webglcontextrestored');
	// The timer lets the handling of the loss finish first, as a context can only be restored
	// after its loss event was handled and its default prevented.
	setTimeout(() => card.restoreContext());
	await isBack;
}

test('what plays goes on when the browser takes the graphics card away and gives it back', async () => {
	const { presenter, ...page } = createTestPresenter();
	page.map.fire('newpresentinwindow', {});
	describeSlides(page, [{ hash: 'a' }], { isEndless: true, loopAndRepeatDuration: 600 });
	const canvas = presenter.getCanvas()!;

	// A video knows whom to tell from its beginning on.
	const renderer = presenter._slideRenderer!;
	renderer.notifyVideoStarted('video');
	await loseGraphicsCard(canvas);
	expect(presenter._slideRenderer!.isAnyVideoPlaying).toBe(true);
	// This goes to the renderer from before the loss. One put in its place would never hear that
	// the video has ended.
	renderer.notifyVideoEnded('video');
	expect(presenter._slideRenderer!.isAnyVideoPlaying).toBe(false);

	// The pause behind the last slide.
	presenter._slideShowNavigator.displaySlide(0);
	presenter._slideShowNavigator.stepOn();
	const pause = presenter._pauseTimer;
	expect(pause).not.toBeNull();
	await loseGraphicsCard(canvas);
	// A different timer proves that the end was drawn anew, as endPresentation(false) ran again.
	expect(presenter._pauseTimer).not.toBe(pause);
	expect(presenter._pauseTimer).not.toBeNull();
	presenter.endPresentation(true);
});

test('keys that go on when a show has ended are for nothing below it', () => {
	const { presenter, map } = createTestPresenter();
	/** All at once: on a busy machine it takes long until a show has ended. */
	const press = (key: string, repeat = false) => {
		const event = new KeyboardEvent('keydown', { key, repeat, cancelable: true, bubbles: true });
		return Object.defineProperty(event, 'timeStamp', { value: 0 });
	};
	const endBy = (last: string) => {
		map.fire('newpresentinwindow', {});
		presenter.getCanvas()!.dispatchEvent(press(last));
		presenter.endPresentation(true);
	};
	// False means that a listener has called preventDefault, so the key was swallowed.
	const isForPage = (event: KeyboardEvent) => document.body.dispatchEvent(event);
	endBy('Escape');
	expect([press(' ', true), press('a'), press('a', true)].map(isForPage)).toEqual([false, true, true]);
	endBy('Escape');
	expect(isForPage(press(' '))).toBe(true);
	endBy(' ');
	// The order matters: after a show ended by a space, further step keys are swallowed until
	// another key, here the a, gets through.
	expect([press(' '), press('Backspace'), press('a'), press(' ')].map(isForPage)).toEqual([
		...[false, false],
		...[true, true],
	]);
});

test('one finger turns the slides, and two that part do not', () => {
	const { presenter, ...page } = createTestPresenter();
	page.map.fire('newpresentinwindow', {});
	const swiped = vi.spyOn(presenter._slideShowNavigator, 'onSwipe');
	const touch = (type: 'pointerdown' | 'pointerup', clientX: number, isPrimary = true) =>
		presenter
			.getCanvas()!
			.dispatchEvent(new PointerEvent(type, { pointerType: 'touch', clientX, isPrimary }));
	touch('pointerdown', 150);
	// The second finger clears the start, so lifting the first gives 50 - 50 = 0. Otherwise 50 -
	// 150 = -100 would count as a swipe.
	touch('pointerdown', 250, false);
	touch('pointerup', 50);
	touch('pointerup', 350, false);
	expect(swiped).not.toHaveBeenCalled();
	touch('pointerdown', 250);
	// 50 - 250 = -200 is further than the 50 pixels needed, and negative means left.
	touch('pointerup', 50);
	expect(swiped.mock.calls).toEqual([['left']]);
	presenter.endPresentation(true);
});
