/** Makes a link of the selected letters, changes the one at the caret, or writes a new one there. */

import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { linkAt } from '../text/fields/fields';
import { withoutNeedlessLink } from '../text/fields/links';
import { withLook } from '../text/looks/letterLooks';
import { wordAt } from '../text/movement';
import { pictureCharacters } from '../text/pictures/pictures';
import { comparePositions, type Range, textIn } from '../text/TextModel';
import type { TextView } from '../text/TextView';
import { insert, withFormatAtCaret } from '../text/writing/editing';
import { LinkDialog } from './LinkDialog';

export class TextLinkDialog extends LinkDialog<TextView> {
	/** Stays with its letters while others write. */
	private readonly place: Range;
	/** On slides there are several. */
	private readonly written = this.view.text;
	/** Nothing for what can't be written in a field. */
	private readonly before?: string;
	private text: string;

	constructor(view: TextView) {
		super(view);
		const { text, selection, hasSelection } = view;
		const found = linkAt(text, selection.from);
		const isInside = found && comparePositions(selection.to, found.range.to) <= 0;
		const { from, to } = isInside ? found.range : hasSelection ? selection : wordAround(view);
		this.place = { from: { ...from }, to: { ...to } };
		this.address = isInside ? found.link : '';
		const isLine = from.paragraph === to.paragraph;
		const chosen = isLine ? textIn(text, this.place) : '';
		// Who selects a word by its keys has the blank behind it, too.
		if (chosen.trim()) this.place.to.offset -= chosen.length - chosen.trimEnd().length;
		if (isLine && chosen.replace(pictureCharacters, '\t').indexOf('\t') < 0) this.before = chosen.trimEnd();
		this.text = this.before ?? '';
	}

	override open(): void {
		super.open();
		this.written.followers.add(this.place.from).add(this.place.to);
	}

	override close(): void {
		super.close();
		this.written.followers.delete(this.place.from);
		this.written.followers.delete(this.place.to);
	}

	protected override firstRow() {
		const { text, before } = this;
		return { label: '~Text:', widget: { type: 'edit', id: 'text', text, enabled: before !== undefined } };
	}

	override onEvent(event: WidgetEvent): void {
		if (event.id === 'text' && event.cmd === 'change') this.text = event.data;
		super.onEvent(event);
	}

	/** Only texts on pages have headings to lead to. */
	protected override get link(): string | undefined {
		const link = super.link;
		return link?.startsWith('#') && this.view.document.type !== 'text' ? undefined : link;
	}

	protected override apply(link: string | undefined): void {
		const { view, place, before } = this;
		const { text, history } = view;
		const written = this.text || (link && this.address.trim()) || '';
		const lead = (marks: number, text: string) =>
			withoutNeedlessLink({ text, marks: withLook(marks, { link }) });
		const isThere = comparePositions(place.from, place.to) !== 0;
		if (text !== this.written || (!isThere && !written)) return;
		history.close();
		view.select(place);
		if (isThere && (before === undefined || written === before)) {
			const edit = history.edit('link');
			text.changeMarks(edit, place.from, place.to, (marks) => lead(marks, before ?? '').marks);
		} else {
			const [{ runs, ...paragraph }] = withFormatAtCaret(view, [
				{ style: 'text', runs: [{ text: written, marks: 0 }] },
			]);
			const leading = runs.map(({ text, marks }) => lead(marks, text));
			insert(view, [{ ...paragraph, runs: leading }], 'link');
		}
		// What is typed next stands behind it.
		view.moveTo(view.selection.to);
	}
}

/** Who is within a word means it. Elsewhere there is nothing yet that could lead somewhere. */
function wordAround({ text, caret }: TextView): Range {
	const word = wordAt(text, caret);
	const isWithin = word.from.offset < caret.offset && caret.offset < word.to.offset;
	return isWithin && /[\p{L}\p{N}]/u.test(textIn(text, word)) ? word : { from: caret, to: caret };
}
