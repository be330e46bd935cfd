/** What each key does in a show. Tab leads to the buttons of its bar, and stays the browser's. */

import type { SlideShowNavigator } from './SlideShowNavigator';

/** Digits that were typed right before it are the number of a slide. */
type Step = (navigator: SlideShowNavigator, digits: string) => unknown;

const on: Step = (navigator) => navigator.stepOn();
const back: Step = (navigator) => navigator.stepBack();
const black: Step = (navigator) => navigator.toggleBlankScreen('black');
const white: Step = (navigator) => navigator.toggleBlankScreen('white');
const hold: Step = (navigator) =>
	navigator.endBlankScreen() || navigator.slideShowHandler.toggleAutomaticAdvancePause();

const steps: readonly [readonly string[], Step][] = [
	[['ArrowRight', 'ArrowDown', 'PageDown', ' ', 'n', 'N'], on],
	[['ArrowLeft', 'ArrowUp', 'PageUp', 'Backspace', 'p', 'P'], back],
	[['Home'], (navigator) => navigator.presenter.takeOwnStep(false) && navigator.goToFirstSlide()],
	[['End'], (navigator) => navigator.presenter.takeOwnStep(true) && navigator.goToLastSlide()],
	[['Enter'], (navigator, digits) => (digits ? navigator.jumpTo(Number(digits) - 1) : navigator.stepOn())],
	[['b', 'B', '.'], black],
	[['w', 'W', ','], white],
	[['s', 'S', '+'], hold],
	[['Escape'], (navigator) => navigator.quit()],
];

export const keys: ReadonlyMap<string, Step> = new Map([
	...steps.flatMap(([names, step]) => names.map((name) => [name, step] as const)),
	...[...'0123456789'].map((digit): [string, Step] => [
		digit,
		(navigator, digits) => {
			navigator.typedDigits = digits + digit;
		},
	]),
]);
