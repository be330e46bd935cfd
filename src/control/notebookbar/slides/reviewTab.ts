/** Spelling and language, comments, and whether everybody can use the slides. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, separator, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { commentsGroup, spellcheckGroup } from '../sharedGroups';

export function reviewTab(): WidgetJSON[] {
	const { small, big, menu } = commandItems('presentation');
	return [
		spellcheckGroup('presentation'),
		separator('review-spellcheck'),
		big('review-thesaurus', 'ThesaurusDialog', stayingTip('E')),
		menu('LanguageMenu:LanguageMenu', 'LanguageMenu', stayingTip('L')),
		separator('review-language'),
		commentsGroup(
			'presentation',
			small('review-delete-comment', 'DeleteAnnotation', keyTip('D'), { text: _('Delete Comment') }),
		),
		separator('review-comments'),
		big('review-accessibility', 'SidebarDeck.A11yCheckDeck', keyTip('A')),
	];
}
