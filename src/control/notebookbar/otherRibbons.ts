/** The ribbons of sheets, slides and drawings. */

import { _ } from '../../core/translate';
import type { DocumentType } from '../../protocol/session';
import { homeItems } from './homeItems';
import { Notebookbar } from './Notebookbar';
import { keyTip, type RibbonTab } from './ribbonTab';
import { fileTabs, lastTabs, objectTabs, tab } from './sharedTabs';
import { animationTab, transitionTab } from './slides/effectTabs';

/**
 * Puts the tabs in one fixed order: file, Home, the document type's own, those for selected
 * objects, and the last ones. The classes below differ only in the type and the own tabs that they
 * hand over.
 */
function tabsOf(docType: DocumentType, ...own: RibbonTab[]): RibbonTab[] {
	const home = tab('Home', _('Home'), keyTip('H', 'R'), () => homeItems(docType), 'default');
	return [...fileTabs(), home, ...own, ...objectTabs(), ...lastTabs()];
}

export class NotebookbarTavlo extends Notebookbar {
	protected override describeTabs(): RibbonTab[] {
		return tabsOf('spreadsheet');
	}
}

export class NotebookbarSlidra extends Notebookbar {
	protected override describeTabs(): RibbonTab[] {
		// Pages of drawings have the same Home tab, and aren't played.
		if (this.map.getDocType() === 'drawing') return tabsOf('presentation');
		// `transitionTab` and `animationTab` are passed, not called, so their pages are described
		// only when `items()` is asked for.
		return tabsOf(
			'presentation',
			tab('Transition', _('Transition'), keyTip('T'), transitionTab),
			tab('Animation', _('Animation'), keyTip('A'), animationTab),
		);
	}
}
