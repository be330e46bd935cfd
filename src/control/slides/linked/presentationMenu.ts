/** What can be done to a linked presentation, in the menu of its header. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { LinkUpdate } from '../../../map/parts/LinkUpdate';
import { type OwnEntry, openOwnMenu } from '../../jsdialog/dropdown/ownMenu';
import type { PartsPreview } from '../PartsPreview';
import { focusHeader } from '../sections/sectionHeader';
import type { PresentationHeader } from './presentations';

export function openPresentationMenu(
	list: PartsPreview,
	header: PresentationHeader,
	event: MouseEvent,
): void {
	const { id } = header._link;
	focusHeader(header);
	openOwnMenu('slide-presentation-menu', list._menuPosElAt(event), [
		...openingEntries(list, id),
		...linkEntries(id, {
			update: ['updatePresentation', _('Update Presentation')],
			unlink: ['unlinkPresentation', _('Unlink Presentation')],
			unlinkAll: ['unlinkPresentationAndContents', _('Unlink Presentation & Contents')],
		}),
	]);
}

/**
 * The first case that fits decides: an open panel can be closed, and where panels are possible one
 * can be opened. Otherwise only the grid offers to expand or collapse in place, and elsewhere
 * there is no such entry.
 */
function openingEntries(list: PartsPreview, id: string): OwnEntry[] {
	if (list._isLinkPanelOn(id)) {
		return [{ id: 'closePanel', text: _('Close Panel'), run: () => list.closeLinkPanel() }];
	}
	if (list._hasLinkPanels()) {
		// It may have gone while the menu was open.
		const open = () => {
			// Looked up again by its id when the entry is chosen, as the header from the click may
			// be out of date.
			const header = list._presentationHeaderOf(id);
			if (header) list._openLinkPanel(header);
		};
		return [{ id: 'openInPanel', text: _('Open in Panel'), run: open }];
	}
	if (!list._gridMode) return [];
	return list._isPresentationExpanded(id)
		? [
				{
					id: 'collapsePresentation',
					text: _('Collapse Presentation'),
					run: () => list._setPresentationExpanded(id, false),
				},
			]
		: [
				{
					id: 'expandPresentation',
					text: _('Expand Presentation'),
					run: () => list._setPresentationExpanded(id, true),
				},
			];
}

/**
 * This id is that of the menu entry, not of the link.
 */
type Named = [id: string, text: string];

/** Menu entries for slides or a section that follow another presentation. None for what follows nothing. */
export function linkEntries(
	id: string,
	names: { update: Named; unlink: Named; unlinkAll: Named },
): OwnEntry[] {
	// An empty id, no links at all or an unknown id give an empty list, which callers can spread
	// into their menu as it is.
	const links = app.map.slideLinks;
	if (!id || !links?.getLink(id)) return [];
	// The inner `id` hides the outer one: it names the entry, while the functions passed as `run`
	// act on the link.
	const entry = ([id, text]: Named, run: () => void): OwnEntry => ({ id, text, run });
	// Updating is offered just for links that can be updated, the two ways of unlinking for any
	// link. These differ in the flag for `breakLink`, which is true where the contents are to be
	// unlinked too.
	return [
		...(links.isUpdatable(id)
			? [entry(names.update, () => LinkUpdate.update(app.map, { kind: 'slides', id }))]
			: []),
		entry(names.unlink, () => links.breakLink(id, false)),
		entry(names.unlinkAll, () => links.breakLink(id, true)),
	];
}
