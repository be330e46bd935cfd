/**
 * Shows where the link under the caret leads, and opens, copies, changes or removes it. The caret stays in the text; F6 takes the
 * keyboard to the pop-up, and Escape back.
 */

import { sanitizeUrl } from '@braintree/sanitize-url';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { SimplePoint } from '../../geometry/SimplePoint';
import { HTMLObjectSection } from './HTMLObjectSection';
import './URLPopUpSection.css';

/** Between the pop-up and the line with the link, in CSS pixels. */
const GAP = 6;

export class URLPopUpSection extends HTMLObjectSection {
	private static current?: URLPopUpSection;

	private constructor(url: string, position: SimplePoint, canChange: boolean) {
		super('URL PopUp', null, null, position, 'floating url-popup');
		const element = this.getHTMLObject();
		element.role = 'group';
		element.ariaLabel = _('Link');
		element.setAttribute('aria-keyshortcuts', 'F6');
		element.append(
			createTarget(url),
			createButton(_('Copy'), () => app.map._clip.copyText(url)),
			...(canChange ? createChanges(url) : []),
		);
		// A click leaves the keyboard to the document.
		element.addEventListener('mousedown', (event) => event.preventDefault());
		element.addEventListener('keydown', (event) => {
			if (event.key !== 'Escape') return;
			event.preventDefault();
			event.stopPropagation();
			app.map.focus();
		});
	}

	/**
	 * `position` is the top left corner of what the pop-up belongs to. The link of a page comes from the page's own
	 * list (`linkIsClientSide`), that of a text from the engine.
	 */
	static showURLPopUP(url: string, position: SimplePoint, _third?: unknown, linkIsClientSide = false): void {
		URLPopUpSection.closeURLPopUp();
		URLPopUpSection.current = new URLPopUpSection(url, position, !linkIsClientSide && canChangeLinks());
		app.sectionContainer.addSection(URLPopUpSection.current);
	}

	/** Goes where the link leads, as a press in the pop-up does. */
	static follow(url: string): void {
		createTarget(url).click();
	}

	static closeURLPopUp(): void {
		const { current } = URLPopUpSection;
		if (current) app.sectionContainer.removeSection(current.name);
	}

	static isOpen(): boolean {
		return URLPopUpSection.current !== undefined;
	}

	static getCurrent(): URLPopUpSection | undefined {
		return URLPopUpSection.current;
	}

	override onRemove(): void {
		const hadFocus = this.getHTMLObject().contains(document.activeElement);
		super.onRemove();
		URLPopUpSection.current = undefined;
		if (hadFocus) app.map.focus();
	}

	/** Takes the keyboard from the text. */
	focus(): void {
		this.getHTMLObject().querySelector<HTMLElement>('a, button')?.focus({ preventScroll: true });
	}

	/** Above the line, or below it where there is no room. */
	protected override placeElement(): void {
		super.placeElement();
		const element = this.getHTMLObject();
		const [left, top] = this.htmlPosition;
		const lineHeight = app.file.textCursor.rectangle.cHeight;
		const isRoomAbove = top - element.offsetHeight - GAP >= 0;
		const y = isRoomAbove ? `calc(-100% - ${GAP}px)` : `${lineHeight + GAP}px`;
		const beyond = left + element.offsetWidth - app.sectionContainer.getWidth() / app.dpiScale;
		element.style.transform = `translate(${-Math.max(0, beyond)}px, ${y})`;
	}
}

/** Whoever reads, and texts whose letters lead nowhere by themselves, have no window for it. */
function canChangeLinks(): boolean {
	const { map } = app;
	return map.isEditMode() && map.stateChangeHandler.getItemValue('.vyx:HyperlinkDialog') !== 'disabled';
}

/** An address that is written out is a link as long as it stands there. */
function createChanges(url: string): HTMLElement[] {
	const isWrittenOut = app.file.textCursor.link?.text === url;
	const run = (command: string) => () => app.map.sendVyxCommand(command);
	return [
		createButton(_('Edit'), run('.vyx:EditHyperlink')),
		...(isWrittenOut ? [] : [createButton(_('Remove'), run('.vyx:RemoveHyperlink'))]),
	];
}

/** The address is text of the document: it becomes a link only when it leads somewhere and runs nothing. */
function createTarget(url: string): HTMLElement {
	const bookmark = /^#(.+)/s.exec(url)?.[1];
	if (bookmark) {
		const button = createButton(url, () => app.map._docLayer.goToTarget(bookmark));
		button.className = 'url-popup-target';
		return button;
	}
	const address = sanitizeUrl(url);
	const isSafe = address !== 'about:blank' && URL.canParse(address);
	const target = document.createElement(isSafe ? 'a' : 'span');
	target.className = 'url-popup-target';
	target.textContent = target.title = url;
	if (target instanceof HTMLAnchorElement) {
		target.href = address;
		target.target = '_blank';
		target.rel = 'noopener noreferrer';
	}
	return target;
}

function createButton(text: string, run: () => void): HTMLButtonElement {
	const button = document.createElement('button');
	button.type = 'button';
	button.textContent = text;
	button.addEventListener('click', run);
	return button;
}
