/** Help with sheets: a formula that fails, data that may be wrong, a formula in words. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { TextSelections } from '../../../layer/TextSelections';
import { type FormulaChain, formulaChainCommand } from '../../../protocol/formulaChain';
import type { AIChatMessage } from '../AIChatMessage';
import type { AIChatSidebar } from '../AIChatSidebar';
import { asContext, complexSelectionHint } from '../requests/sending';
import { askEngine } from './askEngine';
import {
	cellReferenceInstructions,
	diagnosisPrompt,
	listDependencyCells,
	sanityCheckPrompt,
} from './formulaTexts';

/**
 * The three actions share one pattern: they stop if the panel is busy, gather what they need from
 * the sheet, and then either show a hint or go on to the model.
 */
export const formulas = {
	/** Of the cell at the cursor. What it reads from others is sent only with a yes. */
	async diagnoseFormulaError(this: AIChatSidebar): Promise<void> {
		if (this.isProcessing) return;
		this.withdrawDiagnosis();
		// A failure comes back as the word 'failed', so that it stays apart from an empty answer,
		// which the next check handles.
		const chain = await this.whileGathering(_('Analyzing formula dependencies...'), () =>
			askEngine<FormulaChain>(this.map, formulaChainCommand),
		);
		if (chain === 'failed') {
			this.showHint(_('Failed to analyze formula.'));
			return;
		}
		// An empty answer ends here too: its reason is undefined, not 'not_formula', so the hint
		// says that there is no formula error.
		if (!chain?.hasError) {
			const isFormula = chain?.reason !== 'not_formula';
			this.showHint(
				isFormula
					? _('The selected cell does not have a formula error.')
					: _('The selected cell does not contain a formula.'),
			);
			return;
		}
		const { address, formula } = chain.cell;
		const cells = listDependencyCells(chain.dependencies);
		// The card below holds this same object, so the decision can be tied to the question. It
		// counts as withheld only if there are cells to ask about.
		const request: AIChatMessage = {
			role: 'user',
			content: diagnosisPrompt(chain),
			displayContent: `${_('Diagnose formula error in')} ${address}: ${formula}`,
			withheld: cells !== '',
		};
		this.append(request);
		// With no cells to show there is nothing to agree to, and the request leaves at once.
		// Otherwise this method ends with the card, and its buttons go on through decideDiagnosis.
		if (!cells) {
			this.dispatchRequest('');
			return;
		}
		// Functions as replacements keep a "$&" in an address or a model name from being read as a
		// pattern.
		const intro = _('To diagnose the error in %1, these cells will be sent to %2:')
			.replace('%1', () => address)
			.replace('%2', () => this.modelName);
		this.append({
			role: 'assistant',
			content: `${intro}\n\n${cells}\n\n${_('Do you want to send them?')}`,
			card: { kind: 'diagnosis', request },
		});
	},

	async sanityCheckData(this: AIChatSidebar): Promise<void> {
		if (this.isProcessing) return;
		this.withdrawDiagnosis();
		if (!TextSelections.isActive()) {
			this.showHint(_('Select the data you want to sanity-check first.'));
			return;
		}
		const data = await this.whileGathering(_('Analyzing selected data...'), () =>
			this.fetchSelectedMarkdown(),
		);
		if (data === 'failed') {
			const isComplex = this.map._clip._selectionType === 'complex';
			this.showHint(isComplex ? complexSelectionHint() : _('Failed to extract spreadsheet data.'));
			return;
		}
		if (!data.trim()) {
			this.showHint(_('No data found in selection.'));
			return;
		}
		const prompt = sanityCheckPrompt();
		// The model reads the data ahead of the prompt, while people see the prompt, with the data
		// as its context.
		this.append({
			role: 'user',
			content: `${asContext(data)}${prompt}`,
			displayContent: prompt,
			selectedText: data,
		});
		this.dispatchRequest('');
	},

	/** People say next what it is to do with the cells that they have selected. */
	async createFormula(this: AIChatSidebar): Promise<void> {
		if (this.isProcessing) return;
		let context = '';
		if (TextSelections.isActive()) {
			// Unlike in the sanity check, a failure is no obstacle here: the question is put
			// without context.
			const data = await this.fetchSelectedMarkdown().catch(() => '');
			if (data.trim()) context = `${asContext(data)}${cellReferenceInstructions()}\n\n`;
		}
		this.promptFor(
			_(
				'Describe what formula you need. For example: "Calculate the average of column B" or "Sum all values where column A is greater than 100"',
			),
			'formula',
		);
		// Set even when empty, so that the context of an earlier call does not stay.
		this.pendingFormulaContext = context;
	},

	// Awaiting inside the try matters: a rejected promise that was merely returned would pass the
	// catch by. The request is ended before the caller goes on, so the caller can start one of its
	// own.
	async whileGathering<Found>(
		this: AIChatSidebar,
		text: string,
		gather: () => Promise<Found>,
	): Promise<Found | 'failed'> {
		this.progressText = text;
		try {
			return await this.prepare(gather);
		} catch (error) {
			app.console.warn('The assistant gets no data of the sheet:', error);
			return 'failed';
		} finally {
			this.endRequest();
		}
	},
};
