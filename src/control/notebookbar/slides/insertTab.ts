/** What can be put on a slide, or on a page of a drawing. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import {
	bigAction,
	commandItems,
	group,
	separator,
	smallAction,
	stacked,
	stayingTip,
	when,
} from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { isPresentation, newSlide } from './slideItems';

/**
 * Builds the tab as one flat array, and the order of the entries is the order of the list. What
 * concerns whole slides comes from slides(), the rest is laid out here in groups with separators
 * between them. The document type is asked through isPresentation() on each call, so app.map has
 * to be there first and an array made earlier doesn't follow a later change. Drawings get the same
 * entries except for header and footer and the stack in slides().
 */
export function insertTab(): WidgetJSON[] {
	// The argument stays 'presentation' for drawings too; the two kinds are told apart only by
	// isPresentation().
	const { small, big, menu } = commandItems('presentation');
	// A menu's id has two halves, as in 'insert-table:InsertTableMenu': the item before the colon,
	// the menu after it. The hyperlink and text box entries run a client action but name a .vyx:
	// command for their state, so both names have to be kept.
	return [
		...slides(),
		separator('insert-slides'),
		menu('insert-table:InsertTableMenu', 'InsertTable', stayingTip('IT'), { text: _('Table') }),
		separator('insert-table'),
		group(
			'insert-media',
			_('Media'),
			stayingTip('P'),
			[
				menu('insert-graphic:InsertImageMenu', 'InsertGraphic', stayingTip('PI'), { text: _('Image') }),
				menu('insert-multimedia:InsertMultimediaMenu', 'InsertAVMedia', stayingTip('PM'), {
					text: _('Video or Audio'),
					icon: 'lc_insertmultimedia.svg',
				}),
				stacked(
					small('insert-chart', 'InsertObjectChart', stayingTip('CH')),
					small('insert-fontwork', 'FontworkGalleryFloater', stayingTip('FW')),
				),
			],
			{ icon: 'lc_insertgraphic.svg' },
		),
		separator('insert-media'),
		group(
			'insert-drawing',
			_('Drawing'),
			stayingTip('H'),
			[
				menu('insert-shapes:InsertShapesMenu', 'BasicShapes', stayingTip('H'), { text: _('Shapes') }),
				menu('insert-lines:InsertLinesMenu', 'Line', stayingTip('IL'), { text: _('Lines') }),
				menu('insert-connectors:InsertConnectorsMenu', 'ConnectorToolbox', stayingTip('CN'), {
					text: _('Connectors'),
				}),
				menu('insert-curves:InsertCurvesMenu', 'Bezier_Unfilled', stayingTip('FC'), {
					text: _('Curves and Polygons'),
				}),
				menu('insert-controls:InsertControlsMenu', 'Pushbutton', stayingTip('FO'), {
					text: _('Form'),
					icon: 'lc_formatformmenu.svg',
				}),
			],
			{ icon: 'lc_insertshape.svg' },
		),
		separator('insert-drawing'),
		bigAction('insert-hyperlink', _VYX('.vyx:HyperlinkDialog'), stayingTip('ZL'), {
			command: 'hyperlinkdialog',
			stateCommand: '.vyx:HyperlinkDialog',
		}),
		big('insert-comment', 'InsertAnnotation', stayingTip('ZC')),
		separator('insert-comment'),
		group(
			'insert-text',
			_('Text'),
			stayingTip('X'),
			[
				bigAction('insert-text-box', _VYX('.vyx:Text'), keyTip('X'), {
					command: 'inserttextbox',
					stateCommand: '.vyx:Text',
					icon: 'lc_text.svg',
				}),
				stacked(
					[
						small('insert-vertical-text', 'VerticalText', keyTip('VT')),
						small('insert-symbol', 'InsertSymbol', stayingTip('ZS')),
					],
					[
						...when(
							isPresentation(),
							small('insert-header-footer', 'HeaderAndFooter', stayingTip('ZF'), {
								text: _('Header & Footer'),
							}),
						),
						small('insert-qr-code', 'InsertQrCode', stayingTip('ZQ')),
					],
				),
			],
			{ icon: 'lc_text.svg' },
		),
	];
}

function slides(): WidgetJSON[] {
	// Both items are made for drawings as well, since this array is filled before the document
	// type is asked.
	const further = [
		smallAction('insert-slides-from', _('Import Slides...'), keyTip('IS'), { command: 'importslides' }),
		smallAction('insert-overview', _('Overview'), keyTip('IO'), {
			command: 'overview',
			stateCommand: '.vyx:InsertCanvasSlide',
		}),
	];
	// In a presentation the first id becomes 'insert-insert-page:NewSlideLayoutMenu', in a drawing
	// plain 'insert-insert-page'. The spread hands stacked two separate items instead of one
	// array.
	return [newSlide('insert', 'N'), ...when(isPresentation(), stacked(...further))];
}
