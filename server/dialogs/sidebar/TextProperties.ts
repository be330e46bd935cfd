/** How the letters and the paragraph at the caret look, and how long the text is. */

import type { WidgetJSON } from '../../../src/protocol/dialogs/widgets';
import type { WidgetEvent } from '../../../src/protocol/dialogs/windows';
import { changeIndents, indentsAt } from '../../text/looks/indents';
import { fontNameOf, fontSizeAt, fontValues, setFontName, setFontSize } from '../../text/looks/letterFormats';
import { allStyles, paragraphStyles } from '../../text/looks/paragraphStyles';
import type { TextView } from '../../text/TextView';
import { formatParagraphs, marksAtCaret } from '../../text/writing/editing';
import { HUNDREDTHS_PER_INCH, ownUnit } from '../ownUnit';
import { panel, place, SidebarDeck, withLabels } from './SidebarDeck';

const tools = (id: string, label: string, ...buttons: [name: string, text: string][]): WidgetJSON => ({
	type: 'toolbox',
	id,
	aria: { label, role: 'toolbar' },
	children: buttons.map(([name, text]) => {
		// The id keeps the whole name, while the command ends at the colon:
		// `FontColor:ColorPickerMenu` sends `.vyx:FontColor`.
		return { type: 'toolitem', id: name, command: `.vyx:${name.split(':')[0]}`, text };
	}),
});

const marks = tools(
	'marks',
	'Character',
	['Bold', 'Bold'],
	['Italic', 'Italic'],
	['Underline', 'Underline'],
	['Strikeout', 'Strikethrough'],
	['FontColor:ColorPickerMenu', 'Font Color'],
	['ResetAttributes', 'Clear'],
);

const alignment = tools(
	'alignment',
	'Alignment',
	['LeftPara', 'Left'],
	['CenterPara', 'Center'],
	['RightPara', 'Right'],
	['JustifyPara', 'Justified'],
);

const fontNames = Object.keys(fontValues);

/**
 * The keys name the indents that `indentsAt` gives and `changeIndents` takes, and they end up in
 * the ids, as in `indent-left`. Their order is that of the rows and of the labels.
 */
const lengths = { left: 'Before text', right: 'After text', firstLine: 'First line' } as const;
type Length = keyof typeof lengths;

const fontLabels = ['Font Name', 'Font Size'];

export class TextProperties extends SidebarDeck<TextView> {
	protected override readonly name = 'PropertyDeck';
	protected override readonly title = 'Properties';

	private readonly own = ownUnit(this.view, HUNDREDTHS_PER_INCH);

	/** What the letters so far have changed in one of the boxes. */
	private written?: { place: string; step?: number };

	protected override panels(): WidgetJSON[] {
		const font = { type: 'grid', id: 'font', children: withLabels(this.fontFields(), fontLabels) };
		const counted = this.counted();
		// Without a count the whole panel is left out, not shown empty.
		const statistics = counted.length ? [panel('StatisticsPanel', 'Statistics', counted)] : [];
		return [panel('TextPropertyPanel', 'Character', [font, marks]), this.paragraph(), ...statistics];
	}

	protected override followers(): WidgetJSON[] {
		// The same methods build these fields for `panels`, so a field is compared in the shape in
		// which it was first described. The labels are missing because they stay the same.
		return [...this.counted(), ...this.fontFields(), ...this.paragraphFields()];
	}

	/** As the status bar has it: the document keeps count, and this is asked for at each key. Slides aren't counted. */
	private counted(): WidgetJSON[] {
		const text = this.view.document.states.StateWordCount;
		return text === undefined ? [] : [{ type: 'fixedtext', id: 'counted', text: String(text) }];
	}

	private fontFields(): WidgetJSON[] {
		const { view } = this;
		const marks = marksAtCaret(view);
		const name = fontNameOf(marks);
		// The sizes on offer are those of the first font, whichever font the caret is in.
		const sizes = fontValues[fontNames[0]];
		const size = String(fontSizeAt(view, marks));
		return [
			{ ...place('fontname', 0), type: 'combobox', text: name, entries: fontNames },
			{ ...place('fontsize', 1), type: 'combobox', text: size, entries: sizes, entrycompletion: false },
		];
	}

	private paragraphFields(): WidgetJSON[] {
		const { view } = this;
		// Where several paragraphs are selected, the one at `from` decides which style is shown.
		const { style } = view.text.paragraphs[view.selection.from.paragraph];
		const indents = indentsAt(view);
		return [
			{
				...place('style', 0),
				type: 'listbox',
				entries: allStyles.map((name) => paragraphStyles[name].name),
				selectedEntries: [allStyles.indexOf(style)],
			},
			...(Object.keys(lengths) as Length[]).map((name, at) => ({
				...place(`indent-${name}`, at + 1),
				type: 'metricfield',
				value: this.own.toShown(indents[name]),
				unit: this.own.unit,
				step: 0.1,
			})),
		];
	}

	private paragraph(): WidgetJSON {
		// Labels go to fields by their place: `Style` belongs to row 0, `Before text` to row 1 and
		// `First line` to row 3.
		const children = withLabels(this.paragraphFields(), ['Style', ...Object.values(lengths)]);
		return panel('ParaPropertyPanel', 'Paragraph', [alignment, { type: 'grid', id: 'paragraph', children }]);
	}

	/** Each letter is reported. On the way to 24 the text has the size 2, but that is no step for Undo. */
	private writeInBox(id: string, change: () => void): void {
		const { history, selection } = this.view;
		// With the selection in it, the same box at another caret counts as another place, and
		// what is written there gets a step of its own.
		const place = `${id} ${JSON.stringify(selection)}`;
		const { written } = this;
		// When `24` is written, `2` first makes a step with size 2. Then `24` arrives: that step
		// is taken back and size 24 is set, so one Undo leads to the size from before. If anything
		// else has been done since, the latest step is another one and stays.
		if (written?.place === place && written.step === history.nextToUndo) history.undo();
		// This has to be read after the undo above, or a change that does nothing couldn't be told
		// from one that makes a step.
		const before = history.nextToUndo;
		change();
		const step = history.nextToUndo;
		// A change that made no step leaves nothing to take back. If it were remembered, the next
		// letter would undo a step that was there before.
		this.written = step === before ? undefined : { place, step };
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		const { view } = this;
		// Enter: what is written next is another wish.
		if (cmd === 'activate') this.written = undefined;
		if (cmd !== 'selected' && cmd !== 'change') return;
		// A choice from the list comes as row and text, so `2;12` becomes `12`; only the first
		// semicolon divides them. Written text comes as it is.
		const text = cmd === 'selected' ? data.slice(data.indexOf(';') + 1) : data;
		if (id === 'fontname') this.writeInBox(id, () => setFontName(view, text));
		else if (id === 'fontsize') this.writeInBox(id, () => setFontSize(view, text));
		else if (id === 'style') {
			// The page may call it otherwise.
			const style = allStyles[Number.parseInt(data, 10)];
			// `parseInt` stops at the semicolon, so `3;Title` gives row 3. A row that isn't in the
			// list changes nothing.
			if (style) formatParagraphs(view, { style });
		} else changeIndents(view, () => ({ [id.replace('indent-', '')]: this.own.fromShown(Number(data)) }));
	}
}
