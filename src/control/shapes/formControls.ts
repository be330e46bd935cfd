/** The controls of forms that people can draw, by the commands that make them, with their pictures in a square of 100 by 100. */

import { _VYX } from '../../app/commandTexts/commandLabel';
import { _ } from '../../core/translate';
import type { Choice } from './choices';

/**
 * A closed frame, to which several controls add their own strokes.
 */
const field = 'M5 30H95V70H5Z';
const picture = 'M20 70L42 42L58 60L68 50L82 70';

/**
 * Listed in the order of the gallery, five to a row. The path is drawn as lines, the area is
 * painted. Circles are arcs that end 0.1 beside their start, as at 50 and 49.9, before "Z" closes
 * them: SVG leaves out an arc that ends exactly where it starts.
 */
const pictures: Record<string, [path: string, area?: string]> = {
	Pushbutton: ['M5 28H95V72H5ZM28 50H72'],
	CheckBox: ['M18 18H82V82H18ZM32 51L45 65L69 35'],
	RadioButton: ['M50 14A36 36 0 1 1 49.9 14Z', 'M50 34A16 16 0 1 1 49.9 34Z'],
	Edit: [`${field}M18 40V60`],
	ListBox: ['M10 10H90V90H10ZM24 30H76M24 50H76M24 70H76'],
	ComboBox: [`${field}M66 30V70`, 'M73 45H88L80.5 57Z'],
	Label: ['M24 82L50 18L76 82M34 58H66'],
	GroupBox: ['M24 22H8V88H92V22H62M32 22H54'],
	DateField: ['M12 20H88V88H12ZM12 42H88M32 10V28M68 10V28'],
	TimeField: ['M50 12A38 38 0 1 1 49.9 12ZM50 26V50L66 60'],
	NumericField: ['M38 14L30 86M70 14L62 86M18 38H86M14 62H82'],
	CurrencyField: ['M50 28A22 22 0 1 1 49.9 28ZM16 16L34 34M84 16L66 34M16 84L34 66M84 84L66 66'],
	FormattedField: ['M76 20L24 80M30 18A12 12 0 1 1 29.9 18ZM70 58A12 12 0 1 1 69.9 58Z'],
	PatternField: [`${field}M18 60H32M42 60H56M66 60H80`],
	FileControl: [`${field}M64 30V70`, 'M70 56H75V61H70ZM78 56H83V61H78ZM86 56H91V61H86Z'],
	Imagebutton: [`M5 18H95V82H5Z${picture}`],
	ImageControl: [`M10 10H90V90H10Z${picture}`, 'M34 22A7 7 0 1 1 33.9 22Z'],
	ScrollBar: ['M5 36H95V64H5ZM24 36V64M76 36V64', 'M34 42H54V58H34Z'],
	SpinButton: ['M26 8H74V92H26ZM26 50H74', 'M50 20L61 37H39ZM50 80L61 63H39Z'],
};

/** The command "Edit" is called as what it does elsewhere. */
const nameOfControl = (command: string): string =>
	command === 'Edit' ? _('Text Box') : _VYX(`.vyx:${command}`);

/**
 * Names are looked up at each call. A control without an area gets an empty one, which `pictureOf`
 * skips; the others differ from their path, so they are painted like the ends of lines.
 */
export function formControls(): Choice[] {
	return Object.entries(pictures).map(([command, [path, area = '']]) => ({
		command,
		name: nameOfControl(command),
		path,
		area,
	}));
}
