/** What the assistant offers before anything is said. */

import { _ } from '../../../core/translate';
import { quickActions } from '../../notebookbar/quickActions';
import type { AIChatSidebar } from '../AIChatSidebar';

interface PromptCard {
	id: string;
	text: string;
	icon: string;
	run(): void;
}

/** How many there are before people ask for more. */
const INITIAL_CARDS_SHOWN = 4;

/**
 * Cards for the document type stand first, so the cut falls on the general ones: a spreadsheet
 * starts with its three own cards and one general card, a presentation with one and up to three.
 */
export function promptCards(panel: AIChatSidebar, showsAll: boolean): PromptCard[] {
	const own = cardsOfType(panel);
	const general = quickActions().map(({ id, prompt, icon }) => ({
		id: `aichat-chip-${id}`,
		text: prompt,
		icon,
		run: () => void panel.sendMessage(prompt),
	}));
	// An undefined end makes slice keep the whole list.
	return [...own, ...general].slice(0, showsAll ? undefined : INITIAL_CARDS_SHOWN);
}

/**
 * Counts the full list, so exactly four cards give false.
 */
export function hasMoreCards(panel: AIChatSidebar): boolean {
	return promptCards(panel, true).length > INITIAL_CARDS_SHOWN;
}

function cardsOfType(panel: AIChatSidebar): PromptCard[] {
	switch (panel.map.getDocType()) {
		case 'spreadsheet':
			return [
				{
					id: 'aichat-chip-formula-diagnosis',
					text: _('Diagnose formula error'),
					icon: 'lc_aichat_fix_formula.svg',
					run: () => void panel.diagnoseFormulaError(),
				},
				{
					id: 'aichat-chip-sanity-check',
					text: _('Sanity check data'),
					icon: 'lc_aichat_cleanupdata.svg',
					run: () => void panel.sanityCheckData(),
				},
				{
					id: 'aichat-chip-create-formula',
					text: _('Create a formula'),
					icon: 'lc_aichat_createformula.svg',
					run: () => void panel.createFormula(),
				},
			];
		case 'presentation':
			return [
				{
					id: 'aichat-chip-create-slides',
					text: _('Create slides'),
					icon: 'lc_aichat_createslides.svg',
					// Sends nothing yet: it shows the panel with a hint and notes the task for the
					// next message typed. The general cards hand their prompt to sendMessage at
					// once.
					run: () => panel.createSlides(),
				},
			];
		default:
			return [];
	}
}
