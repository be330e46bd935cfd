/** Links in the file of a show, where a page around the editor has them go another way. */

const XLINK = 'http://www.w3.org/1999/xlink';

export function processLinks(show: Document | null): void {
	const links = [...(show?.querySelectorAll('a') ?? [])].flatMap((element) => {
		const address = addressOf(element);
		return address === null ? [] : [{ element, address, parent: element.parentElement }];
	});
	const parents = new Set(links.flatMap(({ parent }) => parent ?? []));
	for (const { element, address } of links) lead(element, address);
	for (const parent of parents) {
		const address = parent.getAttribute('xlink:href');
		if (address !== null) lead(parent, address);
	}
	// The file's own script follows links by listeners, which a copy hasn't got.
	for (const parent of parents) parent.replaceWith(parent.cloneNode(true));
}

function addressOf(element: Element): string | null {
	return element.getAttribute('href') ?? element.getAttribute('xlink:href');
}

function lead(element: Element, url: string): void {
	// It would count before the other one.
	element.removeAttribute('href');
	element.setAttributeNS(XLINK, 'xlink:href', window.processVexaUrl!({ url, type: 'slide' }));
	element.setAttribute('target', '_blank');
}
