/** The ribbon of slides and drawings. */

import { _ } from '../../../core/translate';
import { assistantTab } from '../assistantTab';
import { Notebookbar } from '../Notebookbar';
import { keyTip, type RibbonTab } from '../ribbonTab';
import { fileTabs, helpTabs, objectTabs, tab } from '../sharedTabs';
import { designTab, masterTab } from './designTab';
import { animationTab, transitionTab } from './effectTabs';
import { homeTab } from './homeTab';
import { insertTab } from './insertTab';
import { reviewTab } from './reviewTab';
import { shapeTab } from './shapeTab';
import { slideShowTab } from './slideShowTab';
import { tableTab } from './tableTab';
import { viewTab } from './viewTab';

export class NotebookbarSlidra extends Notebookbar {
	protected override describeTabs(): (RibbonTab | undefined)[] {
		// Pages of drawings aren't played.
		const isDrawing = this.map.getDocType() === 'drawing';
		// These are made for drawings too and then left out. That costs little, as the functions
		// for their pages aren't called here.
		const forShows = [
			tab('Transition', _('Transition'), keyTip('T'), transitionTab),
			tab('Animation', _('Animation'), keyTip('A'), animationTab),
			tab('Slideshow', _('Slide Show'), keyTip('S'), slideShowTab),
		];
		// A drawing lacks the three tabs for shows and also Master; the others are the same, and
		// the Design page decides for itself what a drawing gets. The page for shapes is replaced
		// by the one for slides, while pictures and charts keep the common ones. Table and Master
		// have a context, like the tabs for objects. View is the one for slides, so helpTabs
		// follows and not lastTabs.
		return [
			...fileTabs(),
			tab('Home', _('Home'), keyTip('H', 'R'), homeTab, 'default'),
			tab('Insert', _('Insert'), keyTip('N', 'I'), insertTab),
			tab('Design', _('Design'), keyTip('G'), designTab),
			...(isDrawing ? [] : forShows),
			tab('Review', _('Review'), keyTip('R', 'P'), reviewTab),
			tab('Table', _('Table'), keyTip('JL'), tableTab, 'Table'),
			...objectTabs(shapeTab),
			assistantTab(),
			...(isDrawing ? [] : [tab('Master', _('Master'), keyTip('M'), masterTab, 'MasterPage')]),
			tab('View', _('View'), keyTip('W', 'F'), viewTab),
			...helpTabs(),
		];
	}
}
