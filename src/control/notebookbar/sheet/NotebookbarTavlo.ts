/** The ribbon of spreadsheets. Each tab's page has its file here. */

import { _ } from '../../../core/translate';
import { assistantTab } from '../assistantTab';
import { Notebookbar } from '../Notebookbar';
import { keyTip, type RibbonTab } from '../ribbonTab';
import { fileTabs, helpTabs, objectTabs, tab } from '../sharedTabs';
import { dataTab } from './dataTab';
import { formulasTab } from './formulasTab';
import { homeTab } from './homeTab';
import { insertTab } from './insertTab';
import { pageLayoutTab } from './pageLayoutTab';
import { reviewTab } from './reviewTab';
import { viewTab } from './viewTab';

export class NotebookbarTavlo extends Notebookbar {
	/**
	 * The page functions are handed over uncalled. An entry may be undefined, as the return type
	 * says; what comes from tab is a RibbonTab in any case.
	 */
	protected override describeTabs(): (RibbonTab | undefined)[] {
		// View has a page of its own for sheets, hence helpTabs at the end and not lastTabs, which
		// would add the common View tab again. Calling objectTabs without an argument leaves the
		// common page for shapes in place.
		return [
			...fileTabs(),
			tab('Home', _('Home'), keyTip('H', 'R'), homeTab, 'default'),
			tab('Insert', _('Insert'), keyTip('N', 'I'), insertTab),
			tab('PageLayout', _('Page Layout'), keyTip('P', 'S'), pageLayoutTab),
			tab('Formulas', _('Formulas'), keyTip('M'), formulasTab),
			tab('Data', _('Data'), keyTip('A'), dataTab),
			tab('Review', _('Review'), keyTip('R', 'P'), reviewTab),
			...objectTabs(),
			assistantTab(),
			tab('View', _('View'), keyTip('W', 'F'), viewTab),
			...helpTabs(),
		];
	}
}
