/** The menu for a new slide: its layouts, and the ways to other kinds of slides. */

import { QFUtil } from '../../../app/QFUtil';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { part } from '../../jsdialog/layout/frames';
import { closeMenu, horizontalSeparator } from './menuParts';
import './entries.css';

/**
 * The description of the layouts themselves, which the builder turns into widgets like any other
 * part of a dialog.
 */
export interface SlideLayoutJSON extends WidgetJSON {
	gridContent: WidgetJSON;
}

export function createSlideLayoutEntryWidget(data: SlideLayoutJSON, builder: JSDialogBuilder): HTMLElement {
	const { map } = builder;
	const container = document.createElement('div');
	container.className = 'slidelayout-popup-container';
	builder.build(part('div', '', container), [data.gridContent]);
	horizontalSeparator(container);
	const overview = createSlideLayoutButton('newcanvasslide', _('Overview'));
	// Read once, while the menu is being built; a later change of the state doesn't reach a button
	// that is already there.
	overview.disabled = !map.stateChangeHandler.statusOf('.vyx:InsertCanvasSlide').isEnabled;
	overview.addEventListener('click', () => {
		map.sendVyxCommand('.vyx:InsertCanvasSlide');
		closeMenu(data, builder);
	});
	container.append(overview);
	// Both are needed: support for importing slides, and a registered action for the button to
	// dispatch.
	const canImport = app.slidra.isSlideImportSupported() && app.dispatcher.actionsMap.has('importslides');
	// Without edit mode or a way to import, the menu ends after the overview button.
	if (!map.isEditMode() || !canImport) return container;

	const importing = createSlideLayoutButton('importslides-entry', _('Import your slides'));
	const icon = document.createElement('img');
	icon.alt = '';
	QFUtil.setImage(icon, 'plus.svg', map);
	// The icon goes in after the label was set, because setting textContent removes whatever the
	// button held before.
	importing.prepend(icon);
	// Here the menu closes first, and only then does the import start.
	importing.addEventListener('click', () => {
		closeMenu(data, builder);
		app.dispatcher.dispatch('importslides');
	});
	container.append(importing);
	return container;
}

/**
 * Gives the button its label but no listener; the caller adds that and puts the button into the
 * menu.
 */
function createSlideLayoutButton(id: string, label: string): HTMLButtonElement {
	const button = document.createElement('button');
	button.type = 'button';
	button.id = id;
	button.className = 'ui-combobox-entry slidelayout-button';
	button.textContent = label;
	return button;
}
