/** The ribbon of text documents; `K.Control.NotebookbarPennar`. Each tab's page has its file here. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { homeItems } from '../homeItems';
import { Notebookbar } from '../Notebookbar';
import { keyTip, type RibbonTab } from '../ribbonTab';

/** The engine's box for where it sends what formulas are made of. */
const FORMULA_TAB_BOX = 'elementsinformulatab';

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
	/** Else the engine has a pane for what formulas are made of. */
	isFormulaTabShown(): boolean {
		return this.map.uiManager.getCurrentMode() === 'notebookbar';
	}

	override reportFormulaTabShown(): void {
		const { builder } = this;
		const isShown = String(this.isFormulaTabShown());
		builder?._defaultCallbackHandler('checkbox', 'change', { id: FORMULA_TAB_BOX }, isShown, builder);
	}

	override onCoreWidgetUpdate({ id, checked }: WidgetJSON): boolean {
		if (id !== FORMULA_TAB_BOX) return false;
		if (checked !== this.isFormulaTabShown()) this.reportFormulaTabShown();
		return true;
	}
}
