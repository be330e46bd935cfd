/** What can be put on a slide, or on a page of a drawing. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { bigAction, commandItems, group, separator, stacked, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';

export function insertTab(): WidgetJSON[] {
	const { small, big, menu } = commandItems('presentation');
	return [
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
			],
			{ icon: 'lc_insertgraphic.svg' },
		),
		separator('insert-media'),
		group('insert-text', _('Text'), stayingTip('X'), [
			bigAction('insert-text-box', _VYX('.vyx:Text'), keyTip('X'), {
				command: 'inserttextbox',
				icon: 'lc_text.svg',
			}),
			stacked(small('insert-vertical-text', 'VerticalText', keyTip('VT')), [
				small('insert-symbol', 'InsertSymbol', stayingTip('ZS')),
			]),
		]),
		separator('insert-text'),
		group(
			'insert-drawing',
			_('Drawing'),
			stayingTip('H'),
			[
				menu('insert-shapes:InsertShapesMenu', 'BasicShapes', stayingTip('H'), { text: _('Shapes') }),
				menu('insert-lines:InsertLinesMenu', 'Line', stayingTip('IL'), { text: _('Lines') }),
				menu('insert-connectors:InsertConnectorsMenu', 'ConnectorToolbox', stayingTip('C'), {
					text: _('Connectors'),
				}),
				menu('insert-curves:InsertCurvesMenu', 'Bezier_Unfilled', stayingTip('F'), {
					text: _('Curves and Polygons'),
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
	];
}
