/** Addresses in what people write become links. */

import type { LinkifyIt } from 'linkify-it';
import { loadPart } from '../loadPart';

let finder: LinkifyIt | undefined;

/** A few kilobytes that only comments with an address need. */
export async function markLinks(element: HTMLElement): Promise<void> {
	for (const link of element.querySelectorAll('a')) openElsewhere(link);
	if (!/:\/\/|www\.|@|mailto:/i.test(element.textContent)) return;
	finder ??= new (await loadPart(() => import('linkify-it'))).LinkifyIt({ fuzzyLink: true });
	for (const node of textNodesIn(element)) markLinksIn(node, finder);
}

/** Never in the place of the editor. */
function openElsewhere(link: HTMLAnchorElement): void {
	link.target = '_blank';
	link.rel = 'noopener';
}

function textNodesIn(element: HTMLElement): Text[] {
	const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
	const nodes: Text[] = [];
	while (walker.nextNode()) {
		const node = walker.currentNode as Text;
		if (!node.parentElement?.closest('a')) nodes.push(node);
	}
	return nodes;
}

function markLinksIn(node: Text, finder: LinkifyIt): void {
	// "notes.md" is the name of a file.
	const found = finder.match(node.data)?.filter(({ schema, raw }) => schema || /^www\./i.test(raw));
	for (const { index, lastIndex, url } of found?.reverse() ?? []) {
		const address = node.splitText(index);
		address.splitText(lastIndex - index);
		const link = document.createElement('a');
		link.href = url;
		openElsewhere(link);
		address.replaceWith(link);
		link.append(address);
	}
}
