/*
 * Builds the overlay with and without a logo and reads computed styles, so the stylesheet's part
 * in showing the logo is checked along with the constructor's inline opacity.
 */
import { expect, test } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { Point } from '../../geometry/Point';
import { ProgressOverlay } from './ProgressOverlay';

test.each([
	['logo.svg', '0', 'logo.svg'],
	['none', '1', 'none'],
])('with the logo "%s", the drawn spinner has an opacity of %s', (logoURL, opacity, background) => {
	createTestMap();
	// The constructor reads this global, so it is set first.
	window.logoURL = logoURL;
	const overlay = new ProgressOverlay(new Point(150, 25));
	overlay.showSpinner();
	const spinner = document.querySelector('.tarnel-progress-spinner')!;
	expect(getComputedStyle(spinner.firstElementChild!).opacity).toBe(opacity);
	expect(getComputedStyle(spinner).backgroundImage).toContain(background);
	overlay.end();
	window.logoURL = '';
});
