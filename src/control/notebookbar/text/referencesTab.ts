/** What leads readers from one place of the text to another. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, group, more, separator, stacked, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';

export function referencesTab(): WidgetJSON[] {
	const { small, big } = commandItems('text');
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
	];
}
