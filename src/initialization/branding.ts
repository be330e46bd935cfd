/** Dresses the document's logo and the about dialog in the names of the product, once they exist. */

/** Milliseconds from one look for an element to the next. */
const LOOK_AGAIN = 250;

export function startBranding(): void {
	let menuLinks: HTMLElement[] = [];
	whenPresent(['#document-header a'], ([logo]) => {
		logo.dataset.vexatip = window.brandProductName;
		menuLinks = [...document.querySelectorAll<HTMLElement>('#main-menu > li > a')];
	});
	whenPresent(['#qfkit-version', '#about-dialog-info'], ([{ parentElement: line }]) =>
		line?.before(builtOn()),
	);
	document.addEventListener('keyup', ({ altKey, shiftKey }) => {
		if (!altKey || !shiftKey) return;
		for (const { style } of menuLinks) style.setProperty('text-decoration', 'underline', 'important');
	});
}

function builtOn(): HTMLElement {
	const label = document.createElement('span');
	label.dir = 'ltr';
	label.textContent = 'built on\u00a0';
	const link = document.createElement('a');
	link.href = window.brandProductURL;
	link.target = '_blank';
	link.rel = 'noopener';
	link.textContent = 'a great technology base';
	const line = document.createElement('div');
	line.id = 'qfkit-extra';
	line.style.marginInlineEnd = 'auto';
	line.append(label, link);
	return line;
}

/** Calls back once each of the selectors finds something. */
function whenPresent(selectors: string[], use: (elements: HTMLElement[]) => void): void {
	const elements = selectors.map((selector) => document.querySelector<HTMLElement>(selector));
	if (elements.every((element) => element !== null)) use(elements);
	else setTimeout(() => whenPresent(selectors, use), LOOK_AGAIN);
}
