/**
 * A control that the engine paints. The page shows its picture and reports the mouse and the keys; the engine answers
 * with another picture.
 */

import { ownPicture } from '../../../app/icons/ownPictures';
import { QFUtil } from '../../../app/QFUtil';
import { _ } from '../../../core/translate';
import type { DrawingAreaJSON, DrawnBorder } from '../../../protocol/dialogs/drawingAreas';
import { OnStateChange, setDisabled } from '../../jsdialog/builder/enabledState';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { widget } from '../../jsdialog/builder/widgetTable';
import { SetupA11yLabelForNonLabelableElement } from '../../jsdialog/focus/names';
import { drawnKeyOf } from './keys';
import { MouseReports } from './MouseReports';
import { showScene } from './scenePreview';
import './drawingArea.css';

/** Stays where it is while updates replace the area in it: people go on dragging. */
export interface DrawingAreaContainer extends HTMLElement {
	/** The area that the engine knows now. */
	getCurrent(): HTMLElement;
}

export function drawingArea(parent: HTMLElement, data: DrawingAreaJSON, builder: JSDialogBuilder): boolean {
	const replaced = builder._findReplaced(data);
	const isAlone = replaced !== undefined && replaced === builder._replaced;
	const area = createArea(isAlone ? parent : createContainer(parent, builder), data, builder);
	// The old picture shows until the new one has been decoded.
	const picture = replaced?.querySelector('img') ?? createPicture();
	picture.src = ownPicture(data.image?.replaceAll('\\', ''));
	if (data.imagewidth) picture.width = data.imagewidth;
	if (data.imageheight) picture.height = data.imageheight;
	area.prepend(picture);
	void showScene(area, data);
	return false;
}

function createContainer(parent: HTMLElement, builder: JSDialogBuilder): HTMLElement {
	const element = document.createElement('div');
	element.className = 'ui-drawing-area-container';
	const container = Object.assign(element, {
		getCurrent: () => element.firstElementChild as HTMLElement,
	});
	new MouseReports(container, builder);
	parent.append(container);
	return container;
}

function createArea(parent: HTMLElement, data: DrawingAreaJSON, builder: JSDialogBuilder): HTMLElement {
	const area = builder._createIdentifiable(
		'div',
		`${builder.options.cssClass} ui-drawing-area`,
		parent,
		data,
	);
	area.tabIndex = 0;
	// Screen readers leave its keys to it.
	area.role = data.borders ? 'group' : 'application';
	area.ariaLabel = _('Picture');
	SetupA11yLabelForNonLabelableElement(area, data, builder);
	if (data.enabled === false) setDisabled(area, true);
	OnStateChange(area, (enabled) => {
		area.ariaDisabled = enabled ? null : 'true';
	});
	if (data.borders) describeBorders(area, data.borders);

	area.addEventListener('keydown', (event) => {
		const key = drawnKeyOf(event);
		if (key === undefined || area.hasAttribute('disabled')) return;
		// The focus moves on.
		if (event.key !== 'Tab') event.preventDefault();
		builder.callback('drawingarea', 'keypress', area, key, builder);
	});
	return area;
}

function createPicture(): HTMLImageElement {
	const picture = document.createElement('img');
	// The area has a name.
	picture.alt = '';
	picture.ariaHidden = 'true';
	picture.className = 'ui-decorative-image';
	QFUtil.preventDrag(picture);
	// It shows in place of a picture that can't be had.
	picture.addEventListener('error', () => {
		picture.alt = picture.parentElement?.ariaLabel ?? '';
	});
	return picture;
}

/** Tells screen readers what the picture of a frame shows. */
function describeBorders(area: HTMLElement, borders: DrawnBorder[]): void {
	borders.forEach(({ name, show, dontcare, selected }, at) => {
		const border = document.createElement('span');
		border.id = `${area.id}-border-${at}`;
		border.className = 'visuallyhidden';
		border.role = 'checkbox';
		border.ariaChecked = dontcare ? 'mixed' : String(show === true);
		border.textContent = name ?? '';
		area.append(border);
		if (selected && !area.hasAttribute('aria-activedescendant')) {
			area.setAttribute('aria-activedescendant', border.id);
		}
	});
}

export const drawingAreaWidgets = [widget('drawingarea', drawingArea)];
