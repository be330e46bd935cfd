/** What the checks ask of the page. All work in framed pages too, whose elements are of other classes. */

/** What counts as a group of fields. */
export const GroupSelector = 'fieldset, [role="group"][aria-labelledby]';

/** "" gives one empty word. */
export const wordsIn = (text: string): string[] => text.trim().split(/\s+/);

/** Drawings and the like have no labels of their own. */
export function isHtml(element: Element): element is HTMLElement {
	return element.namespaceURI === 'http://www.w3.org/1999/xhtml';
}

export function getDialogTitle(element: Element): string {
	const dialog = element.closest('.ui-dialog');
	if (!dialog) return 'unknown dialog';
	return dialog.querySelector('h2.ui-dialog-title')?.textContent.trim() || 'untitled dialog';
}

/** The ids on the way from the dialog, or the page, to the element. */
export function getElementPath(element: Element): string {
	const dialog = element.closest('.ui-dialog');
	const ids: string[] = [];
	for (let at: Element | null = element; at && at !== dialog; at = at.parentElement) {
		if (at.id) ids.unshift(at.id);
	}
	return ids.join(' > ') || '(no ids in path)';
}

export function isVisible(element: Element): boolean {
	return getComputedStyle(element).visibility !== 'hidden' && element.getClientRects().length > 0;
}

/** The label element that names this one. */
export function labelFor({ id, ownerDocument }: Element): HTMLLabelElement | null {
	return id ? ownerDocument.querySelector<HTMLLabelElement>(`label[for="${CSS.escape(id)}"]`) : null;
}

export function getAssociatedLabelElements(element: Element): Element[] {
	const ids = wordsIn(element.getAttribute('aria-labelledby') ?? '');
	const named = ids.map((id) => element.ownerDocument.getElementById(id));
	return [labelFor(element), ...named].filter((label) => label !== null);
}

export function hasVisibleAssociatedLabel(element: Element): boolean {
	return getAssociatedLabelElements(element).some(isVisible);
}

export function hasOwnAccessibleName(element: Element): boolean {
	return getAssociatedLabelElements(element).length > 0 || Boolean(element.ariaLabel?.trim());
}

/** Whether a group around the element, within the container, shows what it is about. */
export function groupCaptionIsVisible(element: Element, container: Element): boolean {
	let group = element.closest(GroupSelector);
	while (group && container.contains(group)) {
		const id = group.getAttribute('aria-labelledby');
		const caption = id
			? container.querySelector(`#${CSS.escape(id)}`)
			: group.querySelector(':scope > legend');
		if (caption && isVisible(caption)) return true;
		group = group.parentElement?.closest(GroupSelector) ?? null;
	}
	return false;
}

export const SPATIAL_RE = /\b(?:to the left of|to the right of|to the left|to the right|above|below)\b/gi;

const nouns = ['row', 'paragraph', 'column', 'cell', 'page', 'line', 'section', 'heading', 'sheet', 'slide'];

/** The structure of a document: "Insert Rows Above" is no place on the screen. */
export const CONTENT_NOUNS: ReadonlySet<string> = new Set(nouns.flatMap((noun) => [noun, `${noun}s`]));

/** The first phrase that says where something is on the screen. */
export function findSpatialMatch(text?: string | null): string | null {
	for (const { 0: phrase, index } of text?.matchAll(SPATIAL_RE) ?? []) {
		const before = /(\w+)\W*$/.exec(text!.slice(0, index))?.[1];
		const after = /\w+/.exec(text!.slice(index + phrase.length))?.[0];
		const isAboutContent = [before, after].some((word) => word && CONTENT_NOUNS.has(word.toLowerCase()));
		if (!isAboutContent) return phrase;
	}
	return null;
}
