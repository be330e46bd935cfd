/** What can be done with a source, in the menu of its row. */

import { type OwnEntry, openOwnMenu } from '../../control/jsdialog/dropdown/ownMenu';
import { _ } from '../../core/translate';
import { LinkUpdate } from '../../map/parts/LinkUpdate';
import type { SlideImportSource } from '../sources/SlideImportSource';
import type { SlideImportPane } from './SlideImportPane';

export function openSourceMenu(pane: SlideImportPane, source: SlideImportSource, anchor: HTMLElement): void {
	openOwnMenu('slide-import-source-menu', anchor, entriesFor(pane, source));
}

function entriesFor(pane: SlideImportPane, source: SlideImportSource): OwnEntry[] {
	const { map, session } = pane;
	const { key, name, slides, expanded, persistentLink } = source;
	const links = map.slideLinks!;
	// Decides the last entry: a source that slides are linked to can be updated here but not
	// removed from the list.
	const isLinked = links.linkedSourceOf(source) !== '';
	// An insert under way or an existing link to the whole file withdraws the offer; so does,
	// below, a source without slides.
	const canLinkWhole =
		session.formatKeepsLinks() && session.state !== 'inserting' && !links.isLinkedAsWhole(persistentLink);
	const entries: (OwnEntry | false)[] = [
		{
			id: 'toggle',
			text: expanded ? _('Hide slides') : _('Show slides'),
			run: () => pane.toggleSource(source),
		},
		{ id: 'reload', text: _('Reload slides'), run: () => pane.reloadSource(source) },
		slides.length > 0 && {
			id: 'selectall',
			text: _('Select all slides'),
			run: () => {
				// Comes first, because `setSelection` takes bare indices, which are meant for the
				// active source. The keys run from 0 to the last slide, folded ones included,
				// unlike Control+A in the list.
				pane.activate(source);
				session.setSelection(slides.keys());
			},
		},
		slides.length > 0 &&
			canLinkWhole && {
				id: 'linkwhole',
				text: _('Link whole presentation'),
				run: () => {
					// `insertWhole` gets just a name, so the source has to be the active one by
					// then.
					pane.activate(source);
					session.insertWhole(name);
				},
			},
		isLinked
			? {
					id: 'update',
					text: _('Update the slides linked to this file'),
					run: () => LinkUpdate.update(map, { kind: 'source', source: key }),
				}
			: { id: 'remove', text: _('Remove from list'), run: () => pane.removeFromList(source) },
	];
	return entries.filter((entry) => entry !== false);
}
