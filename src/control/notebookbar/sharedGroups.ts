/** Groups that look the same for several types of documents, each of which has its own labels for their commands. */

import type { LabelComponent } from '../../app/commandTexts/commandLabel';
import { _ } from '../../core/translate';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { actionCheckbox, brush, commandItems, group, more, stacked, stayingTip } from './ribbonItems';
import { keyTip } from './ribbonTab';

// --- Of sheets and slides

export function undoing(component: LabelComponent): WidgetJSON {
	// The component decides which document type's labels the buttons get, so it has to name the
	// ribbon that shows them.
	const { small } = commandItems(component);
	const rows = stacked(small('home-undo', 'Undo', keyTip('ZZ')), small('home-redo', 'Redo', keyTip('ZY')));
	// The id comes after the spread, so it wins over an id that stacked may have set itself. Undo
	// and Redo keep their own ids inside.
	return { ...rows, id: 'home-do' };
}

/**
 * Sheets and slides get the same ids, tips and order from here, and a changed id or tip changes in
 * both ribbons. The ids begin with home-, so two copies in one ribbon would share them.
 */
export function clipboardGroup(component: LabelComponent): WidgetJSON {
	const { small, menu } = commandItems(component);
	// Each array handed to stacked is a row, here Cut with the brush above, and Copy with
	// ResetAttributes below. Paste stands outside the stack and so beside both rows. The
	// applyCallback of Paste is a .vyx: command, while that of Copy is the plain name copy.
	return group('home-clipboard', _('Clipboard'), stayingTip('V'), [
		menu('home-paste:PasteMenu', 'Paste', stayingTip('V'), { applyCallback: '.vyx:Paste' }),
		stacked(
			[small('home-cut', 'Cut', keyTip('X'), { type: 'customtoolitem' }), brush()],
			[
				menu('home-copy:CopyMenu', 'Copy', keyTip('C'), { noLabel: true, applyCallback: 'copy' }),
				small('home-reset-attributes', 'ResetAttributes', keyTip('E')),
			],
		),
	]);
}

export function spellcheckGroup(component: LabelComponent): WidgetJSON {
	const { big, checkbox } = commandItems(component);
	// The group repeats the tip SP of its first button, so the two have to be changed together. SP
	// and SO share their first letter, so S alone can't be the tip of another item beside them.
	return group(
		'review-spellcheck',
		_('Spellcheck'),
		stayingTip('SP'),
		[
			big('review-spelling', 'SpellDialog', stayingTip('SP')),
			checkbox('review-spell-online', 'SpellOnline', keyTip('SO'), { text: _('Auto Spell Check') }),
		],
		{ icon: 'lc_spelldialog.svg' },
	);
}

/** Each type has a command of its own that deletes a comment. */
export function commentsGroup(component: LabelComponent, deletion: WidgetJSON): WidgetJSON {
	const { big } = commandItems(component);
	// The deletion button comes ready made and goes into the row below the checkbox. Its caller
	// must pick a tip other than C and H, which are taken here; sheets pass D.
	return group(
		'review-comments',
		_('Comments'),
		stayingTip('C'),
		[
			big('review-insert-comment', 'InsertAnnotation', stayingTip('C')),
			stacked(actionCheckbox('showannotations', _('Show Comments'), keyTip('H')), deletion),
		],
		{ icon: 'lc_shownote.svg' },
	);
}

// --- Of tables in texts and on slides

export function rowsAndColumns(component: LabelComponent): WidgetJSON {
	const { small } = commandItems(component);
	// Rows stand first in both arrays, so that before is above after. Deleting rows stands above
	// deleting columns, and deleting the whole table stands outside the stack.
	return group('table-insert', _('Rows & Columns'), stayingTip('IB'), [
		stacked(
			[
				small('table-insert-rows-before', 'InsertRowsBefore', keyTip('IB')),
				small('table-insert-columns-before', 'InsertColumnsBefore', keyTip('IL')),
				small('table-delete-rows', 'DeleteRows', keyTip('DR')),
			],
			[
				small('table-insert-rows-after', 'InsertRowsAfter', keyTip('IA')),
				small('table-insert-columns-after', 'InsertColumnsAfter', keyTip('IR')),
				small('table-delete-columns', 'DeleteColumns', keyTip('DC')),
			],
		),
		small('table-delete-table', 'DeleteTable', keyTip('DT')),
	]);
}

/**
 * The caller picks the letters for the group's own tip. OR, BR, OC, BC and TD are fixed here, so
 * the tab around the group must leave those free.
 */
export function tableSize(component: LabelComponent, letters: string): WidgetJSON {
	const { small } = commandItems(component);
	// The upper row is for rows and the lower for columns, in the same order, so that the optimal
	// sizes stand above each other and so do the two ways to distribute.
	const rows = stacked(
		[
			small('table-optimal-row-height', 'SetOptimalRowHeight', keyTip('OR')),
			small('table-distribute-rows', 'DistributeRows', keyTip('BR')),
		],
		[
			small('table-optimal-column-width', 'SetOptimalColumnWidth', keyTip('OC')),
			small('table-distribute-columns', 'DistributeColumns', keyTip('BC')),
		],
	);
	return group(
		'table-size',
		_('Size'),
		stayingTip(letters),
		[rows],
		more('.vyx:TableDialog', stayingTip('TD')),
	);
}
