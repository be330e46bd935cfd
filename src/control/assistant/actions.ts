/** The assistant's actions. Who has turned it off, or has none, is told so; and nobody uses it without knowing what it is. */

import type { ActionRow } from '../../app/actionTable';
import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { quickActions } from '../notebookbar/quickActions';
import type { AIChatSidebar } from './AIChatSidebar';
import { AIFirstUseNotice } from './firstUse/AIFirstUseNotice';

/**
 * withAI puts off getPanel until requireAI lets the step run, so a refusal doesn't need the panel.
 * 'aichat' alone asks for it at once, to hide an open panel without going through the checks.
 */
export function assistantActions(getPanel: () => AIChatSidebar): ActionRow[] {
	const withAI = (step: (panel: AIChatSidebar) => unknown) => () => requireAI(() => step(getPanel()));
	return [
		['aichat', () => (getPanel().isVisible() ? getPanel().hide() : withAI((panel) => panel.show())())],
		[
			'helpfixformulaerror',
			withAI((panel) => {
				panel.show();
				return panel.diagnoseFormulaError();
			}),
		],
		...quickActions().map(
			({ id, prompt }): ActionRow => [`aichatquick-${id}`, withAI((panel) => panel.runOnSelection(prompt))],
		),
		['aichatcreateslides', withAI((panel) => panel.createSlides())],
		['aichatgenerateimage', withAI((panel) => panel.generateImage())],
		['aichatspeakernotes', withAI((panel) => panel.generateSpeakerNotes())],
		['aichatcreateformula', withAI((panel) => panel.createFormula())],
		[
			'aichatcleanupdata',
			withAI((panel) => {
				panel.show();
				return panel.sanityCheckData();
			}),
		],
	];
}

/**
 * The order decides what people hear: where the assistant is both turned off and not configured,
 * they are told only that it is off. The notice is handed the step instead of running it, so the
 * action waits for the answer there.
 */
function requireAI(step: () => unknown): void {
	const { map } = app;
	if (QFUtil.isAIAssistantTurnedOff()) map.uiManager.showAIAssistantTurnedOff();
	else if (!map.isAIConfigured) openAISetup();
	else if (AIFirstUseNotice.isDue()) AIFirstUseNotice.ask(step);
	else step();
}

/** Without settings there is nothing that people could do. */
function openAISetup(): void {
	// The settings open only if the map has them and they may be opened; otherwise a snackbar
	// names whom to ask.
	const { settings, uiManager } = app.map;
	if (settings && QFUtil.canOpenSettings()) settings.showSettingsDialog('ai-section');
	else uiManager.showSnackbar(_('AI is not configured, contact your administrator'));
}
