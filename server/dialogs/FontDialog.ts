/** How the selected letters look. */

import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { Mark } from '../text/TextModel';
import type { TextView } from '../text/TextView';
import { marksAtCaret, toggleMark } from '../text/writing/editing';
import { cancel, type DialogContent, DialogWindow, dialogWith, ok } from './DialogWindow';

/**
 * All four combinations of bold and italic are here, so the lookup in `describe` finds an entry as
 * long as `style` holds no other bits. The order is that of the list people see.
 */
const styles = [
	['Regular', 0],
	['Italic', Mark.italic],
	['Bold', Mark.bold],
	['Bold Italic', Mark.bold | Mark.italic],
] as const;

/**
 * Choices gather in `style` and `underline`, which start from the marks at the caret; the text
 * changes only on Apply or OK.
 */
export class FontDialog extends DialogWindow<TextView> {
	/** The document, or the text in another window. */
	private readonly written = this.view.windowText ?? this.view;
	/** What has been chosen so far. */
	private style = this.marks & (Mark.bold | Mark.italic);
	private underline = this.marks & Mark.underline;

	protected override describe(): DialogContent {
		const chosen = styles.findIndex(([, marks]) => marks === this.style);
		return dialogWith([{ id: 'apply', text: '~Apply' }, cancel, ok], 'FontDialog', 'Character', [
			{
				type: 'grid',
				id: 'font',
				children: [
					{
						type: 'fixedtext',
						id: 'font-style-label',
						text: '~Style:',
						labelFor: 'font-style',
						labelForType: 'combobox',
						left: 0,
						top: 0,
					},
					{
						type: 'combobox',
						id: 'font-style',
						text: styles[chosen][0],
						entries: styles.map(([name]) => name),
						selectedCount: 1,
						selectedEntries: [chosen],
						labelledBy: 'font-style-label',
						left: 1,
						top: 0,
					},
					{
						type: 'checkbox',
						id: 'underline',
						text: '~Underlined',
						checked: this.underline !== 0,
						left: 1,
						top: 1,
					},
				],
			},
		]);
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		if (id === 'font-style') {
			// A pick from the list arrives with its place in front, so "2;Bold" gives "Bold";
			// typed text is taken whole.
			const name = cmd === 'selected' ? data.slice(data.indexOf(';') + 1) : data;
			// A half-typed name such as "Bol" matches nothing and keeps the style. `??` matters
			// here: Regular is 0, which `||` would discard.
			this.style = styles.find(([known]) => known.toLowerCase() === name.toLowerCase())?.[1] ?? this.style;
		} else if (id === 'underline') this.underline = data === 'true' ? Mark.underline : 0;
		else if (cmd === 'click' && (id === 'apply' || id === 'ok')) {
			// Toggling needs the difference between present and wanted marks. With bold present
			// and italic wanted, both bits are set: bold goes, italic comes. The present marks are
			// read again at each press.
			toggleMark(this.written, this.marks ^ (this.style | this.underline));
		}
	}

	/**
	 * Other marks are masked out, so that the difference taken in `onEvent` can't toggle them.
	 */
	private get marks(): number {
		return marksAtCaret(this.written) & (Mark.bold | Mark.italic | Mark.underline);
	}
}
