/** What comes with the first use of the assistant. */

import { type MessageRow, on } from '../../app/connection/messageTable';
import { app } from '../../core/app';
import {
	assistantApproval,
	assistantChoices,
	assistantOutline,
	assistantProgress,
	assistantResult,
} from '../../protocol/assistant';
import { AIChatSidebar } from './AIChatSidebar';
import { assistantActions } from './actions';

let panel: AIChatSidebar | undefined;

/**
 * Builds the panel at the first call, from the map of that moment, and gives the same one from
 * then on.
 */
function getPanel(): AIChatSidebar {
	panel ??= new AIChatSidebar(app.map);
	app.map.assistant = panel;
	return panel;
}

export const actions = assistantActions(getPanel);

/**
 * The handlers ask for the panel when a message arrives, not when this table is made. A message
 * may therefore be what builds it, if no action has done so before.
 */
export const messages: MessageRow[] = [
	on(assistantResult, (_layer, result) => getPanel().onAIChatResult(result)),
	on(assistantProgress, (_layer, progress) => getPanel().onAIChatProgress(progress)),
	on(assistantApproval, (_layer, approval) => getPanel().onAIChatApproval(approval)),
	on(assistantChoices, (_layer, choices) => getPanel().onAIChatChoices(choices)),
	on(assistantOutline, (_layer, outline) => getPanel().onAIChatOutline(outline)),
];
