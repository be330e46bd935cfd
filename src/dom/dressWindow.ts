/** Gives a window that the page has opened, and that is empty yet, what the page has: theme, direction and style sheets. */

/** Ends once the styles have arrived, or failed to. */
export function dressWindow(page: Document): Promise<unknown> {
	const base = page.createElement('base');
	base.href = document.baseURI;
	page.head.append(base);
	const [root, ours] = [page.documentElement, document.documentElement];
	root.className = ours.className;
	root.lang = ours.lang;
	root.dir = ours.dir;
	Object.assign(root.dataset, ours.dataset);
	const sheets = document.querySelectorAll<HTMLElement>('link[rel~="stylesheet"], style');
	return Promise.all([...sheets].map((sheet) => copyInto(page, sheet)));
}

function copyInto(page: Document, sheet: HTMLElement): Promise<unknown> | undefined {
	const copy = page.head.appendChild(page.importNode(sheet, true));
	if (!sheet.matches('link')) return undefined;
	return new Promise((done) => {
		copy.addEventListener('load', done);
		copy.addEventListener('error', done);
	});
}
