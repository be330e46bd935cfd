/** Lists all recorded changes of a text. The chosen one is selected there, and can be accepted or rejected. */

import type { TreeViewEntry, TreeViewJSON } from '../../src/protocol/dialogs/trees';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { reportChanges } from '../comments/recordedChanges';
import { changeCommands } from '../text/changes';
import type { PageView } from '../text/pageSetup';
import { close, type DialogContent, DialogWindow, dialogWith } from './DialogWindow';

const commands = new Map(changeCommands);

/** By the buttons that give them. */
const answers: Record<string, string> = {
	accept: 'AcceptTrackedChange',
	reject: 'RejectTrackedChange',
	'accept-all': 'AcceptAllTrackedChanges',
	'reject-all': 'RejectAllTrackedChanges',
};

export class ChangesDialog extends DialogWindow<PageView> {
	/** Its number. */
	private chosen?: number;
	private shown = '';

	protected override describe(): DialogContent {
		const buttons = [
			close,
			{ id: 'accept', text: 'Accept' },
			{ id: 'reject', text: 'Reject' },
			{ id: 'accept-all', text: 'Accept All' },
			{ id: 'reject-all', text: 'Reject All' },
		];
		return dialogWith(buttons, 'ChangesDialog', 'Manage Tracked Changes', [this.list()]);
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		if (id === 'changes' && cmd === 'select') this.choose(Number(data));
		const command = cmd === 'click' ? answers[id] : undefined;
		if (!command) return;
		const isForOne = id === 'accept' || id === 'reject';
		if (isForOne && this.chosen === undefined) return;
		commands.get(`.vyx:${command}`)!(this.view, isForOne ? { [command]: { value: this.chosen } } : undefined);
	}

	override onDocumentChange(): void {
		const before = this.shown;
		const list = this.list();
		if (this.shown !== before) this.update(list);
	}

	private choose(index: number): void {
		const { view } = this;
		const change = view.document.recorded.find(index);
		if (!change) return;
		this.chosen = index;
		view.select(change);
		this.order({ control_id: 'changes', action_type: 'select', position: String(index) });
	}

	/** When the chosen one is done, the next in the list takes its place. */
	private list(): TreeViewJSON {
		const { document, userName, language } = this.view;
		const changes = reportChanges(document, userName, language);
		if (!changes.some(({ index }) => index === this.chosen)) this.chosen = changes[0]?.index;
		const entries = changes.map(({ index, description, author }): TreeViewEntry => {
			const columns = [{ text: description }, { text: author }];
			return { row: index, text: description, columns, selected: index === this.chosen };
		});
		this.shown = JSON.stringify(entries);
		return {
			type: 'treelistbox',
			id: 'changes',
			aria: { label: 'Manage Tracked Changes' },
			heightRows: 10,
			entries,
		};
	}
}
