/** The borders of cells as buttons, for phones: each with a picture of its lines, and those that there are marked. */

import { QFUtil } from '../../../app/QFUtil';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { borderPresets, getBorderStyleVYXCommand } from '../../../protocol/borders';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { getCurrentColor } from '../../color/colorCommands';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { part } from '../../jsdialog/layout/frames';
import { borderLabels } from '../borderMenus';
import './entries.css';

/** Their states say which lines the selected cells have. */
const LINES = ['.vyx:BorderOuter', '.vyx:BorderInner'];
const LINE_COLOR = '.vyx:FrameLineColor';

export function mobileBorderSelector(
	parent: HTMLElement,
	data: WidgetJSON,
	builder: JSDialogBuilder,
): boolean {
	const { map, options } = builder;
	const container = builder._createIdentifiable(
		'div',
		`${options.cssClass} ui-mobileborderselector`,
		parent,
		data,
	);
	container.role = 'group';
	const label = part('div', `${options.cssClass} ui-text`, container);
	label.id = `${container.id}label`;
	label.textContent = _('Cell borders');
	container.setAttribute('aria-labelledby', label.id);

	const cells = borderLabels.map(([, text], at) => {
		const preset = at + 1;
		const cell = builder._createIdentifiable(
			'button',
			'vyxtoolbutton mobile-wizard ui-content vyxspan',
			container,
			{ type: data.type, id: `${data.id}-${preset}` },
		);
		cell.type = 'button';
		cell.role = 'checkbox';
		cell.ariaLabel = text;
		cell.disabled = data.enabled === false;
		const image = part('img', 'ui-content borderbutton', cell);
		image.id = `border-${preset}`;
		image.alt = '';
		QFUtil.setImage(image, `lc_fr0${preset}.svg`, map);
		cell.addEventListener('click', () => setBorderStyle(preset, lineColor(data, builder)));
		return { cell, image };
	});

	const markCurrent = () => {
		const current = currentPreset();
		cells.forEach(({ cell, image }, at) => {
			image.classList.toggle('selected', at + 1 === current);
			cell.ariaChecked = String(at + 1 === current);
		});
	};
	markCurrent();
	for (const command of LINES) map.stateChangeHandler.follow(command, markCurrent, builder.signal);
	return false;
}

/** The number of the preset with just the lines of the selected cells; 0 when there is none. */
function currentPreset(): number {
	const [outer, inner] = LINES.map(
		(command) => app.map.stateChangeHandler.getItemValue(command) as Record<string, unknown> | undefined,
	);
	const lines = [outer?.left, outer?.right, outer?.bottom, outer?.top, inner?.horizontal, inner?.vertical];
	return borderPresets.findIndex((flags) => flags.every((flag, at) => lines[at] === Boolean(flag))) + 1;
}

/** Cells without borders get the colour that was chosen last in the picker beside the buttons. */
function lineColor({ parent }: WidgetJSON, builder: JSDialogBuilder): string | undefined {
	const picker = parent && QFUtil.findItemWithAttributeRecursive<WidgetJSON>(parent, 'command', LINE_COLOR);
	if (!picker) return undefined;
	const state = Number.parseInt(String(builder.map.stateChangeHandler.getItemValue(LINE_COLOR)), 10);
	const chosen = /^#?([0-9a-f]{6})$/i.exec(app.colorLastSelection.get(LINE_COLOR) ?? '')?.[1];
	return state >= 0 || !chosen ? getCurrentColor(picker, builder) : `#${chosen}`;
}

/** Gives the selected cells the borders of a preset. Without a colour the engine takes the current one. */
export function setBorderStyle(preset: number, color?: string): void {
	const flags = borderPresets[preset - 1];
	if (!flags) return;
	const colorArgument = color ? `&Color:long=${Number.parseInt(color.replace('#', ''), 16)}` : '';
	app.map.sendVyxCommand(getBorderStyleVYXCommand(...flags) + colorArgument);
}
