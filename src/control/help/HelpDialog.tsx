/** Explains the editor, or lists its keys, and finds in that what one looks for. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import { createModal, showModal } from '../../dom/modal';
import { type HelpContent, makeHelp } from './helpPage';
import './help.css';

/**
 * Keys in CSS.highlights, which belongs to the whole page: closing the dialog has to delete both.
 */
const HITS = 'help-hits';
const HIT = 'help-hit';

/**
 * Nothing is shown until the content has come; if making it fails, the promise rejects and no
 * dialog is built.
 */
export async function showHelp(id: HelpContent = 'online-help-content'): Promise<void> {
	const content = await makeHelp(id);
	const heading = content.querySelector('h1, .help-dialog-header')!;
	heading.id = 'help-title';
	const dialog = createModal({ id: 'help-dialog' });
	dialog.setAttribute('aria-labelledby', heading.id);
	const found = (<span role="status" class="help-found" />) as HTMLElement;
	const search = (
		<input
			type="search"
			id="online-help-search-input"
			aria-label={_('Search')}
			placeholder={_('Search')}
			onInput={() => {
				hits = findIn(content, lowerCase(search.value.trim()));
				// Back before the first hit, so that goToNext lands on index 0.
				at = -1;
				goToNext();
			}}
			onKeyDown={({ key }) => {
				// The browser would only empty the field.
				if (key === 'Escape') dialog.close();
			}}
		/>
	) as HTMLInputElement;
	let hits: Range[] = [];
	let at = -1;
	const goToNext = () => {
		// Goes round: with three hits, index 2 leads to (2 + 1) % 3 = 0. Without hits it is -1,
		// which makes the slice below empty and hits[at] undefined, so nothing is marked or
		// scrolled to.
		at = hits.length ? (at + 1) % hits.length : -1;
		CSS.highlights.set(HITS, new Highlight(...hits));
		CSS.highlights.set(HIT, new Highlight(...hits.slice(Math.max(0, at), at + 1)));
		hits[at]?.startContainer.parentElement?.scrollIntoView({ block: 'center' });
		const place = _('%1 of %2')
			.replace('%1', String(at + 1))
			.replace('%2', String(hits.length));
		found.textContent = hits.length ? place : search.value ? _('Nothing found') : '';
	};
	dialog.append(
		<form
			class="help-search"
			onSubmit={(event) => {
				// Enter and the Next button both submit; without this the browser would send the
				// form and leave the page.
				event.preventDefault();
				goToNext();
			}}
		>
			{search}
			<button type="submit" id="online-help-search-button" class="ui-pushbutton">
				{_('Next')}
			</button>
			{found}
			<button type="button" class="dock-close" aria-label={_('Close')} onClick={() => dialog.close()} />
		</form>,
		content,
	);
	content.tabIndex = 0;
	content.addEventListener('click', (event) => {
		const link = (event.target as Element).closest('a.scroll-button');
		if (!link) return;
		// The page's address is the document's.
		event.preventDefault();
		// The link's href, such as "#part", serves as the selector as it stands.
		const section = content.querySelector<HTMLElement>(link.getAttribute('href')!)!;
		section.scrollIntoView();
		// Lets a section take the focus by script without becoming a stop for the Tab key.
		section.tabIndex = -1;
		section.focus({ preventScroll: true });
	});
	// Escape, the close button and close() all end here, so the clearing up stands in one place.
	dialog.addEventListener('close', () => {
		for (const name of [HITS, HIT]) CSS.highlights.delete(name);
		dialog.remove();
		app.map.focusAfterModal();
	});
	showModal(dialog);
	search.focus();
}

/**
 * Expects text already in lower case. Each text node is searched alone, so words split between
 * elements aren't found, and hits don't overlap: "aa" in "aaaa" is found at 0 and 2.
 */
function findIn(content: HTMLElement, text: string): Range[] {
	// An empty text would match at the same place forever, as the loop advances by its length.
	if (!text) return [];
	const hits: Range[] = [];
	const nodes = document.createTreeWalker(content, NodeFilter.SHOW_TEXT);
	while (nodes.nextNode()) {
		const { currentNode: node } = nodes;
		// Offsets found here are used on the original node, which holds only while both have the
		// same length.
		const words = lowerCase(node.textContent!);
		for (let at = words.indexOf(text); at >= 0; at = words.indexOf(text, at + text.length)) {
			const range = new Range();
			range.setStart(node, at);
			range.setEnd(node, at + text.length);
			hits.push(range);
		}
	}
	return hits;
}

/** As long as the text itself: "İ" alone would become two characters. */
function lowerCase(text: string): string {
	return text.replaceAll('İ', 'i').toLowerCase();
}
