/** What the label at a text of another person and the callout at one's own text are made of, and the times they share. */

import { QFUtil } from '../../../app/QFUtil';
import { app } from '../../../core/app';
import './locks.css';

/** Milliseconds that whoever has a text gets to answer who asks for it. */
export const approvalTime = 10_000;
/** For which what follows may still be on its way. */
export const approvalMargin = 5000;
/** For which a text that was taken without asking can be given back. */
export const undoTime = 5000;

export const getName = (viewId: number): string => app.map.getViewName(viewId) ?? '';

/** The colour of all that shows where the person works. */
export const getColor = (viewId: number): string =>
	QFUtil.rgbToHex(app.map._viewInfo.get(viewId)?.color ?? QFUtil.getViewIdColor(viewId));

/** The letters with which the first and the last word begin. */
export function initialsOf(name: string): string {
	const words = name.split(/\s+/).filter(Boolean);
	const ends = words.length > 1 ? [words[0], words.at(-1)!] : words;
	return ends
		.map(([letter]) => letter)
		.join('')
		.toUpperCase();
}

/** The person's picture, or initials. The name stands beside it for screen readers. */
export function createAvatar(viewId: number): HTMLElement {
	const avatar = createSpan('shape-lock-avatar');
	avatar.ariaHidden = 'true';
	avatar.title = getName(viewId);
	avatar.style.borderColor = getColor(viewId);
	if (app.map._viewInfo.get(viewId)?.userextrainfo?.avatar) {
		const image = document.createElement('img');
		image.alt = '';
		QFUtil.setUserImage(image, app.map, viewId);
		avatar.append(image);
	} else avatar.textContent = initialsOf(getName(viewId));
	return avatar;
}

export function createSpan(className: string, text = ''): HTMLSpanElement {
	const span = document.createElement('span');
	span.className = className;
	span.textContent = text;
	return span;
}

export function createButton(text: string, run: () => void): HTMLButtonElement {
	const button = document.createElement('button');
	button.type = 'button';
	button.className = 'button shape-lock-button';
	button.textContent = text;
	button.addEventListener('click', run);
	return button;
}

/** Fills from one side to the other. `elapsed` is what has passed of the time already. */
export function fillProgress(bar: HTMLElement, duration: number, elapsed = 0): void {
	for (const animation of bar.getAnimations()) animation.cancel();
	const steps = { transform: ['scaleX(0)', 'scaleX(1)'] };
	bar.animate(steps, { duration, delay: -elapsed, fill: 'forwards' });
}

/** The document below hears nothing of presses there, and keeps the keyboard. Escape leads back to it. */
export function keepPresses(element: HTMLElement): void {
	element.addEventListener('mousedown', (event) => event.preventDefault());
	for (const type of ['mousedown', 'mouseup', 'click', 'dblclick']) {
		element.addEventListener(type, (event) => event.stopPropagation());
	}
	element.addEventListener('keydown', (event) => {
		if (event.key !== 'Escape') return;
		event.preventDefault();
		event.stopPropagation();
		app.map.focus();
	});
}
