/** The paragraphs of a rich text as elements. */

import type {
	EditEngineModel,
	EditEngineParagraph,
	EditEngineRun,
} from '../../../protocol/dialogs/richTexts';
import { drawRuns } from '../offsets';

export const PARAGRAPH_CLASS = 'ui-editengine-paragraph';

/** CSS pixels for each level of the outline. */
const DEPTH_INDENT = 24;

/**
 * A placeholder keeps its fonts and sizes but drops the model's colours, so its letters inherit
 * the colour around them. Without a list there are no elements.
 */
export function drawParagraphs({ paragraphs = [], placeholder }: EditEngineModel): HTMLElement[] {
	return paragraphs.map((paragraph) => drawParagraph(paragraph, placeholder !== true));
}

function drawParagraph(paragraph: EditEngineParagraph, hasColors: boolean): HTMLElement {
	const { text = '', runs, align, depth = 0, bulletText } = paragraph;
	const element = document.createElement('div');
	element.className = PARAGRAPH_CLASS;
	if (align) element.style.textAlign = align;
	if (depth > 0) element.style.marginInlineStart = `${depth * DEPTH_INDENT}px`;
	// Kept as an attribute and not as text, so that offsets count the paragraph's own letters: the
	// first one stays at 0 with or without a bullet.
	if (bulletText) element.dataset.bullet = bulletText;
	// What a run leaves out it inherits from here.
	setLetters(element, paragraph, hasColors);
	// A div with nothing in it has no height and no line for the caret, hence the break.
	if (text) element.append(...drawRuns(text, runs, (run, covered) => drawRun(run, covered, hasColors)));
	else element.append(document.createElement('br'));
	return element;
}

function drawRun(run: EditEngineRun, text: string, hasColors: boolean): HTMLElement {
	const element = document.createElement('span');
	const { style } = element;
	setLetters(element, run, hasColors);
	if (run.bold) style.fontWeight = 'bold';
	if (run.italic) style.fontStyle = 'italic';
	// One property holds both lines, as a second assignment would replace the first.
	const lines = [run.underline && 'underline', run.strikeout && 'line-through'];
	style.textDecorationLine = lines.filter(Boolean).join(' ');
	if (run.underline && run.underline !== 'single') {
		// CSS says "wavy" for "wave". Other values go through unchanged, and "single" needs
		// nothing, since a solid line is the default.
		style.textDecorationStyle = run.underline === 'wave' ? 'wavy' : run.underline;
	}
	if (run.escapement) style.verticalAlign = run.escapement;
	// The mark for the spelling has a line of its own.
	(run.spellError ? addSpellError(element) : element).append(text);
	return element;
}

function addSpellError(run: HTMLElement): HTMLElement {
	const error = document.createElement('span');
	error.className = 'ui-editengine-spell-error';
	error.setAttribute('aria-invalid', 'spelling');
	run.append(error);
	return error;
}

function setLetters(
	{ style }: HTMLElement,
	{ family, size, color }: EditEngineParagraph | EditEngineRun,
	hasColors: boolean,
): void {
	if (family) style.fontFamily = family;
	// The surroundings may show all sizes larger, and none too small to read.
	if (size) {
		// A size of 15 at a scale of 2 gives 30pt, unless the minimum is larger. With neither
		// variable set it stays 15pt.
		style.fontSize = `max(var(--editengine-min-font-size, 0pt), ${size}pt * var(--editengine-font-scale, 1))`;
	}
	if (color && hasColors) style.color = color;
}
