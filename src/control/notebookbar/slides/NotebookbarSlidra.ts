/** The ribbon of slides and drawings. */

import { _ } from '../../../core/translate';
import { Notebookbar } from '../Notebookbar';
import { keyTip, type RibbonTab } from '../ribbonTab';
import { fileTabs, lastTabs, objectTabs, tab } from '../sharedTabs';
import { animationTab, transitionTab } from './effectTabs';
import { homeTab } from './homeTab';
import { insertTab } from './insertTab';
import { shapeTab } from './shapeTab';
import { tableTab } from './tableTab';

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
			tab('Insert', _('Insert'), keyTip('N', 'I'), insertTab),
			...(isDrawing ? [] : effects),
			tab('Table', _('Table'), keyTip('JL'), tableTab, 'Table'),
			...objectTabs(shapeTab),
			...lastTabs(),
		];
	}
}
