/** How the document is seen, and what stands around it. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { KeyTip, WidgetJSON } from '../../../protocol/dialogs/widgets';
import {
	actionCheckbox,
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
 * Reads the map, the window's mode and the preferences while it builds, so the map must exist by
 * then and the result is a snapshot. Invert Background, for one, is visible or not by the value
 * that `darkTheme` has at this call.
 */
export function viewTab(): WidgetJSON[] {
	// Here the buttons come from the builders without a kind and the checkboxes from those for
	// 'text', the reverse of what a reader of one line may expect.
	const { big } = commandItems();
	const { checkbox } = commandItems('text');
	// Text documents get the control codes, boundaries, multi page view and ruler, spreadsheets
	// the grid lines, and presentations the notes mode.
	const isText = app.map.isText();
	const docType = app.map.getDocType();
	// The id also makes the class, so renaming one renames the other: `showruler` gets
	// `vyxshowruler`.
	const ownCheckbox = (id: string, text: string, accessibility: KeyTip) =>
		actionCheckbox(id, text, accessibility, { class: `vyx${id}` });
	// Takes the builder as an argument, so that big and small zoom buttons get their class by one
	// rule: `zoomout` becomes `vyxzoomout`.
	const zoomAction = (item: typeof smallAction, id: string, text: string, accessibility: KeyTip) =>
		item(id, text, accessibility, { class: `vyx${id}` });
	// What `when` gives is spread into the list, so a condition that fails must leave no gap. Its
	// arguments are evaluated before it is called: even a dropped button is built, and building
	// one must work for each kind of document.
	return [
		...when(
			window.mode.isTablet(),
			bigAction('closemobile', _('Read Mode'), undefined, { command: 'closetablet' }),
		),
		...when(
			isText,
			stacked(
				checkbox('view-control-codes', 'ControlCodes', keyTip('CC')),
				checkbox('view-show-boundaries', 'ShowBoundaries', keyTip('BO')),
			),
			separator('view-controlcodes'),
		),
		group(
			'view-zoom',
			_('Zoom'),
			stayingTip('F', 'E'),
			[
				zoomAction(bigAction, 'zoomreset', '100%', keyTip('Q', 'O')),
				zoomAction(bigAction, 'fitwidthzoom', _('Page Width'), keyTip('J', 'Ö')),
				stacked(
					zoomAction(smallAction, 'zoomout', _VYX('.vyx:ZoomMinus'), keyTip('ZO')),
					zoomAction(smallAction, 'zoomin', _VYX('.vyx:ZoomPlus'), keyTip('ZI')),
				),
			],
			app.QFUtil.canOpenSettings() ? more('zoomSettings', stayingTip('ZD')) : {},
		),
		separator('view-zoomin'),
		bigAction('toggleuimode', _('Compact View'), stayingTip('UI'), { class: 'vyxtoggleuimode' }),
		...when(
			docType === 'presentation',
			bigAction('notesmode', _VYX('.vyx:NotesMode', 'presentation'), keyTip('N'), {
				stateCommand: '.vyx:NotesMode',
			}),
		),
		...when(isText, bigAction('multipageview', _('Multi Page View'), keyTip('MV'))),
		bigAction('collapsenotebookbar', _('Collapse Tabs'), keyTip('CT'), { class: 'vyxcollapsenotebookbar' }),
		separator('view-collapsenotebookbar'),
		big('view-navigator', 'Navigator', keyTip('K', 'V')),
		stacked(
			[
				...when(isText, ownCheckbox('showruler', _('Ruler'), keyTip('R', 'L'))),
				...when(
					docType === 'spreadsheet',
					checkbox('view-grid', 'ToggleSheetGrid', keyTip('G'), { text: _('Grid Lines') }),
				),
			],
			ownCheckbox('showstatusbar', _('Status Bar'), keyTip('AH')),
		),
		{
			...big('view-sidebar-property-deck', 'Sidebar', keyTip('SB')),
			command: '.vyx:SidebarDeck.PropertyDeck',
		},
		separator('view-sidebar'),
		...when(
			!window.ThisIsTheAndroidApp,
			bigAction('toggledarktheme', _('Dark Mode'), keyTip('D'), { class: 'vyxtoggledarktheme' }),
		),
		bigAction('invertbackground', _('Invert Background'), keyTip('BG'), {
			class: 'vyxinvertbackground',
			visible: window.prefs.getBoolean('darkTheme'),
		}),
	];
}
