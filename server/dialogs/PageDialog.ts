/** The pages that a text stands on. */

import { Paper } from '../../src/protocol/papers';
import { choosePages, type PageChoice, type PageView } from '../text/pageSetup';
import { choice, FormDialog, length } from './FormDialog';

const papers: [paper: number, name: string][] = [
	[Paper.PAPER_LETTER, 'Letter'],
	[Paper.PAPER_LEGAL, 'Legal'],
	[Paper.PAPER_TABLOID, 'Tabloid'],
	[Paper.PAPER_A3, 'A3'],
	[Paper.PAPER_A4, 'A4'],
	[Paper.PAPER_A5, 'A5'],
	[Paper.PAPER_A6, 'A6'],
];
const HUNDREDTHS_PER_CM = 1000;

export class PageDialog extends FormDialog<PageView> {
	protected override readonly name = 'PageDialog';
	protected override readonly title = 'Page Style';

	protected override fields() {
		const { chosen } = this.view.document.pages;
		const either = (label: string, names: [string, string], member: 'landscape' | 'header' | 'footer') =>
			choice(label, names, chosen[member], (place) => this.choose({ [member]: place }));
		const margin = (label: string, side: 'left' | 'right' | 'upper' | 'lower') =>
			length(label, 'cm', chosen[side] / HUNDREDTHS_PER_CM, (centimetres) =>
				this.choose({ [side]: Math.round(centimetres * HUNDREDTHS_PER_CM) }),
			);
		return [
			choice(
				'~Paper',
				papers.map(([, name]) => name),
				papers.findIndex(([paper]) => paper === chosen.paper),
				(place) => this.choose({ paper: papers[place][0] }),
			),
			either('~Orientation', ['Portrait', 'Landscape'], 'landscape'),
			margin('~Left margin', 'left'),
			margin('~Right margin', 'right'),
			margin('~Top margin', 'upper'),
			margin('~Bottom margin', 'lower'),
			either('~Header', ['None', 'Name of the document'], 'header'),
			either('~Footer', ['None', 'Page number'], 'footer'),
		];
	}

	private choose(choice: Partial<PageChoice>): void {
		choosePages(this.view, 'page', choice);
	}
}
