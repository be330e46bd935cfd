/** The ribbon of slides and drawings. */

import { _ } from '../../../core/translate';
import { Notebookbar } from '../Notebookbar';
import { keyTip, type RibbonTab } from '../ribbonTab';
import { fileTabs, lastTabs, objectTabs, tab } from '../sharedTabs';
import { animationTab, transitionTab } from './effectTabs';
import { homeTab } from './homeTab';

export class NotebookbarSlidra extends Notebookbar {
	protected override describeTabs(): RibbonTab[] {
		// Pages of drawings aren't played.
		const isDrawing = this.map.getDocType() === 'drawing';
		const effects = [
			tab('Transition', _('Transition'), keyTip('T'), transitionTab),
			tab('Animation', _('Animation'), keyTip('A'), animationTab),
		];
		return [
			...fileTabs(),
			tab('Home', _('Home'), keyTip('H', 'R'), homeTab, 'default'),
			...(isDrawing ? [] : effects),
			...objectTabs(),
			...lastTabs(),
		];
	}
}
