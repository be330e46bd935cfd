/**
 * The gallery of table styles in the bar of spreadsheets; `app.tableStyles`. The engine tells which styles there are
 * and how the table at the cell cursor is set; the pictures are drawn here.
 */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { CommandState } from '../../../protocol/commands';
import type { IconViewEntry } from '../../../protocol/dialogs/iconViews';
import {
	type TableSettings,
	type TableStyle,
	tableSettingsCommand,
	tableStylesCommand,
	writeTableSettings,
} from '../../../protocol/tableStyles';
import type { DropdownEntry } from '../../jsdialog/dropdown/DropdownEntry';
import { OpenDropdown } from '../../jsdialog/dropdown/dropdowns';
import { CloseAllDropdowns } from '../../jsdialog/dropdown/openDropdowns';
import { orderBar, updateBar } from './bar';
import { describeTableStyles, TABLE_STYLES } from './description';
import { customTableStyleSvg, darkTableStyleSvg, lightTableStyleSvg, mediumTableStyleSvg } from './previews';

type Group = 'light' | 'medium' | 'dark' | 'other';

type LayoutEntry = { isSeparator: true; text: string } | { isSeparator: false; style: TableStyle };

const NONE = 'None';

/** The client's own commands, each for a part of the table's look. */
export const tableSwitches = [
	['tableheaderrow', 'ContainsHeader'],
	['tablebandedrows', 'UseRowStripes'],
] as const;

/** Which entry the menu is for, and where the pointer is. */
export interface MenuPlace {
	row: unknown;
	clientX: number;
	clientY: number;
}

const families = [
	['Light', lightTableStyleSvg],
	['Medium', mediumTableStyleSvg],
	['Dark', darkTableStyleSvg],
] as const;

export class TableStylesService {
	static readonly groupOrder: Record<Group, number> = { light: 1, medium: 2, dark: 3, other: 4 };

	/** In the order of the gallery: an entry's row is the place here. */
	styles: readonly TableStyle[] = [];
	enabled = true;
	private menuAnchor?: HTMLElement;

	/** Which section of the gallery has the style. */
	static getGroup(name: string): Group {
		const groups = ['light', 'medium', 'dark'] as const;
		return groups.find((group) => name.toLowerCase().includes(group)) ?? 'other';
	}

	static getGroupLabel(group: Group): string {
		return { light: _('Light'), medium: _('Medium'), dark: _('Dark'), other: _('Custom') }[group];
	}

	static getNoneStyle(): TableStyle {
		return { Name: NONE, UIName: _('None'), Elements: [] };
	}

	// --- What the engine tells

	onCommandState({ commandName, state, enabled }: CommandState): void {
		if (commandName === tableStylesCommand && state) {
			this.readStyles(state);
			this.update();
		} else if (commandName === tableSettingsCommand) this.followTable(enabled !== false);
	}

