/** Spelling and language, comments, and what others have changed. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import {
	actionCheckbox,
	commandItems,
	group,
	more,
	separator,
	stacked,
	stayingTip,
	when,
} from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { accessibilityCheck } from './helpTab';

/**
 * Puts together the review tab: word count and language tools, spelling, autocorrection, comments,
 * tracked changes and the accessibility check. Most of it is fixed. The translation button depends
 * on a window flag, and the tracking group and the compare menu depend on one host setting that
 * can hide them. The tracking group is built by changes, and the last button comes from the help
 * tab's accessibilityCheck under an id of its own.
 */
export function reviewTab(): WidgetJSON[] {
	const { small, big, checkbox } = commandItems('text');
	const everywhere = commandItems();
	// A missing setting counts as false, so the controls show unless the host asks to hide them.
	const showsChanges = !app.map.wopi.HideChangeTrackingControls;
	// changes() runs before when checks showsChanges, so the tracking group is built even if it is
	// then left out. The translation button has two hurdles: the window flag has to be set, and
	// hideWhenDisabled hides it while its command is disabled.
	return [
		big('review-word-count-dialog', 'WordCountDialog', stayingTip('W', 'W')),
		everywhere.big('review-thesaurus-dialog', 'ThesaurusDialog', stayingTip('E')),
		everywhere.menu('LanguageMenu:LanguageMenu', 'LanguageMenu', stayingTip('ZL')),
		...when(
			window.translationEnabled,
			big('review-translate', 'Translate', stayingTip('ZT'), { hideWhenDisabled: true }),
		),
		separator('review-wordcountdialog'),
		group(
			'review-Spellcheck',
			_('Spellcheck'),
			stayingTip('SP', 'SP'),
			[
				stacked(
					small('review-spelling-and-grammar-dialog', 'SpellingAndGrammarDialog', stayingTip('SP'), {
						text: _('Spelling Options'),
					}),
					checkbox('review-spell-online', 'SpellOnline', keyTip('SO'), { text: _('Auto Spell Check') }),
				),
			],
			{ icon: 'lc_spellcheck.svg' },
		),
		separator('review-spellcheck'),
		group(
			'review-AutoCorrect',
			_VYX('.vyx:AutoFormatMenu', 'text'),
			stayingTip('AW'),
			[
				stacked(
					[
						small('review-online-autoformat', 'OnlineAutoFormat', keyTip('AW')),
						small('review-autoformat-apply', 'AutoFormatApply', keyTip('AY')),
					],
					[
						small('review-autoformat-redline-apply', 'AutoFormatRedlineApply', stayingTip('AD')),
						small('review-autocorrect-dialog', 'AutoCorrectDlg', stayingTip('AO')),
					],
				),
			],
			{ icon: 'lc_onlineautoformat.svg' },
		),
		separator('review-spell'),
		everywhere.big('review-insert-annotation', 'InsertAnnotation', stayingTip('CM', 'N')),
		separator('review-comment'),
		group(
			'review-comments',
			_('Show Comments'),
			stayingTip('SC'),
			[
				stacked(
					actionCheckbox('showannotations', _('Show Comments'), keyTip('SA')),
					checkbox('review-show-resolved-annotations', 'ShowResolvedAnnotations', keyTip('RA')),
				),
				stacked(
					everywhere.small('review-reply-comment', 'ReplyComment', keyTip('RC')),
					everywhere.small('review-delete-comment', 'DeleteComment', keyTip('DC')),
				),
			],
			more('showcommentsnavigator', keyTip('MC')),
		),
		...when(showsChanges, separator('review-deletecomment'), changes()),
		separator('review-accepttrackedchanges'),
		...when(
			showsChanges,
			commandItems('text').menu('review-compare:CompareDocumentsMenu', 'CompareDocuments', keyTip('RO')),
			separator('review-compare'),
		),
		accessibilityCheck('review-accessibility-check', stayingTip('A1', 'B')),
	];
}

/**
 * Orders the group by how the work goes: recording and viewing first, then moving between changes,
 * then deciding on them.
 */
function changes(): WidgetJSON {
	const { small, menu } = commandItems('text');
	// Derives four names from one word. decide('Accept', 'AC') gives the id
	// 'review-accept-tracked-change:AcceptTrackedChangesMenu', the command
	// AcceptTrackedChangeToNext, the label of '.vyx:AcceptTrackedChange' and the callback
	// 'acceptTrackedChangeToNext'. The label is looked up under the shorter command, without
	// ToNext. A renamed command would therefore need changes in several of these patterns.
	const decide = (name: 'Accept' | 'Reject', letters: string) =>
		menu(
			`review-${name.toLowerCase()}-tracked-change:${name}TrackedChangesMenu`,
			`${name}TrackedChangeToNext`,
			keyTip(letters, letters),
			{
				text: _VYX(`.vyx:${name}TrackedChange`, 'text'),
				applyCallback: `${name.toLowerCase()}TrackedChangeToNext`,
			},
		);
	// The view menu is a plain literal because its command 'viewchanges' is not made by the
	// builders, so its text and icon are given by hand.
	return group('review-tracking', _('Tracking'), stayingTip('TC'), [
		menu('review-track-changes:RecordTrackedChangesMenu', 'TrackChanges', keyTip('TC'), {
			applyCallback: 'toggletracking',
		}),
		{
			id: 'compare-tracked-change:ViewChangesMenu',
			type: 'menubutton',
			command: 'viewchanges',
			text: _('View Changes'),
			icon: 'lc_comparechanges.svg',
			accessibility: keyTip('CC'),
		},
		stacked(
			small('review-next-tracked-change', 'NextTrackedChange', keyTip('H', 'H')),
			small('review-previous-tracked-change', 'PreviousTrackedChange', keyTip('F', 'F')),
		),
		decide('Accept', 'AC'),
		decide('Reject', 'JR'),
		stacked(
			small('review-reinstate-tracked-change', 'ReinstateTrackedChange', keyTip('RR')),
			small('review-accept-tracked-changes', 'AcceptTrackedChanges', stayingTip('AA')),
		),
	]);
}
