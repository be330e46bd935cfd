/** What can be done to a section, in the menu of its header. Others may change the slides while it is open. */

import { app } from '../../../core/app';
import { _, _n } from '../../../core/translate';
import type { SlideSection } from '../../../protocol/parts';
import { type OwnEntry, openOwnMenu } from '../../jsdialog/dropdown/ownMenu';
import { linkEntries } from '../linked/presentationMenu';
import type { PartsPreview } from '../PartsPreview';
import { focusHeader } from './sectionHeader';
import type { SectionHeader } from './sections';

export function openSectionMenu(list: PartsPreview, header: SectionHeader, event: MouseEvent): void {
	const { _section: section } = header;
	// Must come before the menu opens, so that closing it brings the focus back to this header.
	focusHeader(header);
	openOwnMenu('slide-section-menu', list._menuPosElAt(event), entriesFor(list, section));
}

/**
 * The choice of entries is made once, at opening. For the first of three sections, one of them
 * folded, there is no "Move Section Up", but "Move Section Down", and both "Collapse All Sections"
 * and "Expand All Sections".
 */
function entriesFor(list: PartsPreview, section: SlideSection): OwnEntry[] {
	const all = list._sectionHeaders;
	// Compared by id, since `_updateSections` puts new section records on headers that stay.
	const index = all.findIndex(({ _section }) => _section.id === section.id);
	const folded = all.filter(({ _section }) => list._collapsedSections.has(_section.id)).length;
	const hasOthers = all.length > 1;
	// Returns a function, so the order goes out when the entry is chosen, not while the list is
	// built.
	const order = (command: string) => () => orderForSection(section, command);
	const entries: (OwnEntry | false)[] = [
		{ id: 'renameSection', text: _('Rename Section'), run: () => renameSection(section) },
		{ id: 'removeSection', text: _('Remove Section'), run: order('RemoveSlideSection') },
		hasOthers && {
			id: 'removeSectionAndSlides',
			text: _('Remove Section & Slides'),
			run: () => removeWithSlides(section),
		},
		index > 0 && { id: 'moveSectionUp', text: _('Move Section Up'), run: order('MoveSlideSectionUp') },
		index < all.length - 1 && {
			id: 'moveSectionDown',
			text: _('Move Section Down'),
			run: order('MoveSlideSectionDown'),
		},
		hasOthers &&
			folded < all.length && {
				id: 'collapseAllSections',
				text: _('Collapse All Sections'),
				run: () => list._collapseAllSections(),
			},
		hasOthers &&
			folded > 0 && {
				id: 'expandAllSections',
				text: _('Expand All Sections'),
				run: () => list._expandAllSections(),
			},
	];
	// Entries whose condition failed are `false` and drop out here; those for links to other
	// presentations come last.
	return [
		...entries.filter((entry) => entry !== false),
		...linkEntries(section.id, {
			update: ['updateSection', _('Update Section')],
			unlink: ['unlinkSection', _('Unlink Section')],
			unlinkAll: ['unlinkSectionAndSlides', _('Unlink Section & Slides')],
		}),
	];
}

/** Where it is now. It may have gone. */
function findSection({ id }: SlideSection): SlideSection | undefined {
	return app.slidra.sections?.find((section) => section.id === id);
}

/** The engine means the section of the slide that is shown. */
function orderForSection(section: SlideSection, command: string): void {
	// Looked up again because slides may have moved since the menu opened: a section that began at
	// 5 begins at 7 after two slides are added ahead of it. One that is gone gets no order, which
	// would otherwise hit whatever section is shown.
	const now = findSection(section);
	if (!now) return;
	// Has to precede the command, which names no section itself.
	app.map.setPart(now.startIndex);
	app.map.deselectAll();
	app.map.sendVyxCommand(`.vyx:${command}`);
}

/**
 * Nothing is deleted until people confirm; the callback then goes through `orderForSection`, which
 * finds the section anew or does nothing.
 */
function removeWithSlides(section: SlideSection): void {
	const { name, slideCount } = section;
	const question = _n(
		'Delete section "%1" and its %n slide?',
		'Delete section "%1" and its %n slides?',
		slideCount,
	);
	app.map.uiManager.showInfoModal(
		'remove-section-slides-modal',
		_('Delete'),
		question.replace('%1', () => name),
		'',
		_('OK'),
		() => orderForSection(section, 'RemoveSlideSectionAndSlides'),
		true,
		'remove-section-slides-modal-response',
	);
}

/**
 * Also called on a double click on the header. Unlike the other orders this one carries the
 * section's index, so the shown slide needn't change.
 */
export function renameSection(section: SlideSection): void {
	app.map.uiManager.showInputModal(
		'rename-section',
		_('Rename Section'),
		_('Enter new section name:'),
		section.name,
		_('OK'),
		(name) => {
			// Taken when the name is confirmed, not when the dialog opens, as sections added or
			// moved meanwhile shift the index.
			const index = app.slidra.sections?.findIndex(({ id }) => id === section.id) ?? -1;
			// An empty or unchanged name, or a section that has gone, sends nothing.
			if (!name || name === section.name || index < 0) return;
			app.map.sendVyxCommand('.vyx:RenameSlideSection', {
				SectionIndex: { type: 'long', value: index },
				Name: { type: 'string', value: name },
			});
		},
	);
}
