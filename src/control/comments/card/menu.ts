/** The menu of a card: what people can do to a comment, each in its own type of document. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { JSDialogCallback } from '../../jsdialog/builder/widgetTypes';
import type { DropdownEntry } from '../../jsdialog/dropdown/DropdownEntry';
import { OpenDropdown } from '../../jsdialog/dropdown/dropdowns';
import { CloseDropdown, IsDropdownOpen } from '../../jsdialog/dropdown/openDropdowns';
import type { Comment } from '../Comment';

/**
 * onEvent takes the chosen entry for one of these, so the id and the action it reads there have to
 * travel within the entry itself.
 */
interface Choice extends DropdownEntry {
	id: string;
	run: () => void;
}

export const menu = {
	isMenuOpen(this: Comment): boolean {
		// The same id as openContextMenu builds. The two have to change together, or an open menu
		// would count as closed.
		return IsDropdownOpen(`comment-menu-${this.data.id}`);
	},

	openContextMenu(this: Comment): void {
		const choices = this._choices();
		const id = `comment-menu-${this.data.id}`;
		const onEvent: JSDialogCallback = (_type, event, _object, _data, chosen) => {
			if (event !== 'selected') return false;
			const { id: action, run } = chosen as Choice;
			// These two lead to writing, so they run straight after the menu closes. The rest, a
			// removal for instance, is queued as a layouting task.
			const isWriting = action === 'modify' || action === 'reply';
			CloseDropdown(id, isWriting);
			// The closing menu gives the focus back first.
			if (isWriting) run();
			else app.layoutingService.appendLayoutingTask(run);
			return true;
		};
		if (choices.length) OpenDropdown(id, this.elements.menuButton, choices, onEvent);
	},

	/** Enter on a comment: the answer, or the comment itself where nobody answers. */
	writeOn(this: Comment): void {
		// The keyboard offers no more than the card does: without a menu button, Enter does
		// nothing.
		if (this.elements.menuButton.hidden) return;
		const choices = this._choices();
		// In a text, an answer comes first, even to one's own comment. Elsewhere no reply is
		// offered, so one's own comment opens for a change, and somebody else's finds neither and
		// nothing runs.
		const choice = choices.find(({ id }) => id === 'reply') ?? choices.find(({ id }) => id === 'modify');
		// Ordinary choices leave enabled undefined, which counts as allowed; an explicit false
		// stops here.
		if (choice?.enabled !== false) choice?.run();
	},

	/** Whatever the host page has hidden isn't there either. */
	_choices(this: Comment): Choice[] {
		const { list, data } = this;
		const { uiManager } = list.map;
		// One entry or none, as an array, so that spreading it below leaves no gap for what isn't
		// offered.
		const choice = (id: string, text: string, isOffered: boolean, run: () => void, command = ''): Choice[] =>
			isOffered && uiManager.isCommandVisible(command) ? [{ id, text, type: 'action', run }] : [];
		// A recorded change gets this one entry in place of the list below. For anybody but its
		// author it carries enabled false, which writeOn heeds.
		if (data.trackchange) {
			const [comment] = choice('modify', _('Comment'), true, () => list.modify(this));
			return [{ ...comment, enabled: this.isAuthor() }];
		}
		const isText = list.map.isText();
		const isRoot = this.isRootComment();
		const isLarge = !window.mode.isSmallScreenDevice();
		const [isOwn, mayRemove, mayModerate] = [this.isAuthor(), this.canRemove(), this.canModerate()];
		// Entries stand in this order. Labels are worked out anew at each call, so they fit the
		// present state: with two of three comments resolved, the thread still reads 'Resolve
		// Thread'.
		return [
			...choice('modify', _('Modify'), isOwn, () => list.modify(this), '.vyx:EditAnnotation'),
			...choice('reply', _('Reply'), isText, () => list.reply(this), '.vyx:ReplyComment'),
			...choice('remove', _('Remove'), mayRemove, () => list.remove(this), list.removalCommand()),
			...choice(
				'removeThread',
				_('Remove Thread'),
				isText && isRoot && mayRemove,
				() => list.removeThread(this),
				'.vyx:DeleteCommentThread',
			),
			...choice(
				'resolve',
				data.resolved ? _('Unresolve') : _('Resolve'),
				mayModerate && (isText || data.threaded),
				() => list.resolve(this),
				'.vyx:ResolveComment',
			),
			...choice(
				'resolveThread',
				list.threads.threadOf(this).every((each) => each.data.resolved)
					? _('Unresolve Thread')
					: _('Resolve Thread'),
				isText && isRoot && mayModerate,
				() => list.resolveThread(this),
				'.vyx:ResolveCommentThread',
			),
			...choice(
				'promote',
				_('Promote to top comment'),
				isText && !isRoot && isOwn,
				() => list.promote(this),
				'.vyx:PromoteComment',
			),
			...choice(
				'showBigger',
				list.isShownBig(this) ? _('Show on the side') : _('Open in full view'),
				isText && isLarge,
				() => list.toggleShowBigger(this),
			),
			...choice('showInNavigator', _('Show in navigator'), list.map.navigator !== undefined, () =>
				app.dispatcher.dispatch('showcommentsnavigator', data.id),
			),
		];
	},
};
