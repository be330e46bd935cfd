/** What the page does with its outermost elements. */

/** Only panes scroll. The page itself is put back when the browser moves it, to show what has the focus. */
export function lockPageScroll(): void {
	const { documentElement, body } = document;
	const keepInPlace = ({ target }: Event) => {
		if (target !== document && target !== body) return;
		for (const element of [documentElement, body]) {
			if (element.scrollTop) element.scrollTop = 0;
			if (element.scrollLeft) element.scrollLeft = 0;
		}
	};
	addEventListener('scroll', keepInPlace, { capture: true, passive: true });
}

/** The browser's colour for focus rings, such as "#005fcc"; empty when it can't be read. */
export function getFocusRingColor(): string {
	const sample = document.createElement('div');
	sample.style.outlineColor = '-webkit-focus-ring-color';
	document.documentElement.append(sample);
	const parts = getComputedStyle(sample).outlineColor.match(/\d+/g) ?? [];
	sample.remove();
	if (parts.length < 3) return '';
	return `#${parts
		.slice(0, 3)
		.map((part) => Number(part).toString(16).padStart(2, '0'))
		.join('')}`;
}
