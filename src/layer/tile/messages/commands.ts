/** What the server says about engine commands: their states, their results and the values they can take. */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { CSections } from '../../../canvas/CSections';
import {
	HeaderFooterBoundarySection,
	type HeaderFooterReport,
} from '../../../canvas/sections/pages/HeaderFooterBoundarySection';
import { app } from '../../../core/app';
import {
	type CommandResult,
	type CommandState,
	type CommandValues,
	vyxCommandResult,
} from '../../../protocol/commands';
import type { ChangeReport, CommentReport } from '../../../protocol/comments';
import { payloadOf } from '../../../protocol/forms';
import { commandValuesRequest } from '../../../protocol/input';
import { TEXT_EDIT_LOCKED, type TextEditReason } from '../../../protocol/objects/textLocks';
import { type RepairSteps, repairCommand } from '../../../protocol/repair';
import type { VectorPrimitives, VectorPrimitivesDelta } from '../../../protocol/vectors/pages';
import type { AccessibleInput } from '../../marker/AccessibleInput';
import { PageGridSettings } from '../../overlay/PageGridSettings';
import type { CanvasTileLayer } from '../CanvasTileLayer';

/** Lists of comments and recorded changes, whose answers name no command. */
interface CommentLists {
	comments?: CommentReport[] | Record<string, CommentReport>;
	redlines?: ChangeReport[] | Record<string, ChangeReport>;
}

export const commands = {
	/** "statechanged:", which every control that shows the command follows. */
	_onStateChangedMsg(this: CanvasTileLayer, state: CommandState): void {
		// An empty state is one too, and some commands only say whether they are enabled.
		if (!state.commandName || (state.state === undefined && state.enabled === undefined)) return;
		if (state.commandName === 'headerfooterboundary') {
			this._showHeaderFooterBoundary(JSON.parse(String(state.state)));
			return;
		}
		// No state of a command: somebody else wants to edit the text of a shape.
		if (state.commandName === TEXT_EDIT_LOCKED) {
			if (state.state) this._onTextEditLocked(state.state as { viewId: unknown; reason: TextEditReason });
			return;
		}
		const name = String(state.commandName);
		if (PageGridSettings.givesTheState(name) || app.definitions.graphicSelection.givesTheState(name)) return;
		this._map.fire('commandstatechanged', state);
		if (window.ThisIsTheMacOSApp || window.ThisIsTheQtApp || window.ThisIsTheWindowsApp) {
			window.postMobileMessage?.(`COMMANDSTATECHANGED ${JSON.stringify(state)}`);
		}
	},

	_showHeaderFooterBoundary(this: CanvasTileLayer, report: HeaderFooterReport): void {
		const { name } = CSections.HeaderFooterBoundary;
		let section = app.sectionContainer.getSectionWithName<HeaderFooterBoundarySection>(name);
		if (!section) {
			section = new HeaderFooterBoundarySection();
			app.sectionContainer.addSection(section);
		}
		section.update(report);
	},

	/** "vyxcommandresult:" */
	_onVyxCommandResultMsg(this: CanvasTileLayer, report: CommandResult, textMsg: string): void {
		// One step of many; the last one brings no result of its own.
		const isStep = report.commandName === '.vyx:PresentationCleanup';
		if (!isStep) this._map.hideBusy();
		this._map.fire('commandresult', {
			commandName: report.commandName,
			success: readFlag(report.success),
			result: report.result,
			isAutosave: report.isAutosave === true,
		});
		if (window.ThisIsTheMacOSApp && !isStep) {
			window.postMobileMessage?.(`COMMANDRESULT ${payloadOf(textMsg, vyxCommandResult.prefix)}`);
		}
		this._map.wopi.answerScriptCaller(report);
	},

	/** "commandvalues:", a line of that length. */
	_onCommandValuesMsg(this: CanvasTileLayer, values: CommandValues, length = 0): void {
		const { commandName, commandValues, inputSequence } = values;
		const { type } = (commandValues ?? {}) as { type?: unknown };
		if (!commandName && type === 'vectorprimitives') {
			this._map._debug?.vectorData.add('content', length, length);
			RenderManager.handleVectorPrimitivesResponse({
				...(commandValues as VectorPrimitives),
				inputSequence,
			});
			return;
		}
		if (!commandName && type === 'vectorprimitivesdelta') {
			this._map._debug?.vectorData.add('content', length, length, true);
			RenderManager.handleVectorPrimitivesDelta({
				...(commandValues as VectorPrimitivesDelta),
				inputSequence,
			});
			return;
		}
		const { comments, redlines } = (commandValues ?? {}) as CommentLists;
		if (!commandName && (comments || redlines)) {
			if (comments) this._commentSection()?.importComments(comments);
			if (redlines) this._commentSection()?.importChanges(redlines);
			return;
		}
		if (commandName === '.vyx:Headings') {
			(this._map._textInput as Partial<AccessibleInput>).setA11yHeadings?.(commandValues);
			return;
		}
		if (commandName === repairCommand) {
			void this._onDocumentRepair(commandValues as RepairSteps);
			return;
		}
		if (!this._map.vyxToolbarCommands.includes(commandName)) {
			this._map.fire('commandvalues', { commandName, commandValues });
			return;
		}
		this._pendingToolbarCommandValues.delete(commandName);
		this._toolbarCommandValues.set(commandName, commandValues);
		this._map.fire('updatetoolbarcommandvalues', { commandName, commandValues });
	},

	/** Whoever reads the list goes on with it when another one comes. */
	async _onDocumentRepair(this: CanvasTileLayer, steps: RepairSteps): Promise<void> {
		try {
			const { DocumentRepair } = await app.definitions.documentRepair();
			this._docRepair ??= new DocumentRepair();
		} catch (error) {
			app.console.error('The steps of the document can not be shown:', error);
			return;
		}
		if (this._docRepair.isVisible()) return;
		this._docRepair.addTo(this._map);
		this._docRepair.fillActions(steps);
		this._docRepair.show();
	},

	/** Asks for the values of the toolbars' commands; one that is on its way is not asked for twice. */
	_getToolbarCommandsValues(this: CanvasTileLayer): void {
		for (const command of this._map.vyxToolbarCommands) {
			if (this._pendingToolbarCommandValues.has(command)) continue;
			this._pendingToolbarCommandValues.add(command);
			app.socket.sendMessage(commandValuesRequest.write({ command }));
		}
	},

	/** After a drop the answers under way won't come. */
	_forgetToolbarCommandsRequests(this: CanvasTileLayer): void {
		this._pendingToolbarCommandValues.clear();
	},
};

function readFlag(value: unknown): boolean | undefined {
	if (value === true || value === 'true') return true;
	return value === false || value === 'false' ? false : undefined;
}
