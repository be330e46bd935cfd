/** The headings of a text and its comments, beside it. A click leads to one. */

import { comment as commentForm } from '../../../src/protocol/comments';
import type { TreeViewEntry, TreeViewJSON } from '../../../src/protocol/dialogs/trees';
import { type WidgetEvent, WindowId } from '../../../src/protocol/dialogs/windows';
import { paragraphStyles } from '../../text/looks/paragraphStyles';
import type { PageView } from '../../text/pageSetup';
import { pictureCharacters } from '../../text/pictures/pictures';
import { type DialogContent, DialogWindow } from '../DialogWindow';
import { ParagraphRows } from '../ParagraphRows';

const LIST = 'contenttree';
/** The row above all comments. That of each is so much further as its id says. */
const COMMENTS = 1_000_000;

export class Navigator extends DialogWindow<PageView> {
	override readonly id = WindowId.Navigator;
	protected override readonly jsontype = 'navigator';
	private readonly rows = new ParagraphRows();
	/** Of the text and the caret, when the page was last told. */
	private place = '';
	private shown = '';
	private selected?: number;

	protected override describe(): DialogContent {
		const entries = this.entries();
		this.shown = JSON.stringify(entries);
		return { type: 'container', children: [this.list(entries)] };
	}

	private list(entries: TreeViewEntry[]): TreeViewJSON {
		return {
			type: 'treelistbox',
			id: LIST,
			aria: { label: 'Headings' },
			role: entries.length ? 'tree' : undefined,
			singleclickactivate: true,
			entries,
		};
	}

	private entries(): TreeViewEntry[] {
		const { list } = this.view.document.comments;
		const children = list
			.filter(({ resolved }) => !resolved)
			.map(({ id, author, text = '' }) => entryOf(COMMENTS + Number(id), `${author}: ${text.trim()}`));
		return children.length
			? [...this.headings(), { ...entryOf(COMMENTS, 'Comments'), children }]
			: this.headings();
	}

	/** Selects a comment in the list; with 0 the entry under which all comments stand. */
	showComment(id: number): void {
		// Or the heading would be selected after it.
		this.onDocumentChange();
		this.order({ control_id: LIST, action_type: 'select', position: COMMENTS + id });
	}

	/** Each under the last one before it that is of a higher rank. */
	private headings(): TreeViewEntry[] {
		const top: TreeViewEntry = { row: 0, children: [] };
		const open: { level: number; entry: TreeViewEntry }[] = [{ level: 0, entry: top }];
		for (const paragraph of this.view.text.paragraphs) {
			const text = wordsOf(paragraph);
			const { level } = paragraphStyles[paragraph.style];
			if (!level || !text) continue;
			while (open.at(-1)!.level >= level) open.pop();
			const entry: TreeViewEntry = entryOf(this.rows.rowOf(paragraph), text);
			const parent = open.at(-1)!.entry;
			parent.children = [...(parent.children ?? []), entry];
			open.push({ level, entry });
		}
		return top.children!;
	}

	/** The heading under which the person is. */
	private get current(): number | undefined {
		const { text, caret } = this.view;
		const before = text.paragraphs.slice(0, caret.paragraph + 1);
		const heading = before.findLast(
			(paragraph) => paragraphStyles[paragraph.style].level && wordsOf(paragraph),
		);
		return heading && this.rows.rowOf(heading);
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		if (id !== LIST || cmd !== 'activate') return;
		const comment = Number(data) - COMMENTS;
		if (comment > 0) this.view.client.send(commentForm.write({ comment: { action: 'Focus', id: comment } }));
		if (comment >= 0) return;
		const paragraph = this.rows.find(this.view.text, data);
		if (paragraph >= 0) this.view.moveTo({ paragraph, offset: 0 });
	}

	override onDocumentChange(): void {
		const { text, caret, document } = this.view;
		const place = `${text.version} ${caret.paragraph} ${document.comments.version}`;
		if (place === this.place) return;
		this.place = place;
		const entries = this.entries();
		const description = JSON.stringify(entries);
		if (description !== this.shown) {
			this.shown = description;
			this.selected = undefined;
			this.update(this.list(entries));
		}
		const { current } = this;
		if (current === this.selected || current === undefined) return;
		this.selected = current;
		this.order({ control_id: LIST, action_type: 'select', position: current });
	}
}

/** Lists show no pictures. */
const wordsOf = ({ text }: { text: string }) => text.replace(pictureCharacters, '').trim();

function entryOf(row: number | string, text: string): TreeViewEntry {
	return { row, text, columns: [{ text }] };
}
