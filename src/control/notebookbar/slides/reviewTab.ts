/** Spelling and language, comments, and whether everybody can use the slides. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { actionCheckbox, commandItems, group, separator, stacked, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';

export function reviewTab(): WidgetJSON[] {
	const { small, big, menu, checkbox } = commandItems('presentation');
	return [
		group(
			'review-spellcheck',
			_('Spellcheck'),
			stayingTip('SP'),
			[
				big('review-spelling', 'SpellDialog', stayingTip('SP')),
				checkbox('review-spell-online', 'SpellOnline', keyTip('SO'), { text: _('Auto Spell Check') }),
			],
			{ icon: 'lc_spelldialog.svg' },
		),
		separator('review-spellcheck'),
		big('review-thesaurus', 'ThesaurusDialog', stayingTip('E')),
		menu('LanguageMenu:LanguageMenu', 'LanguageMenu', stayingTip('L')),
		separator('review-language'),
		group(
			'review-comments',
			_('Comments'),
			stayingTip('C'),
			[
				big('review-insert-comment', 'InsertAnnotation', stayingTip('C')),
				stacked(
					actionCheckbox('showannotations', _('Show Comments'), keyTip('H')),
					small('review-delete-comment', 'DeleteAnnotation', keyTip('D'), { text: _('Delete Comment') }),
				),
			],
			{ icon: 'lc_shownote.svg' },
		),
		separator('review-comments'),
		big('review-accessibility', 'SidebarDeck.A11yCheckDeck', keyTip('A')),
	];
}
