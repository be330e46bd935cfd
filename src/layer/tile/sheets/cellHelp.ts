/** What the server says about the cell of the cursor to help with it. */

import { QFUtil } from '../../../app/QFUtil';
import { CellHelpSection } from '../../../canvas/sections/cells/CellHelpSection';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { ValidityInputHelp } from '../../../protocol/cells';
import type { TavloTileLayer } from './TavloTileLayer';

/**
 * The texts are translated once, when this module loads. The keys must match the error text from
 * the server exactly, as the lookup is a plain one.
 */
const explanations = new Map([
	['#DIV/0!', _('A number is divided by zero.')],
	['#NAME?', _('There is no function or range with this name.')],
	['#REF!', _('The formula needs cells that are gone, or its own result.')],
	['#VALUE!', _('A value is of another kind than the formula needs.')],
	['#NUM!', _('The result is no number that can be shown.')],
	['#N/A', _('A value is missing, or was not found.')],
	['#NULL!', _('The ranges have no cell in common.')],
]);

export const cellHelp = {
	/** "validityinputhelp:" */
	_onValidityInputHelpMsg(this: TavloTileLayer, { title, content }: ValidityInputHelp): void {
		// The top right corner of the cell; the formula error goes to the bottom left one, so the
		// two notes start from different places.
		const { x2, y1 } = app.tavlo.cellCursor.rectangle;
		const parts = [textIn('strong', title), textIn('span', content)];
		CellHelpSection.show('validity-input-help', new SimplePoint(x2, y1), ...parts);
	},

	/** Comes behind the report of the cell. */
	_onCellFormulaError(this: TavloTileLayer, state: unknown): void {
		// `typeof null` is 'object' too, hence the `?.`. A state that is no object gives false,
		// which hides the note just as a missing or empty error does.
		const error = typeof state === 'object' && (state as { error?: string } | null)?.error;
		if (!error || !app.tavlo.cellCursor.visible) {
			CellHelpSection.hide('formula-error-help');
			return;
		}
		// Built anew for each error, so it starts folded: only the "!" shows until the user opens
		// it.
		const details = document.createElement('details');
		const summary = textIn('summary', '!');
		summary.ariaLabel = _('Formula error');
		const unknown = _('The formula has a mistake in it, or its end is missing.');
		// '#N/A' becomes "#N/A – A value is missing, or was not found."; a code that is not in the
		// map gets the general sentence.
		details.append(summary, textIn('p', `${error} – ${explanations.get(error) ?? unknown}`));
		if (QFUtil.isAIAssistantOn(this._map)) details.append(diagnoseButton());
		const { x1, y2 } = app.tavlo.cellCursor.rectangle;
		CellHelpSection.show('formula-error-help', new SimplePoint(x1, y2), details);
	},

	/** Takes the notes away that are about a cell of the sheet that was shown before. */
	_hideCellHelp(this: TavloTileLayer): void {
		// These names must stay the same as those given to `show` above, or a note would outlast
		// its sheet.
		CellHelpSection.hide('validity-input-help');
		CellHelpSection.hide('formula-error-help');
	},
};

function diagnoseButton(): HTMLElement {
	const button = textIn('button', _('Diagnose formula error'));
	button.className = 'ui-pushbutton';
	button.addEventListener('click', () => {
		// Looked up at the click, when the button is in its `details`; placed outside of one, it
		// would throw here.
		button.closest('details')!.open = false;
		app.dispatcher.dispatch('helpfixformulaerror');
	});
	return button;
}

function textIn(tag: string, text: string): HTMLElement {
	const element = document.createElement(tag);
	// As text, not as HTML: tags in what the server sends show up as typed characters.
	element.textContent = text;
	return element;
}
