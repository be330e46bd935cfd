/** The menus for pictures and shapes. */

import { _VYX } from '../../app/commandTexts/commandLabel';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';
import { type Menu, separator } from './menuEntries';

/**
 * One entry per value. For -40, brightness gives the id "brightness-40", the label "-40%" and the
 * command `.vyx:GrafLuminance?Brightness:short=-40`.
 */
const percents = (command: string, argument: string, idPrefix: string, values: number[]): DropdownEntry[] =>
	values.map((value) => ({
		id: idPrefix + value,
		text: `${value}%`,
		vyx: `.vyx:${command}?${argument}:short=${value}`,
		img: 'insertgraphic',
	}));

/**
 * The modes share one command and differ in its number, so the order in the menu may change
 * freely, but the pairs of label and number may not.
 */
const colorMode = (text: string, mode: number): DropdownEntry => ({
	text,
	vyx: `.vyx:GrafMode?ColorMode:short=${mode}`,
	img: 'insertgraphic',
});

/**
 * The name is the end of the command, and the image is the whole command in lower case:
 * "RemoveNoise" gives `.vyx:GraphicFilterRemoveNoise` and "graphicfilterremovenoise".
 */
const effects = ['Invert', 'Sharpen', 'RemoveNoise', 'Popart', 'Sobel'].map((name): DropdownEntry => {
	const command = `GraphicFilter${name}`;
	return { text: _VYX(`.vyx:${command}`), vyx: `.vyx:${command}`, img: command.toLowerCase() };
});

/** The conversions of a shape stand in two menus, each with entries of its own. */
function convertShapeEntries(): DropdownEntry[] {
	const convert = (text: string, vyx: string, img: string): DropdownEntry => ({
		text,
		vyx,
		img,
		// Asked when the menu needs it. Anything but "enabled" disables the entry, also a state
		// that hasn't come yet or a map that isn't there.
		isEnabled: () => app.map?.stateChangeHandler?.getItemValue(vyx) === 'enabled',
	});
	return [
		convert(_('To Only Curves'), '.vyx:ChangeBezier', 'changebezier'),
		convert(_('To Areas'), '.vyx:convert_to_contour', 'convert_to_contour'),
		convert(_('To Only Lines'), '.vyx:ChangePolygon', 'changepolygon'),
	];
}

/**
 * Mostly actions of the client, with the conversions, which are commands to the engine, at the
 * end.
 */
const points: DropdownEntry[] = [
	{ text: _('Add Point'), img: 'bezierinsert', action: 'insertpathpoint', checked: false },
	{
		text: _('Eliminate Points'),
		img: 'beziereliminatepoints',
		action: 'eliminatepathpoints',
		checked: false,
	},
	separator(),
	{
		text: _('Close Path'),
		img: 'bezierclose',
		action: 'closepath',
		checked: false,
		// Depends on the path that is selected at the moment. If nothing is selected, or the
		// selection has no path, the chain ends in undefined and the entry is disabled.
		isEnabled: () =>
			app.definitions.graphicSelection.selectionSection?.pathGroup?.canBeClosedOrOpened() ?? false,
	},
	{ text: _('Simplify Curves'), img: 'beziereliminatepoints', action: 'simplifypathcurves' },
	{ text: _('Simplify All'), img: 'beziersimplifyall', action: 'simplifypathall' },
	separator(),
	...convertShapeEntries(),
];

/**
 * For brightness and contrast, which go both ways from 0. Transparency has a list of its own that
 * starts at 0.
 */
const steps = [-40, -20, 0, 20, 40];

/**
 * `convertShapeEntries` is called here a second time instead of sharing the entries in `points`:
 * writing into an entry of one menu must not change the other.
 */
export const objectMenus: Menu[] = [
	['PictureBrightness', percents('GrafLuminance', 'Brightness', 'brightness', steps)],
	['PictureContrast', percents('GrafContrast', 'Contrast', 'contrast', steps)],
	[
		'PictureTransparency',
		percents('GrafTransparence', 'Transparency', 'transparency', [0, 15, 30, 50, 65, 80, 95]),
	],
	[
		'PictureColorMode',
		[
			colorMode(_('Default'), 0),
			colorMode(_('Grayscale'), 1),
			colorMode(_('Black/White'), 2),
			colorMode(_('Watermark'), 3),
		],
	],
	['PictureEffectsMenu', effects],
	['ConvertShapeMenu', convertShapeEntries()],
	['EditPointsMenu', points],
];
