/** The ribbon of text documents; `K.Control.NotebookbarPennar`. Each tab's page has its file here. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { assistantTab } from '../assistantTab';
import { Notebookbar } from '../Notebookbar';
import { keyTip, type RibbonTab } from '../ribbonTab';
import { fileTabs, lastTabs, objectTabs, tab } from '../sharedTabs';
import { formatTab } from './formatTab';
import { formTab } from './formTab';
import { formulaTab } from './formulaTab';
import { homeTab } from './homeTab';
import { insertTab } from './insertTab';
import { layoutTab } from './layoutTab';
import { referencesTab } from './referencesTab';
import { reviewTab } from './reviewTab';
import { tableDesignTab } from './tableDesignTab';
import { tableTab } from './tableTab';

/** The engine's box for where it sends what formulas are made of. */
const FORMULA_TAB_BOX = 'elementsinformulatab';

/**
 * Lists the tabs of the ribbon and keeps the engine's box for the formula tab in step with the
 * user interface. describeTabs hands over functions such as homeTab without calling them, so it
 * makes no page itself. An update from the engine arrives in onCoreWidgetUpdate, is compared with
 * isFormulaTabShown, and is answered through reportFormulaTabShown if the two differ.
 */
export class NotebookbarPennar extends Notebookbar {
	protected override describeTabs(): (RibbonTab | undefined)[] {
		return [
			...fileTabs(),
			tab('Home', _('Home'), keyTip('H', 'R'), homeTab, 'default'),
			tab('Insert', _('Insert'), keyTip('N', 'I'), insertTab),
			tab('Layout', _('Layout'), keyTip('P', 'S'), layoutTab),
			tab('References', _('References'), keyTip('S', 'W'), referencesTab),
			tab('Review', _('Review'), keyTip('R', 'P'), reviewTab),
			tab('Format', _('Format'), keyTip('O'), formatTab),
			tab('Form', _('Form'), keyTip('M'), formTab),
			tab('TableDesign', _('Table Design'), keyTip('JT'), tableDesignTab, 'Table'),
			tab('Table', _('Table'), keyTip('JL'), tableTab, 'Table'),
			...objectTabs(),
			assistantTab(),
			...lastTabs(),
			tab('Formula', _('Formula'), keyTip('EQ', 'Y'), formulaTab, 'Math'),
		];
	}

	/** Else the engine has a pane for what formulas are made of. */
	isFormulaTabShown(): boolean {
		return this.map.uiManager.getCurrentMode() === 'notebookbar';
	}

	override reportFormulaTabShown(): void {
		const { builder } = this;
		const isShown = String(this.isFormulaTabShown());
		// The state goes out as the string 'true' or 'false', as if somebody had clicked the box.
		// Without a builder nothing is sent.
		builder?._defaultCallbackHandler('checkbox', 'change', { id: FORMULA_TAB_BOX }, isShown, builder);
	}

	override onCoreWidgetUpdate({ id, checked }: WidgetJSON): boolean {
		// Updates for other widgets give false; the box gives true below even if no answer was
		// needed.
		if (id !== FORMULA_TAB_BOX) return false;
		// An update that already agrees gets no answer, which ends the exchange. One without a
		// checked value is undefined, differs from both booleans and is answered.
		if (checked !== this.isFormulaTabShown()) this.reportFormulaTabShown();
		return true;
	}
}
