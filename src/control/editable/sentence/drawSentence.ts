/** The sentence under review as elements, with its errors marked. */

import type { SpellSentenceModel, SpellSentenceRun } from '../../../protocol/dialogs/sentences';
import { drawRuns } from '../offsets';

/**
 * Replaces all that the field holds, and with it the page's selection, so the caller has to set
 * the caret again afterwards.
 */
export function drawSentence(field: HTMLElement, model: SpellSentenceModel): void {
	const { text = '', runs, docColor = '', undoEditMode } = model;
	// An empty value removes the property, so the colour of an earlier model does not linger.
	field.style.setProperty('--sentence-paper', docColor);
	field.classList.toggle('undo-edit-mode', undoEditMode === true);
	field.replaceChildren(...drawRuns(text, runs, (run, covered) => drawRun(run, covered, model)));
	// An empty line has room for the caret only before a break.
	if (!text || text.endsWith('\n')) field.append(document.createElement('br'));
}

/**
 * An error gets a class alone. Weight, colour and the announced kind are for the active run.
 */
function drawRun(run: SpellSentenceRun, text: string, model: SpellSentenceModel): HTMLElement {
	const { field, error, active, grammar } = run;
	const element = document.createElement('span');
	element.textContent = text;
	element.classList.toggle('ui-spell-field', field === true);
	element.classList.toggle('ui-spell-error', error === true);
	if (!active) return element;
	element.classList.add('ui-spell-active');
	element.style.fontWeight = 'bold';
	// A colour that the model lacks becomes an empty string, which leaves the style sheet's own in
	// force.
	element.style.color = (grammar ? model.grammarColor : model.spellColor) ?? '';
	element.setAttribute('aria-invalid', grammar ? 'grammar' : 'spelling');
	return element;
}
