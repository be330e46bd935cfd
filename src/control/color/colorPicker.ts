/** The colours from which people choose one for a command: a palette, their own, and those that they used last. */

import { app } from '../../core/app';
import { console } from '../../core/console';
import { _ } from '../../core/translate';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { widget } from '../jsdialog/builder/widgetTable';
import { MakeFocusCycle } from '../jsdialog/focus/focusables';
import { part } from '../jsdialog/layout/frames';
import { getCurrentColor, sendColorCommand } from './colorCommands';
import { moveInPicker } from './pickerKeys';
import './colorPicker.css';

interface PaletteEntry {
	/** Six digits. */
	Value: string;
	Name?: string;
	/** What binds the colour to the document's theme. */
	Data?: { ThemeIndex?: number };
	/** How much lighter than the theme's own colour, or darker. */
	Percentage?: number;
}

const DEFAULT_COLOR = 'F2F2F2';
/**
 * `shown` is how many colours appear, `count` how many grey ones stand in while nothing is stored.
 * `row` is the number that the arrow keys sort by: palette rows count from 0, so 8 and 9 come
 * after a palette of up to eight rows.
 */
const CUSTOM = { preference: 'customColor', shown: 4, row: 8, count: 5 };
const RECENT = { preference: 'recentColor', shown: 8, row: 9, count: 8 };

/** By their number in the theme. */
const themeColorTypeNames = () => [
	_('Dark 1'),
	_('Light 1'),
	_('Dark 2'),
	_('Light 2'),
	...[1, 2, 3, 4, 5, 6].map((accent) => _('Accent %1').replace('%1', String(accent))),
	_('Hyperlink'),
	_('Followed Hyperlink'),
];

/**
 * Chooses only the words on the button; its click sends "transparent" either way.
 */
const automaticCommands = new Set(['.vyx:FontColor', '.vyx:Color', '.vyx:Extrusion3DColor']);

/**
 * Builds the fixed parts once; `fill` then makes the colours, at the start and whenever another
 * palette is chosen. A click on a colour goes through `ColorRow`, which sends the command and
 * tells the builder's callback.
 */
export function colorPicker(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	const { cssClass } = builder.options;
	const picker = builder._createIdentifiable('div', 'ui-color-picker', parent, data);
	picker.tabIndex = -1;
	const header = part('div', 'ui-color-picker-header', picker);
	const label = part('label', cssClass, header);
	label.htmlFor = 'transparent-color-button';
	label.textContent = `${_('Color')}:`;
	const automatic = part('button', `${cssClass} ui-pushbutton auto-color-button`, header);
	automatic.type = 'button';
	automatic.id = 'transparent-color-button';
	automatic.textContent = automaticCommands.has(data.command ?? '') ? _('Automatic') : _('No fill');
	automatic.addEventListener('click', () => {
		sendColorCommand(builder, data, 'transparent');
		builder.callback('colorpicker', 'hidedropdown', data, '-1', builder);
	});

	const palettes = addPaletteSwitch(header, cssClass);
	const grid = part('div', `${cssClass} ui-color-picker-palette`, picker);
	grid.role = 'radiogroup';
	const custom = part('div', cssClass, picker);
	custom.id = 'ui-color-picker-custom';
	const recentLabel = part('div', cssClass, picker);
	recentLabel.id = 'ui-color-picker-recent-label';
	recentLabel.textContent = _('Recent');
	const recent = part('div', cssClass, picker);
	recent.id = 'ui-color-picker-recent';
	recent.role = 'radiogroup';
	recent.setAttribute('aria-labelledby', recentLabel.id);

	const fill = () => {
		// Made anew for each filling, because it reads the current colour once, when constructed.
		const colors = new ColorRow(data, builder);
		const rows = paletteOf(palettes.value);
		grid.replaceChildren();
		grid.style.gridTemplateColumns = `repeat(${rows[0]?.length ?? 0}, auto)`;
		grid.ariaLabel = palettes.selectedOptions[0]?.text ?? _('Palette');
		rows.forEach((row, at) => {
			row.forEach((entry, column) => {
				colors.add(grid, 'palette-color', entry, at, column);
			});
		});
		fillOwn(recent, 'recent-color', RECENT, colors);
		fillOwn(custom, 'custom-color', CUSTOM, colors);
	};
	/** The field stays, with the focus, and so do the other colours: a click may already be on its way to one. */
	const fillOwn = (section: HTMLElement, group: string, own: StoredRow, colors: ColorRow) => {
		for (const old of section.querySelectorAll('.ui-color-picker-entry')) old.remove();
		storedColors(own)
			.slice(0, own.shown)
			.forEach((Value, column) => {
				colors.add(section, group, { Value }, own.row, column);
			});
	};
	// Comes before the first `fill`, so that the label and the field stand ahead of the colours
	// appended to the same section.
	addCustomField(custom, () => fillOwn(custom, 'custom-color', CUSTOM, new ColorRow(data, builder)));
	// Can't move above `fillOwn`, a constant that `fill` needs to be assigned by then.
	fill();
	palettes.addEventListener('change', () => {
		window.prefs.set('colorPalette', palettes.value);
		fill();
	});
	// Listens on the picker, so it also serves colours that are made later. Keys from the palette
	// list or the text field pass through, as those have no `index`.
	picker.addEventListener('keydown', (event) => moveInPicker(event, picker));
	MakeFocusCycle(picker);
	return false;
}

