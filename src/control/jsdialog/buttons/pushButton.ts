/** Buttons with a label: the answers of a dialog, and whatever else is pressed in it. */

import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { SynchronizeDisabledState, setDisabled } from '../builder/enabledState';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { widget } from '../builder/widgetTable';
import type { JSDialogCallback } from '../builder/widgetTypes';
import { SetupA11yLabelForLabelableElement } from '../focus/names';
import './buttons.css';

export interface PushButtonJSON extends WidgetJSON {
	isToggle?: boolean;
	/** Enter presses it, wherever the focus is in the window. */
	has_default?: boolean;
}

export function pushButton(
	parent: HTMLElement,
	data: PushButtonJSON,
	builder: JSDialogBuilder,
	callback?: JSDialogCallback,
): boolean {
	const { cssClass, isMessageBox } = builder.options;
	const id = data.id ?? '';
	const wrapper = builder._createIdentifiable('div', `${cssClass} ui-pushbutton-wrapper`, parent, data);
	const button = document.createElement('button');
	button.id = `${wrapper.id}-button`;
	button.className = `${cssClass} ui-pushbutton`;
	button.type = data.has_default ? 'submit' : 'button';
	button.textContent = builder._cleanText(data.text);
	const accessKey = builder._getAccessKeyFromText(data.text);
	builder._setAccessKey(button, accessKey);
	builder._stressAccessKey(button, accessKey);
	wrapper.append(button);

	if (data.enabled === false) for (const part of [wrapper, button]) setDisabled(part, true);
	SynchronizeDisabledState(wrapper, [button]);
	if (data.isToggle) wrapper.classList.add('ui-toggle');
	if (data.isToggle && data.checked === true) wrapper.classList.add('checked');
	button.addEventListener('click', () => {
		const response = builder._responses.get(id);
		if (callback) callback('pushbutton', 'click', wrapper, data.command, builder);
		else if (response !== undefined) {
			if (isMessageBox) setDisabled(button, true);
			builder.callback('responsebutton', 'click', { id }, response, builder);
		} else {
			builder.callback('pushbutton', data.isToggle ? 'toggle' : 'click', wrapper, data.command, builder);
		}
	});
	SetupA11yLabelForLabelableElement(parent, button, data, builder);
	if (data.hidden) wrapper.style.display = 'none';
	return false;
}

export const buttonWidgets = [widget('pushbutton', pushButton)];
