/** Asks before cells are merged of which more than one has something in it. */

import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import type { SheetView } from '../sheet/SheetView';
import { cancel, type DialogContent, DialogWindow, dialogWith, ok } from './DialogWindow';

export class MergeQuestion extends DialogWindow<SheetView> {
	constructor(
		view: SheetView,
		private readonly merge: () => void,
	) {
		super(view);
	}

	protected override describe(): DialogContent {
		const text = 'Only the first text stays, and all others are deleted.';
		return dialogWith([ok, cancel], 'MergeQuestion', 'Merge Cells', [
			{ id: 'reason', type: 'fixedtext', text },
		]);
	}

	/**
	 * The merging was handed in ready to run, and only a click on OK starts it. After Cancel it is
	 * never called from here, so the cells keep what they have. Nothing is remembered between
	 * events.
	 */
	override onEvent({ id, type, cmd }: WidgetEvent): void {
		if (id === ok.id && type === 'responsebutton' && cmd === 'click') this.merge();
	}
}
