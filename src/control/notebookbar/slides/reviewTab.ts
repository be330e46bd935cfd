/** Spelling and language, comments, whether everybody can use the slides, and what makes them large. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { bigAction, commandItems, separator, stayingTip, when } from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { commentsGroup, spellcheckGroup } from '../sharedGroups';
import { isPresentation } from './slideItems';

/**
 * Puts the shared groups for spelling and for comments into one list with the thesaurus, language
 * and accessibility items. The delete button is made here and handed to commentsGroup as an
 * argument, so it is no entry of its own in this list. The cleaning action at the end depends on
 * isPresentation(), which is asked anew on each call.
 */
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
		...when(
			isPresentation(),
			bigAction('cleanupdeck', _('Clean Up'), stayingTip('U'), { command: 'cleanupdeck' }),
		),
	];
}
