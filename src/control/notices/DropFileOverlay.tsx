/** Covers the window of a desktop app while a file is dragged over it. */

import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import './dropFileOverlay.css';

let overlay: HTMLElement | undefined;

export const DropFileOverlay = {
	show(): void {
		overlay ??= createOverlay();
		overlay.classList.add('is-visible');
	},

	hide(): void {
		overlay?.classList.remove('is-visible');
	},
};

function createOverlay(): HTMLElement {
	const element = (
		<div class="druv-drop-overlay" aria-hidden="true">
			<div class="druv-drop-overlay-card">
				<div class="druv-drop-overlay-icon" />
				<div class="druv-drop-overlay-text">{_('Drop file to open')}</div>
			</div>
		</div>
	);
	document.body.append(element);
	return element;
}
