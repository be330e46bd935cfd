/** The assistant's tab. Who has turned it off finds only the way back there. */

import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { quickActions } from './quickActions';
import { bigAction, separator, stayingTip, toolbox } from './ribbonItems';
import { keyTip, type RibbonTab } from './ribbonTab';

/**
 * Without an available assistant there is no tab to add. `items` is handed over uncalled, so
 * whether the assistant is turned off is looked up when the content is asked for, not when the tab
 * is described.
 */
export function assistantTab(): RibbonTab | undefined {
	if (!QFUtil.isAIAssistantAvailable(app.map)) return undefined;
	return { name: 'AIAssistant', text: _('AI Assistant'), accessibility: keyTip('Q'), items };
}

const button = (action: string, text: string, letters: string, icon: string) =>
	toolbox(bigAction(action, text, stayingTip(letters), { icon }));

/**
 * "T" serves both switches, as only one of them is ever in the returned list. The quick actions
 * are numbered from 1, so their digits can't collide with the letters of the other buttons.
 */
function items(): WidgetJSON[] {
	if (QFUtil.isAIAssistantTurnedOff()) {
		return [button('aiassistanton', _('Turn On AI Assistant'), 'T', 'lc_aichat_sparkle.svg')];
	}
	return [
		button('aichat', _('AI Assistant'), 'A', 'lc_aichat_sparkle.svg'),
		separator('aichat'),
		...quickActions().map(({ id, prompt, icon }, i) =>
			button(`aichatquick-${id}`, prompt, String(i + 1), icon),
		),
		separator('aichat-document'),
		...itemsOfType(),
		button('aichatgenerateimage', _('Generate Image'), 'G', 'lc_aichat_image.svg'),
		separator('aichat-off'),
		button('aiassistantoff', _('Turn Off AI Assistant'), 'T', 'lc_aichat_off.svg'),
	];
}

/**
 * Letters chosen here must differ from A, G and T, which stand beside them in `items`. "S" may
 * occur in two cases, since only one is returned.
 */
function itemsOfType(): WidgetJSON[] {
	switch (app.map.getDocType()) {
		case 'spreadsheet':
			return [
				button('helpfixformulaerror', _('Diagnose Formula Error'), 'D', 'lc_aichat_fix_formula.svg'),
				button('aichatcreateformula', _('Create Formula'), 'F', 'lc_aichat_createformula.svg'),
				button('aichatcleanupdata', _('Sanity Check Data'), 'S', 'lc_aichat_cleanupdata.svg'),
			];
		case 'presentation':
			return [
				button('aichatcreateslides', _('Create Slides'), 'S', 'lc_aichat_createslides.svg'),
				button('aichatspeakernotes', _('Speaker Notes'), 'N', 'lc_aichat_notes.svg'),
			];
		// Text documents and drawings add nothing between the separator and the button for images.
		default:
			return [];
	}
}
