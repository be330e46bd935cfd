/** The ribbons of sheets, slides and drawings. */

import { _ } from '../../core/translate';
import { homeItems } from './homeItems';
import { Notebookbar } from './Notebookbar';
import { keyTip, type RibbonTab } from './ribbonTab';

export class NotebookbarTavlo extends Notebookbar {
	protected override describeTabs(): RibbonTab[] {
		return [
			{
				name: 'Home',
				text: _('Home'),
				accessibility: keyTip('H', 'R'),
				items: () => homeItems('spreadsheet'),
			},
		];
	}
}

export class NotebookbarSlidra extends Notebookbar {
	protected override describeTabs(): RibbonTab[] {
		return [
			{
				name: 'Home',
				text: _('Home'),
				accessibility: keyTip('H', 'R'),
				items: () => homeItems('presentation'),
			},
		];
	}
}
