/** Lists all recorded changes of a text. The chosen one is selected there, and can be accepted or rejected. */

import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { reportChanges } from '../comments/recordedChanges';
import type { PageView } from '../text/pageSetup';
import { changeCommands } from '../text/writing/changes';
import { close, type DialogContent, dialogWith } from './DialogWindow';
import { ListDialog, type ListRow } from './ListDialog';

/**
 * By their full names, which begin with ".vyx:".
 */
const commands = new Map(changeCommands);

/** By the buttons that give them. */
const answers: Record<string, string> = {
	accept: 'AcceptTrackedChange',
	reject: 'RejectTrackedChange',
	'accept-all': 'AcceptAllTrackedChanges',
	'reject-all': 'RejectAllTrackedChanges',
};

/**
 * The number of a change, not its position in the list, links the parts: rows carry it, `choose`
 * looks the change up by it, and the buttons hand it to the command.
 */
export class ChangesDialog extends ListDialog<PageView> {
	protected override readonly listId = 'changes';
	protected override readonly title = 'Manage Tracked Changes';
	protected override readonly height = 10;

	protected override describe(): DialogContent {
		const buttons = [
			close,
			{ id: 'accept', text: 'Accept' },
			{ id: 'reject', text: 'Reject' },
			{ id: 'accept-all', text: 'Accept All' },
			{ id: 'reject-all', text: 'Reject All' },
		];
		return dialogWith(buttons, 'ChangesDialog', this.title, [this.list()]);
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		if (id === this.listId && cmd === 'select') this.choose(Number(data));
		// Buttons that aren't in `answers`, such as the one that closes, end here without a
		// command.
		const command = cmd === 'click' ? answers[id] : undefined;
		if (!command) return;
		const isForOne = id === 'accept' || id === 'reject';
		// Compared with undefined, because 0 could be a number too.
		if (isForOne && this.chosen === undefined) return;
		// With change 3 chosen, Accept passes `{ AcceptTrackedChange: { value: 3 } }`. The
		// commands for all changes get no argument.
		commands.get(`.vyx:${command}`)!(this.view, isForOne ? { [command]: { value: this.chosen } } : undefined);
	}

	protected override choose(index: number): void {
		const { view } = this;
		const change = view.document.recorded.find(index);
		// The change may have gone since the list was shown. Then neither the selection nor the
		// choice moves.
		if (!change) return;
		view.select(change);
		super.choose(index);
	}

	protected override rows(): ListRow[] {
		const { document, userName, language } = this.view;
		// Descriptions are made for this view's user name and language, so the same change can
		// read differently for others.
		return reportChanges(document, userName, language).map(({ index, description, author }) => ({
			number: index,
			columns: [description, author],
		}));
	}
}
