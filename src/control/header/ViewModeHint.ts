/** Points at the switch between the modes, when somebody types into a document that they only look at. */

import { app } from '../../core/app';

const TIME = 5000;

export class ViewModeHint {
	private readonly _element = document.createElement('div');
	private _timer?: number;

	constructor(private readonly _switch: HTMLElement) {
		this._element.className = 'vexa-tooltip view-mode-hint';
		this._element.role = 'status';
		this._element.popover = 'manual';
		_switch.append(this._element);
		// The menu of the modes opens in its place.
		_switch.addEventListener('click', () => this.hide(), { capture: true });
		_switch.addEventListener('animationend', () => _switch.classList.remove('attention'));
	}

	show(text: string): void {
		app.timerRegistry.clearTimeout(this._timer);
		this._timer = app.timerRegistry.setTimeout('view-mode-hint', () => this.hide(), TIME);
		this._switch.classList.add('attention');
		// Screen readers say what changes in front of them.
		this._element.showPopover();
		if (this._element.textContent !== text) this._element.textContent = text;
	}

	hide(): void {
		app.timerRegistry.clearTimeout(this._timer);
		this._element.hidePopover();
		this._element.textContent = '';
	}
}
