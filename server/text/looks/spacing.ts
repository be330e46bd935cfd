/** Commands for the room between the lines of paragraphs, and around them. */

import { gapsOfStyle } from '../../layout/lines';
import type { TextView } from '../TextView';
import { formatParagraphs } from '../writing/editing';
import type { ParagraphLook } from './paragraphLooks';

/** In percent of what lines need. */
const lineSpacings = Object.entries({
	'.vyx:SpacePara1': 100,
	'.vyx:SpacePara115': 115,
	'.vyx:SpacePara15': 150,
	'.vyx:SpacePara2': 200,
});

/** Twips by which a step widens or narrows the room around paragraphs. */
const STEP = 60;

function widen(view: TextView, by: number): void {
	formatParagraphs(view, ({ style, above = gapsOfStyle(style).above, below = gapsOfStyle(style).below }) => ({
		above: Math.max(0, above + by),
		below: Math.max(0, below + by),
	}));
}

export function setLineSpacing(view: TextView, percent: number): void {
	formatParagraphs(view, { lineSpacing: percent === 100 ? undefined : percent });
}

export const spacingCommands: [name: string, run: (view: TextView) => void][] = [
	...lineSpacings.map(([name, percent]): [string, (view: TextView) => void] => [
		name,
		(view) => setLineSpacing(view, percent),
	]),
	['.vyx:ParaspaceIncrease', (view) => widen(view, STEP)],
	['.vyx:ParaspaceDecrease', (view) => widen(view, -STEP)],
];

export function spacingStates({ lineSpacing = 100 }: ParagraphLook): [name: string, isOn: boolean][] {
	return lineSpacings.map(([name, percent]) => [name, percent === lineSpacing]);
}
