/** Outside text and markup on their way into the page, and out of it by dragging. */

import { console } from '../../core/console';
import { loadPart } from '../loadPart';

let sanitizer: typeof import('./sanitizer') | undefined;

export const markup = {
	/** `sanitize` works from then on. `src/main.ts` calls it once the document is shown. */
	async loadSanitizer(): Promise<void> {
		sanitizer ??= await loadPart(() => import('./sanitizer'));
	},

	/**
	 * Markup without scripts and whatever else is dangerous. The profile is "html", or "svg" for the engine's
	 * pictures of slides. All markup from outside passes here before it goes into the page.
	 */
	sanitize(html: string, profile = 'html'): string {
		if (!sanitizer) console.error('Markup left out, as the sanitizer has not loaded');
		return sanitizer?.purify(html, profile) ?? '';
	},

	/** Plain text as markup. Quotation marks stay, so an attribute needs more. */
	escapeHtml(text: string): string {
		const element = document.createElement('span');
		element.textContent = text;
		return element.innerHTML;
	},

	/** The paste handler of editable elements that keep plain text only. */
	onPastePlainText(event: ClipboardEvent): void {
		if (!event.clipboardData) return;
		event.preventDefault();
		const text = event.clipboardData.getData('text/plain');
		// The only way in that can be undone and that tells of the input as typing does.
		if (text) document.execCommand('insertText', false, text);
	},

	/** Drags out of the element carry the selected text alone. */
	dragSelectionAsText(element: HTMLElement): void {
		onSelectionDrag(element, (data, selection) => data.setData('text/plain', selection.toString()));
	},

	/**
	 * Drags out of the element carry the selection, and of its markup only what matches `keepSelector`, a
	 * paragraph each. A selection within one such element is carried whole.
	 */
	dragSelectionOnly(element: HTMLElement, keepSelector: string): void {
		onSelectionDrag(element, (data, selection) => {
			const copy = document.createElement('div');
			for (let at = 0; at < selection.rangeCount; at++) {
				copy.append(selection.getRangeAt(at).cloneContents());
			}
			const kept = [...copy.querySelectorAll(keepSelector)];
			data.setData('text/plain', selection.toString());
			data.setData(
				'text/html',
				kept.length ? kept.map(({ innerHTML }) => `<p>${innerHTML}</p>`).join('') : copy.innerHTML,
			);
		});
	},

	preventDrag(image: HTMLImageElement): void {
		image.draggable = false;
		image.addEventListener('dragstart', markup.cancelDrag);
	},

	cancelDrag(event: Event): void {
		event.preventDefault();
	},
};

function onSelectionDrag(
	element: HTMLElement,
	fill: (data: DataTransfer, selection: Selection) => void,
): void {
	element.addEventListener('dragstart', ({ dataTransfer }) => {
		const selection = document.getSelection();
		if (!dataTransfer || !selection?.toString()) return;
		dataTransfer.clearData();
		fill(dataTransfer, selection);
	});
}
