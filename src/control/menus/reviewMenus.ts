/** The menus for recorded changes, comparisons and comments. */

import { _VYX } from '../../app/commandTexts/commandLabel';
import { _ } from '../../core/translate';
import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';
import { allowsLocalFiles, type Menu, offeredBy } from './menuEntries';

/**
 * The id and the action are the same string, so 'inline' gives "viewchanges-inline" for both. An
 * entry without `img` simply has none, as "Hidden" does.
 */
const view = (text: string, how: string, img?: string): DropdownEntry => ({
	id: `viewchanges-${how}`,
	text,
	img,
	action: `viewchanges-${how}`,
	checked: false,
});

/**
 * The label comes from the command by way of `_VYX`, in its wording for texts, so no text is
 * written here. The id is given separately, as it doesn't always follow the command's name.
 */
const change = (id: string, vyx: string): DropdownEntry => ({ id, text: _VYX(vyx, 'text'), vyx });

/**
 * Kept apart from the list because it has to decide anew whether it is shown.
 */
const allUsers: DropdownEntry = {
	id: 'review-track-changes-all-views',
	text: _('All users'),
	vyx: '.vyx:TrackChangesInAllViews',
	/** In an app there is nobody else. */
	get hidden() {
		// Read with each access and not when the module is loaded, so `window.mode` needs to be
		// there only once a menu is opened. Either condition is enough to hide the entry.
		return window.mode.isOVDesktop() || window.ThisIsAnApp === true;
	},
};

/**
 * "Off" sends an explicit false, so choosing it twice doesn't turn recording on again. For
 * comparisons, the local document depends on the same switch of the host as local pictures, and
 * the remote one on `EnableInsertRemoteFile`, like remote multimedia. If both are hidden, the
 * options for comparing remain. The separator there has an id of its own, by which it can be told
 * from others.
 */
export const reviewMenus: Menu[] = [
	[
		'ViewChangesMenu',
		[
			view(_('Inline'), 'inline', 'showtrackedchanges'),
			view(_('Side by Side'), 'sidebyside', 'comparechanges'),
			view(_('Hidden'), 'hidden'),
		],
	],
	[
		'RecordTrackedChangesMenu',
		[
			{
				id: 'review-track-changes-off',
				text: _('Off'),
				vyx: '.vyx:TrackChanges?TrackChanges:bool=false',
			},
			{ id: 'review-track-changes-this-view', text: _('This user'), vyx: '.vyx:TrackChangesInThisView' },
			allUsers,
		],
	],
	[
		'AcceptTrackedChangesMenu',
		[
			change('review-accept-tracked-change', '.vyx:AcceptTrackedChange'),
			change('review-accept-tracked-change-to-next', '.vyx:AcceptTrackedChangeToNext'),
			change('acceptalltrackedchanges', '.vyx:AcceptAllTrackedChanges'),
		],
	],
	[
		'RejectTrackedChangesMenu',
		[
			change('review-reject-tracked-change', '.vyx:RejectTrackedChange'),
			change('review-reject-tracked-change-to-next', '.vyx:RejectTrackedChangeToNext'),
			change('rejectalltrackedchanges', '.vyx:RejectAllTrackedChanges'),
		],
	],
	[
		'CompareDocumentsMenu',
		[
			offeredBy(allowsLocalFiles, { text: _('Compare Local Document'), action: 'localcomparedocuments' }),
			offeredBy((host) => host.EnableInsertRemoteFile, {
				text: _('Compare'),
				action: 'remotecomparedocuments',
			}),
			{ id: 'CompareDocumentsMenuSeparator', type: 'separator' },
			{ text: _('Comparison Options...'), vyx: '.vyx:CompareDocumentsOptions' },
		],
	],
	[
		'AnnotationMenu',
		[
			{ text: _('Insert comment'), action: 'insertcomment' },
			{ text: _('Comments list'), action: 'showcommentsnavigator' },
		],
	],
];
