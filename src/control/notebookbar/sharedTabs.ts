/** The tabs that the ribbons of all types of documents have. */

import { _ } from '../../core/translate';
import type { KeyTip, WidgetJSON } from '../../protocol/dialogs/widgets';
import { keyTip, type RibbonTab } from './ribbonTab';
import { chartTab } from './text/chartTab';
import { fileTab } from './text/fileTab';
import { helpTab } from './text/helpTab';
import { pictureTab } from './text/pictureTab';
import { shapeTab } from './text/shapeTab';
import { viewTab } from './text/viewTab';

/**
 * A tab has a single context field, so several contexts are joined by bars into one string. The
 * Picture tab needs one name and has no bar.
 */
const shapes = 'Draw|DrawLine|3DObject|MultiObject|DrawFontwork';
const charts = 'Chart|Series|ErrorBar|Axis|Grid|ChartElements|Trendline|ChartTitle|ChartLegend|ChartLabel';

/**
 * The items function is passed on without being called, so listing the tabs doesn't yet describe
 * what is on their pages. Without a context the field is there but undefined.
 */
export function tab(
	name: string,
	text: string,
	accessibility: KeyTip,
	items: () => WidgetJSON[],
	context?: string,
): RibbonTab {
	return { name, text, accessibility, items, context };
}

/**
 * This is a function and not a constant, so that the names are translated when a ribbon asks for
 * its tabs and not when the module loads.
 */
export const fileTabs = () => [tab('File', _('File'), keyTip('F', 'D'), fileTab)];

/** For what is selected. */
export const objectTabs = (shapeItems = shapeTab) => [
	tab('Shape', _('Shape'), keyTip('JI', 'JI'), shapeItems, shapes),
	tab('Picture', _('Picture'), keyTip('IM', 'BI'), pictureTab, 'Graphic'),
	tab('Chart', _('Chart'), keyTip('CH', 'CH'), chartTab, charts),
];

/**
 * The View tab here is the common one. A ribbon with a View tab of its own takes helpTabs instead,
 * or it would have two.
 */
export const lastTabs = () => [tab('View', _('View'), keyTip('W', 'F'), viewTab), ...helpTabs()];

export const helpTabs = () => [tab('Help', _('Help'), keyTip('Y', 'E'), () => helpTab())];
