/**
 * The button at a field of the document where the user chooses one of several entries, and the list that it opens.
 */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import { twipsToCss } from '../../../geometry/units';
import { HTMLObjectSection } from '../HTMLObjectSection';
import { openChoiceList } from './choiceList';
import './fields.css';

export abstract class ChoiceButton extends HTMLObjectSection {
	protected readonly button = document.createElement('button');
	private list?: HTMLElement;

	/** It is as high as the field, in twips, and `width` CSS pixels wide. */
	constructor(
		name: string,
		width: number,
		private readonly height: number,
		position: SimplePoint,
		showSection = true,
	) {
		super(name, width, null, position, 'choice-button', showSection);
		this.button.type = 'button';
		// The keyboard opens the list from the text, with Alt and Down.
		this.button.tabIndex = -1;
		this.button.ariaLabel = _('Choose');
		this.button.ariaHasPopup = 'listbox';
		// A click leaves the keyboard to the document, until the list takes it.
		this.button.addEventListener('mousedown', (event) => event.preventDefault());
		this.button.addEventListener('click', () => this.openPopup());
		this.getHTMLObject().append(this.button);
	}

	protected abstract entries(): readonly string[];
	protected abstract chosen(): number;
	/** `entry` is its index. */
	protected abstract choose(entry: number): void;

	openPopup(): void {
		if (this.list) {
			this.list.hidePopover();
			return;
		}
		if (!this.entries().length) return;
		// What isn't on the page yet can't take the keyboard.
		this.placeElement();
		this.list = openChoiceList(this.button, this.entries(), this.chosen(), (entry) => this.choose(entry));
		this.list.addEventListener('toggle', ({ newState }) => {
			if (newState === 'closed') this.list = undefined;
		});
	}

	protected override placeElement(): void {
		super.placeElement();
		this.getHTMLObject().style.height = `${twipsToCss(this.height)}px`;
	}

	override onRemove(): void {
		const hadFocus = this.getHTMLObject().contains(document.activeElement);
		super.onRemove();
		if (hadFocus) app.map.focus();
	}
}
