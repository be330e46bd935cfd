/** The menu of a card. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { JSDialogCallback } from '../../jsdialog/builder/widgetTypes';
import type { DropdownEntry } from '../../jsdialog/dropdown/DropdownEntry';
import { OpenDropdown } from '../../jsdialog/dropdown/dropdowns';
import { CloseAllDropdowns, IsDropdownOpen } from '../../jsdialog/dropdown/openDropdowns';
import type { Comment } from '../Comment';

export const menu = {
	isMenuOpen(this: Comment): boolean {
		return IsDropdownOpen(`comment-menu-${this.data.id}`);
	},

	openContextMenu(this: Comment): void {
		const { list, data } = this;
		const isText = list.map.isText();
		const root = list.getRoot(this);
		const runs = new Map<string, () => void>();
		const entry = (id: string, text: string, isOffered: boolean, run: () => void): DropdownEntry[] => {
			runs.set(id, run);
			return isOffered ? [{ id, text, type: 'comboboxentry' }] : [];
		};
		const resolve = data.resolved ? _('Unresolve') : _('Resolve');
		const entries = [
			...entry('modify', _('Modify'), this.isAuthor(), () => list.modify(this)),
			...entry('reply', _('Reply'), isText && !data.trackchange, () => list.reply(this)),
			...entry('remove', _('Remove'), !data.trackchange && this.canRemove(), () => list.remove(this)),
			...entry(
				'removethread',
				_('Remove Thread'),
				isText && root.children.length > 0 && root.canRemove(),
				() => list.removeThread(root),
			),
			...entry('resolve', resolve, isText && !data.trackchange && this.canModerate(), () =>
				list.resolve(this),
			),
		];
		const onEvent: JSDialogCallback = (_type, event, _object, _data, chosen) => {
			const run = event === 'selected' && runs.get((chosen as DropdownEntry).id ?? '');
			if (!run) return false;
			CloseAllDropdowns();
			// The closing menu gives the focus back first.
			app.layoutingService.appendLayoutingTask(run);
			return true;
		};
		OpenDropdown(`comment-menu-${data.id}`, this.elements.menuButton, entries, onEvent);
	},
};
