/** The properties of the text, beside the document or, on phones, in a panel with levels. */

import type { WidgetJSON } from '../../src/protocol/dialogs/widgets';
import { type WidgetEvent, WindowId } from '../../src/protocol/dialogs/windows';
import { toggleMark } from '../text/editing';
import { formatCommands } from '../text/reports';
import type { TextView } from '../text/TextView';
import { type DialogContent, DialogWindow } from './DialogWindow';
import { countWords } from './WordCountDialog';

/**
 * Both panels are built anew from the view each time. The buttons change the document directly,
 * while the counts come back the other way: a change in the document leads to a fresh count, and
 * only a differing one is sent.
 */
export class Sidebar extends DialogWindow<TextView> {
	override readonly id = WindowId.Sidebar;
	protected override readonly jsontype = 'sidebar';
	/**
	 * The counts as last described, kept as the finished text so that one comparison covers both
	 * numbers.
	 */
	private shown = '';

	protected override describe(): DialogContent {
		const character: WidgetJSON = {
			type: 'panel',
			id: 'TextPropertyPanel',
			name: 'TextPropertyPanel',
			text: 'Character',
			expanded: true,
			children: [
				{
					type: 'toolbox',
					id: 'marks',
					aria: { label: 'Character', role: 'toolbar' },
					children: formatCommands.map(([command]) => {
						// The command without its prefix serves as id and text: '.vyx:Abc' becomes
						// 'Abc'.
						const name = command.slice('.vyx:'.length);
						return { type: 'toolitem', id: name, command, text: name };
					}),
				},
			],
		};
		return {
			type: 'container',
			text: 'Properties',
			children: [{ type: 'deck', id: 'PropertyDeck', children: [character, this.statistics()] }],
		};
	}

	override onEvent({ type, cmd, data }: WidgetEvent): void {
		// A click carries the whole command in its data, prefix included, so that is what is
		// looked up. Data that is no format command finds no mark and changes nothing.
		const mark = formatCommands.find(([command]) => command === data)?.[1];
		if (type === 'toolbutton' && cmd === 'click' && mark) toggleMark(this.view, mark);
	}

	override onDocumentChange(): void {
		// Has to be read before statistics(), which overwrites it.
		const before = this.shown;
		const panel = this.statistics();
		if (this.shown !== before) this.update(panel);
	}

	private statistics(): WidgetJSON {
		const { words, characters } = countWords(this.view);
		this.shown = `${words} words, ${characters} characters`;
		return {
			type: 'panel',
			id: 'StatisticsPanel',
			name: 'StatisticsPanel',
			text: 'Statistics',
			expanded: true,
			children: [{ type: 'fixedtext', id: 'counted', text: this.shown }],
		};
	}
}
