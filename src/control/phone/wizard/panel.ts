/** The panel at the bottom of a phone's screen: a bar with the way back and the title, and the windows below it. */

import { _ } from '../../../core/translate';
import { part } from '../../jsdialog/layout/frames';
import './wizard.css';

export interface Panel {
	element: HTMLElement;
	back: HTMLButtonElement;
	title: HTMLElement;
	/** Takes the place of the title. */
	tabs: HTMLElement;
	content: HTMLElement;
}

export function createPanel(signal: AbortSignal): Panel {
	const element = part('section', 'mobile-wizard', document.body);
	element.id = 'mobile-wizard';
	element.role = 'dialog';
	element.hidden = true;
	// It has the focus where nothing in it is written in: an on-screen keyboard would cover half of it.
	element.tabIndex = -1;
	const bar = part('div', '', element);
	bar.id = 'mobile-wizard-titlebar';
	const back = part('button', '', bar);
	back.id = 'mobile-wizard-back';
	back.type = 'button';
	const title = part('h2', '', bar);
	title.id = 'mobile-wizard-title';
	const tabs = part('div', '', bar);
	tabs.id = 'mobile-wizard-tabs';
	const content = part('div', '', element);
	content.id = 'mobile-wizard-content';
	element.setAttribute('aria-labelledby', title.id);
	stayAboveKeyboard(element, signal);
	return { element, back, title, tabs, content };
}

/** Some browsers lay the on-screen keyboard over the page, others make the page smaller. */
function stayAboveKeyboard(element: HTMLElement, signal: AbortSignal): void {
	const view = window.visualViewport;
	if (!view) return;
	const follow = () => {
		// Pinching makes the visible part smaller too.
		const covered = view.scale > 1.01 ? 0 : Math.max(0, innerHeight - view.height - view.offsetTop);
		element.style.setProperty('--keyboard-height', `${covered}px`);
		const { activeElement } = document;
		if (element.contains(activeElement)) activeElement!.scrollIntoView({ block: 'nearest' });
	};
	for (const event of ['resize', 'scroll']) view.addEventListener(event, follow, { signal });
}

export function showBack({ back }: Panel, isTop: boolean): void {
	back.classList.toggle('close-button', isTop);
	back.ariaLabel = isTop ? _('Close') : _('Back');
}
