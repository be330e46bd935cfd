/** From a picked colour to the engine's command, and from a command's state to its colour. */

import { app } from '../../core/app';
import { elementIdOf, type WidgetJSON } from '../../protocol/dialogs/widgets';
import { engineWidget } from '../jsdialog/builder/engineWidgets';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';

/** Without a colour of their own these follow what is around them. */
const automaticCommands = new Set(['.vyx:CharBackColor', '.vyx:BackgroundColor', '.vyx:Extrusion3DColor']);

/** A sample of the colour that a button would apply. */
interface ColorPreview {
	command: string;
	update: () => void;
}

const colorPreviews = new Set<ColorPreview>();

/** Until the button goes, whose `signal` it is. */
export function addColorPreview(preview: ColorPreview, signal: AbortSignal): void {
	colorPreviews.add(preview);
	signal.addEventListener('abort', () => colorPreviews.delete(preview));
}

/** "#" and six digits, or "-1" for a colour that the engine chooses. */
export function getCurrentColor({ id, command = '' }: WidgetJSON, builder: JSDialogBuilder): string {
	const state = builder.map.stateChangeHandler.getItemValue(command);
	const known = typeof state === 'object' ? Number.NaN : Number.parseInt(String(state), 10);
	const ofWidget = known >= 0 ? known : builder._getVyxStateForItemId(id, builder);
	const color = ofWidget >= 0 ? ofWidget : automaticCommands.has(command) ? -1 : 0;
	return color < 0 ? String(color) : `#${color.toString(16).padStart(6, '0')}`;
}

/** `color` is six digits without "#", "transparent" or "-1"; `themeData` binds it to the document's theme. */
export function sendColorCommand(
	{ map }: JSDialogBuilder,
	data: WidgetJSON,
	color: string,
	themeData?: string,
): void {
	const id = elementIdOf(data.id ?? '');
	const widget = engineWidget(id);
	if (widget?.member) {
		const state = recordOf(map.stateChangeHandler.getItemValue(widget.command));
		// Until the engine has told of its gradient there is none to change.
		if (!state) return;
		const json = JSON.stringify({ ...state, [widget.member]: color });
		map.sendVyxCommand(`${widget.command}?${nameOf(widget.command)}JSON:string=${json}`);
		return;
	}
	if (id === 'LB_GLOW_COLOR') {
		if (color === 'transparent') return;
		const theme = themeData ? JSON.parse(themeData) : { ThemeIndex: -1, Transformations: [] };
		const state = recordOf(map.stateChangeHandler.getItemValue('.vyx:GlowEffect'));
		const json = JSON.stringify({ ...state, Color: { ...theme, RGB: color } });
		map.sendVyxCommand(`.vyx:GlowEffect?GlowEffect.JSON:string=${json}`);
		return;
	}

	data.command = widget?.command ?? data.command ?? '';
	const { command } = data;
	const name = nameOf(command);
	const value = numberOf(color);
	map.stateChangeHandler.setItemValue(command, value);
	map.sendVyxCommand(command, {
		[`${name}.Color`]: { type: 'long', value },
		...(themeData && { [`${name}.ComplexColorJSON`]: { type: 'string', value: themeData } }),
	});
	app.colorLastSelection.set(command, color);
	for (const preview of colorPreviews) if (preview.command === command) preview.update();
}

function nameOf(command: string): string {
	return command.replace(/^\.vyx:/, '');
}

function numberOf(color: string): number {
	if (color === 'transparent') return -1;
	return Number.parseInt(color, 16) || Number.parseInt(color, 10) || 0;
}

function recordOf(state: unknown): object | undefined {
	return typeof state === 'object' && state !== null ? state : undefined;
}
