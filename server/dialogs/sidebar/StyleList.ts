/** The styles of paragraphs. A click gives one to the paragraphs that are selected. */

import type { TreeViewJSON } from '../../../src/protocol/dialogs/trees';
import type { WidgetEvent } from '../../../src/protocol/dialogs/windows';
import { allStyles, paragraphStyles } from '../../text/looks/paragraphStyles';
import type { TextView } from '../../text/TextView';
import { formatParagraphs } from '../../text/writing/editing';
import { panel, SidebarDeck } from './SidebarDeck';

const LIST = 'styles';

export class StyleList extends SidebarDeck<TextView> {
	protected override readonly name = 'StyleListDeck';
	protected override readonly title = 'Styles';
	/**
	 * The row that the page has marked, kept to tell whether the caret has come to another style.
	 * Its first value reads `view`, which the base constructor must have set by then.
	 */
	private selected = this.current;

	private get current(): number {
		const { text, selection } = this.view;
		// The place in `allStyles` is also the row in the list and the number that a click sends
		// back, so these must keep the same order.
		return allStyles.indexOf(text.paragraphs[selection.from.paragraph].style);
	}

	protected override panels() {
		const list: TreeViewJSON = {
			type: 'treelistbox',
			id: LIST,
			aria: { label: 'Styles' },
			singleclickactivate: true,
			entries: allStyles.map((style, row) => {
				const text = paragraphStyles[style].name;
				return { row, text, columns: [{ text }], selected: row === this.selected };
			}),
		};
		return [panel('StyleListPanel', 'Paragraph Styles', [list])];
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		// Text that is no number, or a row past the end, gives undefined here, and the click does
		// nothing.
		const style = allStyles[Number(data)];
		if (id === LIST && cmd === 'activate' && style) formatParagraphs(this.view, { style });
	}

	override onDocumentChange(): void {
		if (this.selected === this.current) return;
		this.selected = this.current;
		// Only the mark moves: the entries stay as they were described.
		this.order({ control_id: LIST, action_type: 'select', position: this.selected });
	}
}
