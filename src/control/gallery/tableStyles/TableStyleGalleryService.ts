/**
 * The gallery of table styles in the bar of texts and slides; `app.tableStyleGallery`. The engine names the styles,
 * draws them, and tells which one the table at the caret has.
 */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { CommandState } from '../../../protocol/commands';
import type { IconViewEntry, IconViewJSON } from '../../../protocol/dialogs/iconViews';
import { updateBar } from './bar';

export const DESIGN_STYLES = 'table-design-styles';

interface TitleItem {
	Separator: unknown;
	Title: string;
}

interface StyleItem {
	Separator?: undefined;
	Name: string;
	DisplayName?: string;
	/** Empty when the engine couldn't draw the style. */
	Image?: string;
}

type ListItem = TitleItem | StyleItem;

const isStyle = (item: ListItem): item is StyleItem => !('Separator' in item);

export class TableStyleGalleryService {
	listItems: ListItem[] = [];
	/** A row of the gallery is a place here. A style that the document uses may stand here twice. */
	styles: StyleItem[] = [];
	currentStyleName = '';

	/** In texts the shorter name is that of another command. */
	getApplyCommand(): string {
		return app.map.getDocType() === 'text' ? '.vyx:SetTableStyle' : '.vyx:TableStyle';
	}

	onCommandState({ commandName, state }: CommandState): void {
		if (commandName === this.getApplyCommand()) {
			if (typeof state !== 'string') return;
			this.currentStyleName = state;
		} else if (commandName !== '.vyx:TableStyleList' || !state || !this.readList(state)) return;
		this.updateTableStylesGallery();
	}

	private readList(state: unknown): boolean {
		try {
			const { TableStyles } = typeof state === 'string' ? JSON.parse(state) : state;
			const list: unknown[] = Array.isArray(TableStyles) ? TableStyles : [];
			this.listItems = list.filter((item): item is ListItem => typeof item === 'object' && item !== null);
		} catch (error) {
			app.console.error(`Failed to parse TableStyleList: ${error}`);
			return false;
		}
		this.styles = this.listItems.filter(isStyle);
		return true;
	}

	updateTableStylesGallery(): void {
		updateBar(this.generateTableStylesJSON());
	}

	generateTableStylesJSON(): IconViewJSON {
		return {
			id: DESIGN_STYLES,
			type: 'iconview',
			text: _('Table Styles'),
			aria: { label: _('Table Styles') },
			accessibility: { focusBack: true, combination: 'TL' },
			entries: this.generateEntries(),
			singleclickactivate: true,
			textWithIconEnabled: !this.styles.some(({ Image }) => Image),
			selectionmode: 'single',
		};
	}

	generateEntries(): IconViewEntry[] {
		const current = this.styles.findIndex(({ Name }) => Name === this.currentStyleName);
		let row = -1;
		return this.listItems.map((item) => {
			if (!isStyle(item)) return { separator: true, text: item.Title };
			row++;
			return {
				row,
				text: item.DisplayName || item.Name,
				image: item.Image || 'images/lc_table_none.svg',
				width: 56,
				height: 31,
				selected: row === current,
			};
		});
	}

	applyStyle(row: number): void {
		const style = this.styles[row];
		if (!style) return;
		const command = this.getApplyCommand();
		app.map.sendVyxCommand(command, {
			[command.slice('.vyx:'.length)]: { type: 'string', value: style.Name },
		});
	}
}
