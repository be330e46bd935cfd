/** Buttons with a label or a picture: the answers of a dialog, and whatever else is pressed in it. */

import { QFUtil } from '../../../app/QFUtil';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { Tooltip } from '../../tooltips/Tooltip';
import { SynchronizeDisabledState, setDisabled } from '../builder/enabledState';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { updateInPlace } from '../builder/updateInPlace';
import { widget } from '../builder/widgetTable';
import { SetupA11yLabelForLabelableElement } from '../focus/names';
import './buttons.css';

interface PushButtonJSON extends WidgetJSON {
	isToggle?: boolean;
	/** Enter presses it, wherever the focus is in the window. */
	has_default?: boolean;
}

/**
 * Puts a real button inside a wrapper. The wrapper has the widget's own id and carries the
 * `checked` and `ui-toggle` marks, while the button takes focus, clicks and the aria states.
 * `fill` gives it its content, and a click ends in `report`, unless a fix is held back because a
 * dialog is open.
 */
function pushButton(parent: HTMLElement, data: PushButtonJSON, builder: JSDialogBuilder): boolean {
	const { options, map } = builder;
	const { cssClass } = options;
	const id = data.id ?? '';
	const isSmall = window.mode.isSmallScreenDevice();
	const classes = `${cssClass} ui-pushbutton-wrapper ${isSmall ? '' : 'd-flex justify-content-center'}`;
	const wrapper = builder._createIdentifiable('div', classes, parent, data);
	const button = document.createElement('button');
	// `report` finds the other answers of a message box by this suffix, so both places must change
	// together.
	button.id = `${wrapper.id}-button`;
	button.className = `${cssClass} ui-pushbutton`;
	// A form's submit button is what the browser presses on Enter, which is how `has_default`
	// works from another field.
	button.type = data.has_default ? 'submit' : 'button';
	button.tabIndex = 0;
	builder._setAccessKey(button, builder._getAccessKeyFromText(data.text));
	wrapper.append(button);
	if (cssClass === 'notebookbar') builder._preventDocumentLosingFocusOnClick(button);
	const label = builder._cleanText(data.text);
	fill(button, data, label, builder);

	// Only the owner may set another password.
	const isForbidden = id === 'changepass' && map.wopi?.IsOwner === false;
	// Only an explicit false disables; a description without `enabled` leaves the button usable.
	if (data.enabled === false || isForbidden) for (const part of [wrapper, button]) setDisabled(part, true);
	SynchronizeDisabledState(wrapper, [button]);
	if (data.isToggle) wrapper.classList.add('ui-toggle');
	// Both must be exactly true, so a plain button that comes with `checked` is not marked. The
	// result is passed as the force argument, so calling it twice with the same data changes
	// nothing.
	const show = ({ isToggle, checked }: PushButtonJSON) =>
		wrapper.classList.toggle('checked', isToggle === true && checked === true);
	show(data);
	if (!isForbidden) updateInPlace(wrapper, data, ['checked'], show);
	button.addEventListener('click', (event) => {
		// Its form may be gone by the time the browser would submit it.
		event.preventDefault();
		// What a fix opens can't lie over another dialog.
		const isBlocked = map.dialog?.hasOpenedDialog() || map.jsdialog?.hasDialogOpened();
		if (id.startsWith('accessibilityCheckEntryFixButton') && isBlocked) map.dialog?.blinkOpenDialog();
		else report(wrapper, button, data, builder);
	});

	SetupA11yLabelForLabelableElement(parent, button, data, builder);
	// An empty string falls through to the next source. The tooltip is attached only when there is
	// no visible label, as on a button with just a picture.
	const tooltip = builder._cleanText(data.tooltip || data.aria?.label || data.text);
	if (!label && tooltip) {
		button.dataset.vexatip = tooltip;
		Tooltip.attachEventListener(button, map);
	}
	const { role, pressed, expanded, haspopup } = data.aria ?? {};
	if (role) button.role = role;
	// False is written out as "false", since it tells a toggle that is off from a button that is
	// no toggle. Only a missing value leaves the attribute away.
	if (typeof pressed === 'boolean') button.ariaPressed = String(pressed);
	if (typeof expanded === 'boolean') button.ariaExpanded = String(expanded);
	if (haspopup) button.ariaHasPopup = 'true';
	if (data.hidden) wrapper.style.display = 'none';
	return false;
}

/** A picture, a label or both. An icon of our own is the first choice. */
function fill(button: HTMLElement, data: PushButtonJSON, label: string, builder: JSDialogBuilder): void {
	const { image: bitmap, icon = '', iconpath = '', symbol } = data;
	const { map } = builder;
	const picture = document.createElement('img');
	picture.alt = '';
	const own = QFUtil.getIconNameOfIconPath(iconpath) || QFUtil.getIconNameOfIcon(icon);
	const isIconName = bitmap?.startsWith('lc_');
	// The order of the branches is the order of preference: own icon, `lc_` name without a label,
	// any other engine image, symbol, and last the bare label.
	if (own) QFUtil.showEngineImage(picture, data, map);
	else if (bitmap && isIconName && !label) {
		QFUtil.setImage(picture, QFUtil.getIconNameOfIcon(bitmap) || bitmap, map);
	} else if (bitmap || QFUtil.hasEngineImage(data)) QFUtil.showEngineImage(picture, data, map);
	else if (symbol) QFUtil.setImage(picture, `symbol_${symbol}.svg`, map);
	else {
		// The picture made above is dropped here, and the button gets no `has-img` layout.
		button.textContent = label;
		builder._stressAccessKey(button, builder._getAccessKeyFromText(data.text));
		return;
	}
	const classes = 'has-img d-flex align-content-center justify-content-center align-items-center';
	// `classList.add` throws on a name with blanks in it, hence the split.
	button.classList.add(...classes.split(' '));
	button.append(picture);
	// A symbol speaks for itself.
	if (!label || (symbol && !own && !bitmap)) return;
	const text = document.createElement('span');
	text.textContent = label;
	builder._stressAccessKey(text, builder._getAccessKeyFromText(data.text));
	button.append(text);
}

/**
 * A button whose id is in `_responses` answers the dialog with its response; any other sends a
 * plain click or toggle with its command. The check is against undefined, so a response of 0 still
 * counts as an answer.
 */
function report(
	wrapper: HTMLElement,
	button: HTMLElement,
	data: PushButtonJSON,
	builder: JSDialogBuilder,
): void {
	const { id = '', command, isToggle } = data;
	const response = builder._responses.get(id);
	if (response === undefined) {
		builder.callback('pushbutton', isToggle ? 'toggle' : 'click', wrapper, command, builder);
		return;
	}
	if (builder.options.isMessageBox) {
		// One answer is enough, whichever it was.
		for (const other of builder._responses.keys()) {
			// The other answers stand outside this wrapper, so the search starts at the form
			// around them. The pressed button is among those disabled.
			const answer = builder._findElement(button.closest('form') ?? wrapper, `${other}-button`);
			if (answer) setDisabled(answer, true);
		}
	}
	builder.callback('responsebutton', 'click', { id }, response, builder);
}

export const buttonWidgets = [widget('pushbutton', pushButton)];
