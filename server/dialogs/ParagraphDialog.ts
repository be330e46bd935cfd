/** How the selected paragraphs stand on the page. */

import { gapsOfStyle } from '../layout/lines';
import { align, alignmentAt } from '../text/looks/alignment';
import { changeIndents, type Indents, indentsAt } from '../text/looks/indents';
import type { Alignment } from '../text/looks/paragraphLooks';
import { setLineSpacing } from '../text/looks/spacing';
import { formatParagraphs } from '../text/writing/editing';
import { choice, distance, FormDialog, length } from './FormDialog';
import { HUNDREDTHS_PER_INCH } from './ownUnit';

export const alignments: [Alignment, string][] = [
	['left', 'Left'],
	['center', 'Center'],
	['right', 'Right'],
	['justify', 'Justified'],
];
/**
 * Another spacing, such as 130, is found at -1 and matches no name.
 */
const spacings: [percent: number, name: string][] = [
	[100, 'Single'],
	[115, '1.15 lines'],
	[150, '1.5 lines'],
	[200, 'Double'],
];
const TWIPS_PER_POINT = 20;

export class ParagraphDialog extends FormDialog {
	protected override readonly name = 'ParagraphDialog';
	protected override readonly title = 'Paragraph';

	protected override fields() {
		const { text, selection } = this.view;
		// The values shown for spacing and gaps are those of the first selected paragraph, while
		// the changes are made through the view and its selection.
		const paragraph = text.paragraphs[selection.from.paragraph];
		const { lineSpacing = 100, style } = paragraph;
		const gaps = gapsOfStyle(style);
		// A paragraph without a gap of its own shows that of its style. Gaps are kept in twips and
		// shown in points: 120 is shown as 6, and 4.33 points are written as 86.6, rounded to 87.
		const gap = (label: string, side: 'above' | 'below') =>
			length(label, 'pt', (paragraph[side] ?? gaps[side]) / TWIPS_PER_POINT, (points) =>
				formatParagraphs(this.view, { [side]: Math.round(points * TWIPS_PER_POINT) }),
			);
		return [
			choice(
				'~Alignment',
				alignments.map(([, name]) => name),
				alignments.findIndex(([alignment]) => alignment === alignmentAt(this.view)),
				(place) => align(this.view, alignments[place][0]),
			),
			choice(
				'Line ~spacing',
				spacings.map(([, name]) => name),
				spacings.findIndex(([percent]) => percent === lineSpacing),
				(place) => setLineSpacing(this.view, spacings[place][0]),
			),
			gap('Above ~paragraph', 'above'),
			gap('~Below paragraph', 'below'),
			this.indent('Before ~text', 'left'),
			this.indent('After te~xt', 'right'),
			this.indent('~First line', 'firstLine', -indentsAt(this.view).left),
		];
	}

	/**
	 * The least value is 0 unless the caller gives another. The first line may hang out to the
	 * left as far as the left indent reaches: with an indent of 500, it can go down to -500. Only
	 * the given side is handed over as a change.
	 */
	private indent(label: string, side: keyof Omit<Indents, 'tabStops'>, least = 0) {
		const { [side]: now } = indentsAt(this.view);
		const set = (length: number) => changeIndents(this.view, () => ({ [side]: length }));
		return distance(this.view, HUNDREDTHS_PER_INCH, label, now, set, least);
	}
}
