/** Lists all paragraphs of the text, and goes to the one that is chosen. The list follows what people write. */

import type { TreeViewEntry, TreeViewJSON } from '../../src/protocol/dialogs/trees';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import type { TextView } from '../text/TextView';
import { type DialogContent, DialogWindow, dialogToClose } from './DialogWindow';
import { ParagraphRows } from './ParagraphRows';

/** Of each paragraph, in letters. */
const SHOWN_LENGTH = 120;

/** Milliseconds between two lists while somebody writes. */
const UPDATE_INTERVAL = 500;

/**
 * Rows are known by identifiers from `rows`, not by paragraph numbers, which shift while people
 * write.
 */
export class GoToParagraphDialog extends DialogWindow<TextView> {
	private readonly rows = new ParagraphRows();
	private nextUpdate?: NodeJS.Timeout;
	/**
	 * The rows and texts of the latest list as JSON, to tell whether a new one differs.
	 */
	private shown = '';

	protected override describe(): DialogContent {
		return dialogToClose('GoToParagraphDialog', 'Go to Paragraph', [this.list()]);
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		if (id !== 'paragraphs' || cmd !== 'select') return;
		const { view } = this;
		const paragraph = this.rows.find(view.text, data);
		// The row may belong to a paragraph that is gone by now; then the caret stays where it is.
		if (paragraph < 0) return;
		view.moveTo({ paragraph, offset: 0 });
		this.order({ control_id: id, action_type: 'select', position: data });
	}

	override onDocumentChange(): void {
		// A waiting timer is left alone, not restarted: changes at 0, 100 and 400 ms lead to one
		// update at about 500 ms, and steady writing can't put it off. `unref` lets the process
		// end in spite of the timer.
		this.nextUpdate ??= setTimeout(() => {
			this.nextUpdate = undefined;
			// Has to be read before `list`, which overwrites `shown`.
			const before = this.shown;
			const list = this.list();
			if (this.shown !== before) this.update(list);
		}, UPDATE_INTERVAL).unref();
	}

	override close(): void {
		// Otherwise a waiting update would still run after closing.
		clearTimeout(this.nextUpdate);
		super.close();
	}

	private list(): TreeViewJSON {
		const { caret, text } = this.view;
		// Paragraphs that show nothing are left out, so a place in the list is not a paragraph
		// number.
		const entries = text.paragraphs.flatMap((paragraph, at): TreeViewEntry[] => {
			const shown = paragraph.text.slice(0, SHOWN_LENGTH).trim();
			if (!shown) return [];
			const row = this.rows.rowOf(paragraph);
			return [{ row, text: shown, columns: [{ text: shown }], selected: at === caret.paragraph }];
		});
		// The selection is left out, so a caret that has merely moved doesn't cause the list to be
		// sent again.
		this.shown = JSON.stringify(entries.map(({ row, text }) => [row, text]));
		return { type: 'treelistbox', id: 'paragraphs', aria: { label: 'Paragraphs' }, heightRows: 12, entries };
	}
}
