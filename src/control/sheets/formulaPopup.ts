/** What helps people who write a formula stands below the caret, in the cell or in the bar. */

import './formulaPopup.css';

export function formulaPopup(className: string): HTMLElement {
	const popup = document.createElement('div');
	popup.className = `floating formula-popup ${className}`;
	popup.popover = 'manual';
	// Who presses there goes on typing.
	popup.addEventListener('mousedown', (event) => event.preventDefault());
	document.getElementById('formulabar-row')!.append(popup);
	return popup;
}