/** Makes the colours of one picker. */
class ColorRow {
	/**
	 * In the form of the entries' values, "#ff0000" as "FF0000". An automatic colour stays "-1",
	 * which matches no six-digit entry.
	 */
	private readonly current: string;

	constructor(
		private readonly data: WidgetJSON,
		private readonly builder: JSDialogBuilder,
	) {
		this.current = getCurrentColor(data, builder).toUpperCase().replace('#', '');
	}

	/**
	 * `group` is the radio buttons' name, so one colour may be checked in the palette and among
	 * the recent ones at once. Within a group the browser keeps one checked: if the current colour
	 * is there several times, the last.
	 */
	add(parent: HTMLElement, group: string, entry: PaletteEntry, row: number, column: number): void {
		const value = entry.Value.toUpperCase();
		const color = part('input', `${this.builder.options.cssClass} ui-color-picker-entry`, parent);
		color.type = 'radio';
		color.name = group;
		color.value = value;
		color.checked = value === this.current;
		color.style.backgroundColor = `#${value}`;
		// `moveInPicker` reads the row from this: its `parseInt` stops at the colon, so "8:2" is
		// row 8.
		color.setAttribute('index', `${row}:${column}`);
		if (entry.Data) color.setAttribute('theme', JSON.stringify(entry.Data));
		color.ariaLabel = color.title = nameOf(value, entry);
		color.addEventListener('click', () => this.pick(color));
		// Space clicks a radio button by itself, but Enter doesn't, so it picks here. Its default
		// is prevented as it could submit a form around the picker.
		color.addEventListener('keydown', (event) => {
			if (event.key !== 'Enter') return;
			event.preventDefault();
			this.pick(color);
		});
	}

	/**
	 * The callback gets the theme's JSON if the colour has one, otherwise the six digits. Storing
	 * the colour doesn't redraw the recent row; the new order shows at the next `fill`.
	 */
	private pick(color: HTMLInputElement): void {
		const { data, builder } = this;
		const theme = color.getAttribute('theme') ?? undefined;
		sendColorCommand(builder, data, color.value, theme);
		builder.callback('colorpicker', 'hidedropdown', data, theme ?? color.value, builder);
		storeFirst(RECENT, color.value);
	}
}

function addPaletteSwitch(header: HTMLElement, cssClass: string): HTMLSelectElement {
	const label = part('label', cssClass, header);
	label.htmlFor = 'color-palette-listbox';
	label.textContent = `${_('Palette')}:`;
	const box = part('div', `${cssClass} ui-listbox-container color-palette-selector`, header);
	const palettes = part('select', `${cssClass} ui-listbox`, box);
	palettes.id = 'color-palette-listbox';
	palettes.ariaLabel = _('Color palette');
	const shown = shownPalette();
	palettes.append(
		...[...app.colorPalettes].map(([key, { name }]) => new Option(name, key, false, key === shown)),
	);
	return palettes;
}

