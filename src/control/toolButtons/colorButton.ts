/** A button that applies the colour that was chosen last for its command, with an arrow for another one. */

import { app } from '../../core/app';
import { addColorPreview, getCurrentColor, sendColorCommand } from '../color/colorCommands';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { menuButton, type ToolButtonJSON } from './toolButton';

const MENU = ':ColorPickerMenu';

/** Its id ends in the name of the menu, as the client's bars write it, or the engine names its type. */
export function colorPickerButton(
	parent: HTMLElement,
	description: ToolButtonJSON,
	builder: JSDialogBuilder,
): boolean {
	// The builder's title for the id comes before the engine's text. It is cleaned once here,
	// since it serves as both the button's text and its tooltip.
	const { map } = builder;
	const title = builder._getTitleForControlWithId(description.id) ?? description.text;
	const data = { ...description, text: builder._cleanText(title) };
	// Text documents use another command for the same button. The swap has to come before the id,
	// the remembered colour and the followed state, which are all keyed by the command.
	if (data.command === '.vyx:Color' && map.getDocType() === 'text') data.command = '.vyx:FontColor';
	const { command } = data;
	if (!command) return false;
	// An empty id is filled as well: ".vyx:FontColor" gives "FontColor", then
	// "FontColor:ColorPickerMenu".
	data.id ||= command.replace(/^\.vyx:/, '');
	if (!data.id.includes(MENU)) data.id += MENU;

	// Reads the colour at the moment of the click, so a choice made after building counts. With
	// none remembered, the click sends nothing.
	const apply = () => {
		const color = app.colorLastSelection.get(command)?.replace('#', '');
		if (color) sendColorCommand(builder, data, color);
	};
	const { container, button, label } = menuButton(
		parent,
		{
			...data,
			noLabel: data.type !== 'bigtoolitem',
			applyCallback: apply,
			menu: [{ ...data, type: 'colorpicker' }],
		},
		builder,
	);
	container.classList.add('has-colorpicker');
	const sample = document.createElement('span');
	sample.className = 'selected-color';
	if (label) label.before(sample);
	else button.append(sample);

	const update = () => {
		if (container.hasAttribute('disabled')) return;
		// A remembered colour wins over the current one. Storing the result gives the main part of
		// the button something to apply before anyone has picked a colour.
		const known = app.colorLastSelection.get(command) ?? getCurrentColor(data, builder);
		app.colorLastSelection.set(command, known);
		const digits = known.replace('#', '').toLowerCase();
		// No colour comes either as the word or as the number -1. "#ff0000" is neither, and paints
		// the sample as "#ff0000".
		const isNone = known === 'transparent' || Number.parseInt(known, 10) === -1;
		sample.style.background = isNone ? 'transparent' : `#${digits}`;
		sample.style.borderColor = digits === '000000' ? '#6a6a6a' : 'var(--color-border)';
		const name = app.colorNames.find(({ hexCode }) => hexCode.toLowerCase() === digits)?.name;
		if (data.text) container.dataset.vexatip = name ? `${data.text} (${name})` : data.text;
	};
	addColorPreview({ command, update }, builder.signal);
	update();
	map.stateChangeHandler.follow(command, update, builder.signal);
	return false;
}
