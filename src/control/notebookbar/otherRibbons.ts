/** The ribbons of sheets, slides and drawings. */

import { _ } from '../../core/translate';
import type { DocumentType } from '../../protocol/session';
import { homeItems } from './homeItems';
import { Notebookbar } from './Notebookbar';
import { keyTip, type RibbonTab } from './ribbonTab';
import { fileTabs, lastTabs, objectTabs, tab } from './sharedTabs';

function tabsOf(docType: DocumentType): RibbonTab[] {
	const home = tab('Home', _('Home'), keyTip('H', 'R'), () => homeItems(docType), 'default');
	return [...fileTabs(), home, ...objectTabs(), ...lastTabs()];
}

export class NotebookbarTavlo extends Notebookbar {
	protected override describeTabs(): RibbonTab[] {
		return tabsOf('spreadsheet');
	}
}

export class NotebookbarSlidra extends Notebookbar {
	protected override describeTabs(): RibbonTab[] {
		return tabsOf('presentation');
	}
}
