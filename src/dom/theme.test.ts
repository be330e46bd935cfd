/*
 * Measures the contrast between pairs of theme colours in a light and a dark page, then checks
 * that `themeColor` keeps a colour until the theme changes. The tests choose a theme through data
 * attributes on the root element, the same ones that `themeColor` compares to know when to read
 * again. Those attributes are shared by the whole page, so they are removed after each test.
 */
import { afterEach, expect, test } from 'vitest';
import './theme.css';
import { themeColor } from './themeColor';

const root = document.documentElement;

afterEach(() => {
	delete root.dataset.theme;
	delete root.dataset.bgTheme;
});

/** As the accessibility guidelines define it: 1 for equal colours, 21 for black on white. */
function contrast(...names: `--color-${string}`[]): number {
	// Painting one pixel and reading it back turns whatever notation a colour has into bytes from
	// 0 to 255.
	const context = new OffscreenCanvas(1, 1).getContext('2d')!;
	const [dark, light] = names
		.map((name) => {
			context.fillStyle = themeColor(name);
			context.fillRect(0, 0, 1, 1);
			const [red, green, blue] = Array.from(context.getImageData(0, 0, 1, 1).data, (part) =>
				part <= 10 ? part / 255 / 12.92 : ((part / 255 + 0.055) / 1.055) ** 2.4,
			);
			return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
		})
		.sort((a, b) => a - b);
	// Sorting has put the darker one first, so the order of the names doesn't matter. Black and
	// white give (1 + 0.05) / (0 + 0.05) = 21.
	return (light + 0.05) / (dark + 0.05);
}

test.each(['light', 'dark'])('the %s theme can be read', (theme) => {
	root.dataset.theme = root.dataset.bgTheme = theme;
	const grounds = ['--color-background', '--color-background-lighter', '--color-background-dark'] as const;
	const texts = ['--color-text', '--color-text-light', '--color-text-dark', '--color-error'] as const;
	const faint = [
		...grounds.flatMap((ground) => texts.map((text) => [text, ground] as const)),
		['--color-text', '--color-canvas'] as const,
		['--color-text-on-document', '--color-background-document'] as const,
		['--color-primary-text', '--color-primary'] as const,
		['--color-link', '--color-background-lighter'] as const,
		['--color-field-tag-text', '--color-field-tag'] as const,
		['--color-field-tag', '--color-field'] as const,
		['--color-notice-text', '--color-notice'] as const,
		['--color-notice-link', '--color-notice'] as const,
	].filter((pair) => contrast(...pair) < 4.5);
	// Comparing lists makes a failure name the pairs that fall short.
	expect(faint).toEqual([]);
	// What isn't text needs less.
	expect(contrast('--color-border-input-dark', '--color-background-lighter')).toBeGreaterThan(3);
	expect(contrast('--color-primary', '--color-background')).toBeGreaterThan(3);
	expect(contrast('--color-caret', '--color-background-document')).toBeGreaterThan(4.5);
});

test('the canvas gets the colours of the theme that the page shows, and asks for each once', () => {
	const light = themeColor('--color-canvas');
	// This changes the style but not the theme, so the colour read before must come back. It has
	// to go before the switch to dark, or red would hide the dark theme's own colour.
	root.style.setProperty('--color-canvas', 'red');
	expect(themeColor('--color-canvas')).toBe(light);
	root.style.removeProperty('--color-canvas');
	root.dataset.theme = 'dark';
	expect(themeColor('--color-canvas')).not.toBe(light);
});
