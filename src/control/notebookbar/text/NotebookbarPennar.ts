/** The ribbon of text documents; `K.Control.NotebookbarPennar`. Each tab's page has its file here. */

import { _ } from '../../../core/translate';
import { homeItems } from '../homeItems';
import { Notebookbar } from '../Notebookbar';
import { keyTip, type RibbonTab } from '../ribbonTab';

export class NotebookbarPennar extends Notebookbar {
	protected override describeTabs(): RibbonTab[] {
		return [
			{
				name: 'Home',
				text: _('Home'),
				context: 'default',
				accessibility: keyTip('H', 'R'),
				items: () => homeItems('text'),
			},
		];
	}
}