/** The one that was chosen last, as long as it is there. */
function shownPalette(): string {
	// Palettes without rows are passed over. If the stored key has none, the standard palette is
	// tried, then the others in their order; if no palette has rows, the grid stays empty.
	const keys = [window.prefs.get('colorPalette', ''), 'StandardColors', ...app.colorPalettes.keys()];
	return keys.find((key) => paletteOf(key).length) ?? 'StandardColors';
}

/**
 * Tolerates palettes of a wrong shape: an unknown key gives no rows, and entries without a text
 * `Value` are dropped. A row that isn't a list becomes an empty one, so the rows after it keep
 * their numbers.
 */
function paletteOf(key: string): PaletteEntry[][] {
	const colors = app.colorPalettes.get(key)?.colors;
	if (!Array.isArray(colors)) return [];
	return colors.map((row) =>
		Array.isArray(row) ? row.filter((entry) => typeof entry?.Value === 'string') : [],
	);
}

function addCustomField(section: HTMLElement, refill: () => void): void {
	const label = part('label', '', section);
	label.id = 'ui-color-picker-custom-label';
	label.textContent = `${_('Custom')}:`;
	const field = part('input', 'jsdialog ui-edit ui-edit-input', section);
	field.id = 'ui-color-picker-custom-input';
	label.htmlFor = field.id;
	field.placeholder = '#FFF000';
	field.maxLength = 7;
	// Fires on Enter or when the focus leaves changed text. "#11aa22" and "11aa22" are both stored
	// as "11AA22"; "#fff" is dropped, and the field is emptied in either case. This only adds the
	// colour to the row: no command is sent until it is picked there.
	field.addEventListener('change', () => {
		const value = /^#?([0-9a-f]{6})$/i.exec(field.value)?.[1].toUpperCase();
		field.value = '';
		if (!value) return;
		storeFirst(CUSTOM, value);
		refill();
	});
}

type StoredRow = typeof CUSTOM;

/**
 * Nothing stored gives the grey defaults silently; text that can't be parsed, or isn't a list,
 * gives them with a warning. The error thrown below is caught right here for that.
 */
function storedColors({ preference, count }: StoredRow): string[] {
	const stored = window.prefs.get(preference);
	try {
		const colors = stored && JSON.parse(stored);
		if (Array.isArray(colors)) return colors.filter((color) => typeof color === 'string');
		if (stored) throw new Error('Not a list');
	} catch (error) {
		console.warn(`Cannot parse palette row from cache: "${stored}" :`, error);
	}
	return Array(count).fill(DEFAULT_COLOR);
}

/**
 * A colour that is already in the list moves to the front instead of appearing twice. The
 * comparison is exact, so callers must pass upper case, as both do.
 */
function storeFirst(row: StoredRow, color: string): void {
	const others = storedColors(row);
	if (others.includes(color)) others.splice(others.indexOf(color), 1);
	window.prefs.set(row.preference, JSON.stringify([color, ...others]));
}

/**
 * An entry with `Data` is looked up by its value among the theme colours: `ThemeIndex` 4 with
 * `Percentage` 40 gives "Accent 1, 40% Lighter", and -25 gives "Accent 1, 25% Darker". Otherwise
 * the entry's own name counts, then the general list of colour names.
 */
function nameOf(value: string, { Data, Name }: PaletteEntry): string {
	const isSame = (color: string) => color.toUpperCase() === value;
	const themed =
		Data &&
		paletteOf('ThemeColors')
			.flat()
			.find((entry) => isSame(entry.Value));
	if (themed) {
		const name = themeColorTypeNames()[themed.Data?.ThemeIndex ?? -1] ?? themed.Name ?? '';
		const percentage = themed.Percentage ?? 0;
		if (!percentage) return name;
		const text = percentage > 0 ? _('%1, %2% Lighter') : _('%1, %2% Darker');
		return text.replace('%1', name).replace('%2', String(Math.abs(percentage)));
	}
	return Name ?? app.colorNames.find(({ hexCode }) => isSame(hexCode))?.name ?? _('Unknown color');
}

export const colorWidgets = [widget('colorpicker', colorPicker)];
