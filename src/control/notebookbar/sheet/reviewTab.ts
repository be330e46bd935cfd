/** Spelling and language, comments, and who may change a sheet. */

import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, separator, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { commentsGroup, spellcheckGroup } from '../sharedGroups';

export function reviewTab(): WidgetJSON[] {
	const { small, big, menu } = commandItems('spreadsheet');
	// A sheet deletes a comment with DeleteNote, so that button is made here and handed to the
	// shared group. Its tip D is free beside C and H of that group. The language menu has the same
	// name on both sides of the colon in its id, while its separator is called review-language.
	return [
		spellcheckGroup('spreadsheet'),
		separator('review-spellcheck'),
		menu('LanguageMenu:LanguageMenu', 'LanguageMenu', stayingTip('L')),
		separator('review-language'),
		commentsGroup('spreadsheet', small('review-delete-comment', 'DeleteNote', keyTip('D'))),
		separator('review-comments'),
		big('review-protect', 'Protect', keyTip('PS')),
	];
}
