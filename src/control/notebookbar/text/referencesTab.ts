/** What leads readers from one place of the text to another. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { unlinkCitations } from '../../../protocol/citations';
import type { KeyTip, WidgetJSON } from '../../../protocol/dialogs/widgets';
import {
	bigAction,
	commandItems,
	group,
	more,
	separator,
	smallAction,
	stacked,
	stayingTip,
	when,
} from '../ribbonItems';
import { keyTip } from '../ribbonTab';

/**
 * Builds the references tab with groups for the index, footnotes and links, and adds citations if
 * the map has a zotero object. The citation widgets come from a separate function because their
 * actions are made without the command builders used for the rest. The separator in front of them
 * depends on the same condition.
 */
export function referencesTab(): WidgetJSON[] {
	const { small, big } = commandItems('text');
	// The arguments of when are evaluated before it is called, so citations runs even without
	// zotero. It has to stay free of anything that needs that object.
	return [
		group('references-index', _('Table of Contents'), stayingTip('T'), [
			big('references-insert-index', 'InsertMultiIndex', stayingTip('T'), { text: _('Table of Contents') }),
			stacked(
				small('references-update-index', 'UpdateCurIndex', keyTip('U'), { text: _('Update Index') }),
				small('references-insert-index-entry', 'InsertIndexesEntry', stayingTip('E')),
			),
		]),
		separator('references-insertindexesentry'),
		group(
			'references-notes',
			_('Footnotes'),
			stayingTip('F'),
			[
				big('references-insert-footnote', 'InsertFootnote', keyTip('F')),
				big('references-insert-endnote', 'InsertEndnote', keyTip('N')),
			],
			more('.vyx:FootnoteDialog', stayingTip('MF')),
		),
		separator('references-insertendnote'),
		group('references-links', _('Links'), stayingTip('C'), [
			big('references-insert-reference', 'InsertReferenceField', stayingTip('C')),
			big('references-insert-bookmark', 'InsertBookmark', stayingTip('B')),
		]),
		...when(app.map.zotero, separator('references-zoterosetdocprefs'), citations()),
	];
}

/** For who has a library of sources. */
function citations(): WidgetJSON {
	// In toolboxes they would have no labels.
	const pair = (id: string, ...children: WidgetJSON[]): WidgetJSON => ({
		id,
		type: 'container',
		vertical: 'true',
		children,
	});
	// Not the small of referencesTab: this one builds on smallAction and puts the label beside the
	// icon. stateCommand stays undefined for the two add buttons. Refresh and unlink both get
	// unlinkCitations, so their state follows one shared command.
	const small = (id: string, text: string, accessibility: KeyTip, stateCommand?: string) =>
		smallAction(id, text, accessibility, { inlineLabel: true, stateCommand });
	// The preferences button names its command separately because the id is written
	// 'zoteroSetDocPrefs' and the command is in lower case.
	return group('references-citations', _('Citations'), stayingTip('Z'), [
		pair(
			'zoterocontaineradd',
			small('zoteroaddeditcitation', _('Add Citation'), stayingTip('ZA')),
			small('zoteroaddnote', _('Add Citation Note'), stayingTip('ZN')),
		),
		bigAction('zoteroaddeditbibliography', _('Add Bibliography'), keyTip('ZB')),
		pair(
			'zoterocontainerrefresh',
			small('zoterorefresh', _('Refresh Citations'), keyTip('ZR'), unlinkCitations),
			small('zoterounlink', _('Unlink Citations'), keyTip('ZU'), unlinkCitations),
		),
		bigAction('zoteroSetDocPrefs', _('Citation Preferences'), stayingTip('ZP'), {
			command: 'zoterosetdocprefs',
		}),
	]);
}
