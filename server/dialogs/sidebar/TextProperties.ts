/** How the letters and the paragraph at the caret look, and how long the text is. */

import type { WidgetJSON } from '../../../src/protocol/dialogs/widgets';
import type { WidgetEvent } from '../../../src/protocol/dialogs/windows';
import { formatParagraphs } from '../../text/editing';
import { changeIndents, indentsAt } from '../../text/indents';
import { allStyles, paragraphStyles } from '../../text/paragraphStyles';
import type { TextView } from '../../text/TextView';
import { countWords } from '../WordCountDialog';
import { panel, SidebarDeck } from './SidebarDeck';

const button = (name: string, text: string): WidgetJSON => ({
	type: 'toolitem',
	id: name,
	command: `.vyx:${name}`,
	text,
});

const character = panel('TextPropertyPanel', 'Character', [
	{
		type: 'toolbox',
		id: 'marks',
		aria: { label: 'Character', role: 'toolbar' },
		children: [
			button('Bold', 'Bold'),
			button('Italic', 'Italic'),
			button('Underline', 'Underline'),
			{ ...button('FontColor', 'Font Color'), id: 'FontColor:ColorPickerMenu' },
			button('ResetAttributes', 'Clear'),
		],
	},
]);

/** Hundredths of a millimetre in a centimetre. */
const CENTIMETRE = 1000;

const lengths = { left: 'Before text', right: 'After text', firstLine: 'First line' } as const;
type Length = keyof typeof lengths;

export class TextProperties extends SidebarDeck<TextView> {
	protected override readonly name = 'PropertyDeck';
	protected override readonly title = 'Properties';

	protected override panels(): WidgetJSON[] {
		const [counted, ...fields] = this.followers();
		const statistics = panel('StatisticsPanel', 'Statistics', [counted]);
		return [character, ...(fields.length ? [this.paragraph(fields)] : []), statistics];
	}

	/** The texts of slides have no styles that people choose. */
	protected override followers(): WidgetJSON[] {
		const { view } = this;
		const { words, characters } = countWords(view);
		const text = `${words} words, ${characters.toLocaleString('en')} characters`;
		const counted = { type: 'fixedtext', id: 'counted', text };
		if (view.document.type !== 'text') return [counted];
		const indents = indentsAt(view);
		return [
			counted,
			this.styleField(),
			...(Object.keys(lengths) as Length[]).map((id, at) => ({
				type: 'metricfield',
				id: `indent-${id}`,
				value: indents[id] / CENTIMETRE,
				unit: 'cm',
				step: 0.1,
				labelledBy: `indent-${id}-label`,
				hexpand: true,
				left: 1,
				top: at + 1,
			})),
		];
	}

	private styleField(): WidgetJSON {
		const { style } = this.view.text.paragraphs[this.view.caret.paragraph];
		return {
			type: 'listbox',
			id: 'style',
			entries: allStyles.map((name) => paragraphStyles[name].name),
			selectedEntries: [allStyles.indexOf(style)],
			labelledBy: 'style-label',
			hexpand: true,
			left: 1,
			top: 0,
		};
	}

	private paragraph(fields: WidgetJSON[]): WidgetJSON {
		const labels = ['Style', ...Object.values(lengths)].map((text, top) => {
			const { id } = fields[top];
			return { type: 'fixedtext', id: `${id}-label`, text, labelFor: id, left: 0, top };
		});
		const children = fields.flatMap((field, at) => [labels[at], field]);
		return panel('ParaPropertyPanel', 'Paragraph', [{ type: 'grid', id: 'paragraph', children }]);
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		const style = allStyles[Number.parseInt(data, 10)];
		if (id === 'style' && cmd === 'selected' && style) formatParagraphs(this.view, { style });
		const length = id.replace('indent-', '');
		if (length in lengths && cmd === 'change') {
			changeIndents(this.view, () => ({ [length]: Number(data) * CENTIMETRE }));
		}
	}
}
