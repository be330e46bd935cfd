/** What can be put into a text. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import {
	bigAction,
	commandItems,
	designModeSwitch,
	group,
	separator,
	smallAction,
	stacked,
	stayingTip,
	when,
} from '../ribbonItems';
import { keyTip } from '../ribbonTab';

/**
 * Lists what the insert tab offers, from page breaks and tables to symbols. The fixed groups stand
 * in the array directly, while three parts depend on the session: the assistant button on a host
 * setting, the Fontwork button on the file format, and the link buttons on whether the host has a
 * picker. The last of these is worked out in links, which hands back a single widget in both
 * cases. The items from designModeSwitch close the list.
 */
export function insertTab(): WidgetJSON[] {
	const { small, big, menu } = commandItems('text');
	// Builders without a component, for commands such as InsertGraphic and DrawText that are not
	// looked up for 'text'.
	const everywhere = commandItems();
	// Read once while the tab is built, so a later change of the setting shows only after the list
	// is built again.
	const { EnableRemoteAIContent } = app.map.wopi;
	// Only these formats keep such texts.
	const forODF = { visible: String(app.QFUtil.isFileODF(app.map)) };
	const iconOnly = { noLabel: true };
	// forODF goes to the Fontwork button and is also spread over the separator after it, so the
	// two show and hide together. For other formats both stay in the list with visible set to
	// 'false'. The assistant and its separator are passed to when instead, under one condition.
	return [
		group('insert-page-control', _('Page'), stayingTip('B', 'SU'), [
			big('insert-insert-page-break', 'InsertPagebreak', keyTip('B', 'SU')),
			big('insert-insert-title-page-dialog', 'TitlePageDialog', stayingTip('TI')),
		]),
		separator('insert-insertpagebreak'),
		menu('insert-insert-table:InsertTableMenu', 'InsertTable', stayingTip('IT'), { text: _('Table') }),
		separator('insert-inserttable'),
		group(
			'insert-illustrations',
			_('Illustrations'),
			stayingTip('P', 'BI'),
			[
				stacked(
					everywhere.menu(
						'insert-insert-graphic:InsertImageMenu',
						'InsertGraphic',
						keyTip('PI', 'BI'),
						iconOnly,
					),
					small('insert-insert-line', 'Line', keyTip('IL')),
				),
				stacked(
					menu('insert-insert-shapes:InsertShapesMenu', 'BasicShapes', stayingTip('IH'), {
						...iconOnly,
						text: _('Shapes'),
					}),
					everywhere.small('insert-insert-object-chart', 'InsertObjectChart', stayingTip('C')),
				),
			],
			{ icon: 'lc_insertgraphic.svg' },
		),
		separator('insert-insertobjectchart'),
		links(),
		separator('insert-hyperlinkdialog'),
		...when(
			EnableRemoteAIContent,
			bigAction('insert-insert-remote-ai-content', _('Assistant'), keyTip('AS'), {
				class: 'vyxremoteaicontent',
				command: 'remoteaicontent',
			}),
			separator('insert-remoteaicontent'),
		),
		big('insert-insert-annotation', 'InsertAnnotation', stayingTip('ZC', 'ZC')),
		separator('insert-insertannotation'),
		group('insert-header-footer', _('Header & Footer'), stayingTip('H', 'H'), [
			stacked(
				small('insert-insert-page-header', 'InsertPageHeader', keyTip('H', 'H')),
				small('insert-insert-page-footer', 'InsertPageFooter', keyTip('O')),
			),
			stacked(
				small('insert-insert-page-number-wizard', 'PageNumberWizard', stayingTip('NU')),
				small('insert-insert-field-control', 'InsertFieldCtrl', stayingTip('IE')),
			),
		]),
		separator('header-footer'),
		group('insert-section', _('Section'), stayingTip('IS'), [
			stacked(
				small('insert-insert-section', 'InsertSection', stayingTip('IS')),
				small('insert-frame', 'InsertFrame', stayingTip('PT')),
			),
		]),
		separator('insert-insertsection'),
		group('insert-text', _('Text'), stayingTip('X'), [
			everywhere.big('insert-draw-text', 'DrawText', keyTip('X')),
			big('insert-insert-vertical-text', 'VerticalText', stayingTip('VT')),
		]),
		separator('insert-insertline'),
		everywhere.big('insert-font-gallery-floater', 'FontworkGalleryFloater', stayingTip('FG'), forODF),
		{ ...separator('insert-fontgalleryfloater'), ...forODF },
		menu('insert-FormattingMarkMenu:FormattingMarkMenu', 'FormattingMarkMenu', stayingTip('FM')),
		separator('insert-formattingmarkmenu'),
		group('insert-symbols', _('Symbols'), stayingTip('ZS'), [
			stacked(
				{
					...everywhere.small('insert-insert-char', 'CharmapControl', stayingTip('ZS'), {
						class: 'vyxCharmapControl',
					}),
					command: '.vyx:InsertSymbol',
				},
				small('insert-insert-objects-quen-math', 'InsertObjectQuenMath', keyTip('ET'), {
					text: _('Formula'),
				}),
			),
			big('insert-QrCode', 'InsertQrCode', stayingTip('IQ')),
		]),
		...designModeSwitch(),
	];
}

/** The host page may have a picker of its own. */
function links(): WidgetJSON {
	// Decides two things below: the size of the hyperlink button, and whether a second button
	// joins it.
	const hasPicker = app.map.wopi.EnableRemoteLinkPicker;
	// Both builders take the same arguments, so only the function is chosen here. With a picker
	// the button is small, to share a stack; alone it is big. The click runs 'hyperlinkdialog',
	// while the state is taken from '.vyx:HyperlinkDialog'.
	const hyperlink = (hasPicker ? smallAction : bigAction)(
		'insert-hyperlink-dialog',
		_VYX('.vyx:HyperlinkDialog'),
		stayingTip('ZL', '8'),
		{ class: 'vyxHyperlinkDialog', command: 'hyperlinkdialog', stateCommand: '.vyx:HyperlinkDialog' },
	);
	// insertTab places the result without spreading it, so each path has to return one widget and
	// not a list.
	if (!hasPicker) return hyperlink;
	const picker = smallAction('insert-insert-remote-link', _('Smart Picker'), keyTip('RL'), {
		class: 'vyxremotelink',
		command: 'remotelink',
	});
	// The hyperlink comes first, so the host's picker stands below it.
	return stacked(hyperlink, picker);
}
