/** What the speaker has written for the slide that shows, in a size of one's choice. */

import { markup } from '../../app/interface/markup';
import { _ } from '../../core/translate';
import type { PresenterConsole } from './PresenterConsole';

const SMALLEST = 0.7;
const LARGEST = 4;

/**
 * All of these work on the one notes element in `_notes`. The console keeps hold of it even while
 * it is out of the page.
 */
export const notes = {
	_showNotes(this: PresenterConsole): void {
		const { _notes: element, _presenter: presenter } = this;
		const index = presenter._slideShowNavigator.currentSlideIndex;
		if (!element || index === undefined) return;
		const html = presenter.getNotesHtml(index);
		// `||` rather than `??`, so that empty notes get the message too.
		const text = presenter.getNotes(index) || _('This slide has no notes.');
		const shown = html ? markup.sanitize(html) : `<p>${markup.escapeHtml(text)}</p>`;
		// Who is reading stays at their line when nothing has changed.
		if (element.dataset.shown === shown) return;
		// The string is kept beside the content because `innerHTML` may read back differently from
		// what was written, and the comparison would then fail.
		element.dataset.shown = shown;
		element.innerHTML = shown;
		element.scrollTop = 0;
	},

	_onToggleNotes(this: PresenterConsole, event: Event): void {
		// Whether the element is in the page is the only record of the state. While hidden it is
		// still updated by `_showNotes`, so it comes back with the current slide's notes.
		if (this._notes?.isConnected) this._onHideNotes(event);
		else this._onShowNotes();
		this._resize();
	},

	_onHideNotes(this: PresenterConsole, event?: Event): void {
		const separator = this._find('notes-separator');
		const scaler = this._find('textScaler');
		const button = this._find('notes');
		// Only made invisible: it has to stay in the page as the anchor after which `_onShowNotes`
		// inserts the notes.
		if (separator) separator.style.color = 'transparent';
		if (scaler) scaler.style.display = 'none';
		if (this._notes) this._notes.style.borderTopColor = 'transparent';
		this._notes?.remove();
		if (button) this.toggleButtonState(button, false);
		event?.stopPropagation();
	},

	_onShowNotes(this: PresenterConsole): void {
		const separator = this._find('notes-separator')!;
		separator.style.color = this._notes!.style.borderTopColor = '';
		this._find('textScaler')!.style.display = '';
		separator.after(this._notes!);
		this.toggleButtonState(this._find('notes')!, true);
	},

	_scaleNotes(this: PresenterConsole, factor: number): void {
		// With steps of 1.2 from 1, the second press down would give 0.69 and is held at 0.7; the
		// eighth press up would give 4.3 and is held at 4.
		this._notesScale = Math.min(LARGEST, Math.max(SMALLEST, this._notesScale * factor));
		this._notes?.style.setProperty('--notes-scale', String(this._notesScale));
	},

	/** Up and Down are theirs while they have the focus and more text than room. */
	_scrollsNotes(this: PresenterConsole, { key, target }: KeyboardEvent): boolean {
		const element = this._notes;
		const hasMore = element !== null && element.scrollHeight > element.clientHeight;
		// True makes the key listener skip the show's own handling, so the browser scrolls the
		// notes and the slide stays.
		return target === element && hasMore && (key === 'ArrowUp' || key === 'ArrowDown');
	},
};
