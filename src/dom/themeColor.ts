/**
 * The colours of `theme.css`, for what is drawn on the canvas. Asking the browser for a style may make it work
 * out all of them, so each colour is read once for a theme: frames can call this freely.
 */

const read = new Map<string, string>();
let readFor: (string | undefined)[] = [];

/** Empty when the page's theme has no such colour. */
export function themeColor(name: `--color-${string}`): string {
	const { theme, bgTheme } = document.documentElement.dataset;
	if (theme !== readFor[0] || bgTheme !== readFor[1]) {
		read.clear();
		readFor = [theme, bgTheme];
	}
	let color = read.get(name);
	if (color === undefined) {
		color = getComputedStyle(document.documentElement).getPropertyValue(name).trim();
		read.set(name, color);
	}
	return color;
}