	private readStyles(state: unknown): void {
		let list: unknown;
		try {
			const record = typeof state === 'string' ? JSON.parse(state) : state;
			list = record.TableStyles;
		} catch (error) {
			app.console.error(`Failed to parse TableStyles: ${error}`);
			return;
		}
		if (!Array.isArray(list)) app.console.error('Failed to parse TableStyles: there is no list');
		const styles = Array.isArray(list) ? list.filter(isTableStyle) : [];
		const { compare } = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });
		const orderOf = ({ Name }: TableStyle) =>
			TableStylesService.groupOrder[TableStylesService.getGroup(Name)];
		this.styles = styles.sort((a, b) => orderOf(a) - orderOf(b) || compare(a.Name, b.Name));
	}

	/** Marks the style of the table at the cursor. */
	private followTable(enabled: boolean): void {
		if (enabled !== this.enabled) {
			this.enabled = enabled;
			this.update();
		}
		const { shownSettings } = this;
		for (const [commandName, part] of tableSwitches) {
			const state = enabled ? String(shownSettings[part]) : 'disabled';
			app.map.fire('commandstatechanged', { commandName, state });
		}
		// The gallery may be on its way.
		if (!this.styles.length) return;
		orderBar({ control_id: TABLE_STYLES, action_type: 'select', position: this.getSelectedPosition() });
	}

	/** Titles count too. */
	private getSelectedPosition(): number {
		const { settings } = this;
		if (!settings) return -1;
		const layout = this.getEntriesLayout();
		const isOf = (name: string) => (entry: LayoutEntry) => !entry.isSeparator && entry.style.Name === name;
		const position = layout.findIndex(isOf(settings.TableStyleName || NONE));
		return position < 0 ? layout.findIndex(isOf(NONE)) : position;
	}

	/** Of the table at the cursor; nothing where there is none. */
	private get settings(): TableSettings | undefined {
		const state = app.map.stateChangeHandler.getItemValue(tableSettingsCommand);
		return typeof state === 'object' && state !== null ? (state as TableSettings) : undefined;
	}

	/** Without a style, no part of the table looks different. */
	private get shownSettings(): TableSettings {
		const { settings } = this;
		const hasStyle = settings?.TableStyleName && settings.TableStyleName !== NONE;
		return hasStyle ? settings : settingsFor(TableStylesService.getNoneStyle());
	}

	// --- The gallery

	private update(): void {
		updateBar(describeTableStyles(this.generateJSON(), this.enabled));
	}

	getEntriesLayout(): LayoutEntry[] {
		const { getGroup, getGroupLabel, getNoneStyle } = TableStylesService;
		const titleOf = (group: Group): LayoutEntry => ({ isSeparator: true, text: getGroupLabel(group) });
		const layout: LayoutEntry[] = [titleOf('light'), { isSeparator: false, style: getNoneStyle() }];
		let before: Group = 'light';
		for (const style of this.styles) {
			const group = getGroup(style.Name);
			if (group !== before) layout.push(titleOf(group));
			before = group;
			layout.push({ isSeparator: false, style });
		}
		return layout;
	}

	generateJSON(): IconViewEntry[] {
		const current = this.settings?.TableStyleName || NONE;
		let row = 0;
		return this.getEntriesLayout().map((entry) => {
			if (entry.isSeparator) return { row: `sep-${row}`, separator: true, text: entry.text, image: '' };
			const { style } = entry;
			const isNone = !this.styles.includes(style);
			return {
				row: isNone ? -1 : row++,
				text: style.UIName,
				image: isNone ? 'images/lc_table_none.svg' : this.generateIcon(style),
				width: 50,
				height: 50,
				selected: style.Name === current,
			};
		});
	}

	generateIcon(style: TableStyle): string {
		const fillOf = (type: string) => {
			const fill = style.Elements.find(({ Type }) => Type === type)?.FillColor;
			// It goes into markup.
			return /^[\da-f]{3,8}$/i.test(fill ?? '') ? `#${fill}` : undefined;
		};
		const body = fillOf('WholeTable') ?? '#FFFF';
		const header = fillOf('HeaderRow') ?? body;
		const stripe = fillOf('FirstRowStripe') ?? body;
		const family = families.find(([name]) => style.Name.includes(name));
		let svg: string;
		if (family) {
			const [name, draw] = family;
			const index = Number(new RegExp(`${name}(\\d+)$`).exec(style.Name)?.[1] ?? 1);
			svg = draw(header, body, stripe, index);
		} else svg = customTableStyleSvg(header, stripe, fillOf('SecondRowStripe') ?? body);
		return `data:image/svg+xml;charset=UTF-8,${encodeURIComponent(svg)}`;
	}

	// --- What people choose

	applyStyle(row: number): void {
		const style = row === -1 ? TableStylesService.getNoneStyle() : this.styles[row];
		if (!style) {
			app.console.error(`TableStylesService: not found style with id: ${row}`);
			return;
		}
		this.send({ ...(this.settings ?? settingsFor(style)), TableStyleName: style.Name });
	}

	/** Switches the look of a part of the table. Without a style, the engine takes the default one for it. */
	toggle(part: (typeof tableSwitches)[number][1]): void {
		const settings = this.shownSettings;
		this.send({ ...settings, [part]: !settings[part] });
	}

	private send(settings: TableSettings): void {
		app.map.sendVyxCommand(tableSettingsCommand, writeTableSettings(settings));
	}

	showSetDefaultMenu({ row, clientX, clientY }: MenuPlace): void {
		const style = typeof row === 'number' ? this.styles[row] : undefined;
		if (!style) return;
		const anchor = this.getMenuAnchor();
		anchor.style.left = `${clientX}px`;
		anchor.style.top = `${clientY}px`;
		const entries: DropdownEntry[] = [
			{ id: 'set-default-table-style', type: 'comboboxentry', text: _('Set as Default'), pos: 0 },
			{ id: 'duplicate-table-style', type: 'comboboxentry', text: _('Duplicate Style'), pos: 1 },
		];
		const commands = ['.vyx:SetDefaultTableStyle', '.vyx:DuplicateTableStyle'];
		// The menu is called as what it belongs to. Afterwards it is an empty element like others.
		anchor.ariaLabel = style.UIName;
		OpenDropdown(
			'table-style-context-menu',
			anchor,
			entries,
			(_type, event, _object, _data, entry) => {
				if (event !== 'selected') return false;
				const { pos } = entry as DropdownEntry;
				app.map.sendVyxCommand(commands[pos!], { StyleName: { type: 'string', value: style.Name } });
				CloseAllDropdowns();
				return true;
			},
			'',
			false,
			false,
			true,
		);
		anchor.ariaLabel = null;
	}

	/** Stands where the pointer was. */
	private getMenuAnchor(): HTMLElement {
		if (!this.menuAnchor) {
			this.menuAnchor = document.createElement('div');
			this.menuAnchor.id = 'table-style-context-menu-anchor';
			this.menuAnchor.style.position = 'fixed';
			document.body.append(this.menuAnchor);
		}
		return this.menuAnchor;
	}
}

function isTableStyle(style: Partial<TableStyle> | null): style is TableStyle {
	return typeof style?.Name === 'string' && Array.isArray(style.Elements) && style.Elements.every(Boolean);
}

/** Those of a new table: what the style has a look for. */
function settingsFor({ Elements }: TableStyle): TableSettings {
	const has = (type: string) => Elements.some(({ Type }) => Type === type);
	return {
		ContainsHeader: has('HeaderRow'),
		UseFirstColumnFormatting: has('FirstColumn'),
		UseLastColumnFormatting: has('LastColumn'),
		UseRowStripes: has('FirstRowStripe'),
		UseColStripes: has('FirstColumnStripe'),
		AutoFilter: true,
	};
}
