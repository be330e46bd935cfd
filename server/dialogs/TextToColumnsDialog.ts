/** Splits the texts of a column into several, with a preview of what comes of it. */

import type { CsvGridJSON } from '../../src/protocol/dialogs/csvGrids';
import type { WidgetJSON } from '../../src/protocol/dialogs/widgets';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { columnTypes, TextImport } from '../sheet/files/TextImport';
import { kept } from '../sheet/formulas/languages';
import type { SheetView } from '../sheet/SheetView';
import { writeTexts } from '../sheet/writing/editing';
import { cancel, type DialogContent, DialogWindow, dialogWith, ok } from './DialogWindow';

/**
 * Reads the texts of the first selected column into a TextImport once, when the window is created,
 * and lets the widgets change how that import splits them. Both the preview and the final cells
 * come from this one import, so what the person sees is what OK writes. Events change the import
 * first and then send the widgets that depend on it again. Edits made in the sheet while the
 * window is open don't reach the import.
 */
const separators = [
	['comma', 'Comma', ','],
	['semicolon', 'Semicolon', ';'],
	['space', 'Space', ' '],
	['tab', 'Tab', '\t'],
] as const;

export class TextToColumnsDialog extends DialogWindow<SheetView> {
	/**
	 * Taken at creation, together with the texts, so that the cells go back to where the texts
	 * came from even if the person turns elsewhere meanwhile. The initializers read `view`, which
	 * the base constructor must have set by then.
	 */
	private readonly part = this.view.part;
	private readonly top = this.view.selection.first;
	private readonly text = new TextImport(textsOf(this.view));

	protected override describe(): DialogContent {
		return dialogWith([cancel, ok], 'TextToColumnsDialog', 'Text to Columns', [
			{
				type: 'container',
				id: 'split-by',
				allyRole: 'radiogroup',
				aria: { label: 'Split' },
				children: [
					{ type: 'radiobutton', id: 'separated', text: '~Separated by', checked: true },
					{ type: 'radiobutton', id: 'fixed', text: '~Fixed width' },
				],
			},
			this.separatorBoxes(),
			{
				type: 'container',
				id: 'columns',
				children: [
					{ type: 'fixedtext', id: 'type-label', text: 'Column ~type:', labelFor: 'type' },
					this.typeList(),
					{
						type: 'fixedtext',
						id: 'first-label',
						text: 'From ~row:',
						labelFor: 'first',
						labelForType: 'spinfield',
					},
					{ type: 'spinfield', id: 'first', text: '1', min: 1, labelledBy: 'first-label' },
				],
			},
			this.preview(),
		]);
	}

	/**
	 * Any event that isn't for a known widget is offered to the import, and nothing is sent if
	 * that takes nothing from it. The row field counts from 1 and the import from 0: "3" gives 2,
	 * while an empty field, "0" or a negative number gives 0.
	 */
	override onEvent({ id, cmd, data }: WidgetEvent): void {
		const { text } = this;
		if (id === 'ok') {
			if (cmd === 'click') this.writeCells();
			return;
		}
		const separator = separators.find(([name]) => name === id)?.[2];
		if (id === 'fixed' || id === 'separated') {
			// The checkboxes are enabled only while the text is split by separators, so they have
			// to be sent again with the mode.
			text.isFixed = id === 'fixed';
			this.update(this.separatorBoxes());
		} else if (separator) {
			// Taken out before it is put in, so a separator never stands there twice: with ",;" a
			// ticked comma gives ";," and an unticked one ";".
			text.separators = text.separators.replace(separator, '') + (data === 'true' ? separator : '');
		} else if (id === 'first') text.firstLine = Math.max(0, (Number.parseInt(data, 10) || 1) - 1);
		else if (id === 'type') text.setTypeOfSelected(Number.parseInt(data, 10));
		else if (!text.take({ cmd, data })) return;
		this.update(this.preview());
		// A click in the preview may select another column, whose type the list then has to show.
		if (id === 'preview') this.update(this.typeList());
	}

	private separatorBoxes(): WidgetJSON {
		return {
			type: 'container',
			id: 'separators',
			allyRole: 'group',
			aria: { label: 'Separators' },
			children: separators.map(([id, text, separator]) => ({
				type: 'checkbox',
				id,
				text,
				checked: this.text.separators.includes(separator),
				enabled: !this.text.isFixed,
			})),
		};
	}

	private typeList(): WidgetJSON {
		const entries = columnTypes.map(({ name }) => name);
		const selectedEntries = [this.text.selectedType ?? -1];
		return { type: 'listbox', id: 'type', labelledBy: 'type-label', entries, selectedEntries };
	}

	private preview(): CsvGridJSON {
		return { type: 'customwidget', name: 'csvgrid', id: 'preview', data: this.text.grid };
	}

	/** From the column on, over what stands beside it. */
	private writeCells(): void {
		const { column, row } = this.top;
		const texts = [...this.text.cells].flatMap(([line, cells]) =>
			cells.map((text, at) => {
				// What people have written in one cell was no number there.
				const cell = cells.length > 1 ? kept(text, this.view.language) : text;
				return [{ column: column + at, row: row + line }, cell] as const;
			}),
		);
		// The positions name no part, so the one the texts were read from has to be in view before
		// they are written.
		this.view.show(this.part);
		writeTexts(this.view, texts);
	}
}

/** Of the first selected column, as far as the sheet has any content. */
function textsOf({ sheet, selection: { first, last } }: SheetView): string[] {
	// A selection of whole columns ends far below the content: from row 2, with content up to row
	// 9, 8 texts are read. If it starts below all content the difference is zero or less, and one
	// text is still read.
	const count = Math.max(1, Math.min(last.row, sheet.end.row) - first.row + 1);
	return Array.from({ length: count }, (_, line) =>
		sheet.textAt({ column: first.column, row: first.row + line }),
	);
}
