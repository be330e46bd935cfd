/** The pages that a text stands on, and those of a sheet. */

import { Paper } from '../../src/protocol/papers';
import type { SheetView } from '../sheet/SheetView';
import { choosePages as chooseOfSheet } from '../sheet/wholeSheets/pageCommands';
import { Fit } from '../sheet/wholeSheets/SheetPages';
import { choosePages, type PageChoice, type PageView } from '../text/pageSetup';
import type { View } from '../View';
import { choice, distance, type Field, FormDialog } from './FormDialog';
import { HUNDREDTHS_PER_INCH } from './ownUnit';

/**
 * The place of a pair in this table is also its place in the list that is offered, so names and
 * numbers have to stay together.
 */
const papers: [paper: number, name: string][] = [
	[Paper.PAPER_LETTER, 'Letter'],
	[Paper.PAPER_LEGAL, 'Legal'],
	[Paper.PAPER_TABLOID, 'Tabloid'],
	[Paper.PAPER_A3, 'A3'],
	[Paper.PAPER_A4, 'A4'],
	[Paper.PAPER_A5, 'A5'],
	[Paper.PAPER_A6, 'A6'],
	[Paper.PAPER_B4_ISO, 'B4 (ISO)'],
	[Paper.PAPER_B5_ISO, 'B5 (ISO)'],
	[Paper.PAPER_B6_ISO, 'B6 (ISO)'],
	[Paper.PAPER_B4_JIS, 'B4 (JIS)'],
	[Paper.PAPER_B5_JIS, 'B5 (JIS)'],
	[Paper.PAPER_B6_JIS, 'B6 (JIS)'],
	[Paper.PAPER_FANFOLD_LEGAL_DE, 'Long Bond'],
	[Paper.PAPER_KAI16, '16 Kai'],
	[Paper.PAPER_KAI32, '32 Kai'],
	[Paper.PAPER_KAI32BIG, 'Big 32 Kai'],
	[Paper.PAPER_ENV_DL, 'DL Envelope'],
	[Paper.PAPER_ENV_C4, 'C4 Envelope'],
	[Paper.PAPER_ENV_C5, 'C5 Envelope'],
	[Paper.PAPER_ENV_C6, 'C6 Envelope'],
	[Paper.PAPER_ENV_C65, 'C6/5 Envelope'],
	[Paper.PAPER_ENV_PERSONAL, '#6¾ Envelope'],
	[Paper.PAPER_ENV_MONARCH, '#7¾ (Monarch) Envelope'],
	[Paper.PAPER_ENV_9, '#9 Envelope'],
	[Paper.PAPER_ENV_10, '#10 Envelope'],
	[Paper.PAPER_ENV_11, '#11 Envelope'],
	[Paper.PAPER_ENV_12, '#12 Envelope'],
	[Paper.PAPER_POSTCARD_JP, 'Japanese Postcard'],
];

/**
 * The rows that both kinds of pages share. A subclass says where the present choice is read and
 * where a change goes, and adds its own rows behind these.
 */
abstract class PageFields<Viewed extends View> extends FormDialog<Viewed> {
	protected override readonly title = 'Page Style';

	protected abstract readonly chosen: PageChoice;
	/**
	 * Takes only the members that change, one at a time from the fields here.
	 */
	protected abstract choose(choice: Partial<PageChoice>): void;

	protected override fields(): Field[] {
		const { chosen } = this;
		// The side is both the member that is read and the key that is written, so one function
		// serves all four margins. Lengths are rounded to whole numbers before they are stored.
		const margin = (label: string, side: 'left' | 'right' | 'upper' | 'lower') =>
			distance(this.view, HUNDREDTHS_PER_INCH, label, chosen[side], (length) =>
				this.choose({ [side]: Math.round(length) }),
			);
		// A paper that is missing in the table is looked up as -1, so no name stands for it. A
		// chosen place leads back to the number of the paper through the same table.
		return [
			choice(
				'~Paper',
				papers.map(([, name]) => name),
				papers.findIndex(([paper]) => paper === chosen.paper),
				(place) => this.choose({ paper: papers[place][0] }),
			),
			this.oneOf('~Orientation', ['Portrait', 'Landscape'], 'landscape'),
			margin('~Left margin', 'left'),
			margin('~Right margin', 'right'),
			margin('~Top margin', 'upper'),
			margin('~Bottom margin', 'lower'),
		];
	}

	/**
	 * The place of a name is itself the value that is stored: "Landscape" is second and stored as
	 * 1. So the order of the names must not change. A member that isn't set shows the first name.
	 */
	protected oneOf(label: string, names: string[], member: 'landscape' | 'header' | 'footer' | 'fit'): Field {
		return choice(label, names, this.chosen[member] ?? 0, (place) => this.choose({ [member]: place }));
	}
}

export class PageDialog extends PageFields<PageView> {
	protected override readonly name = 'PageDialog';

	/**
	 * It is a getter, so each reading sees what the document has now, including changes made by
	 * others.
	 */
	protected override get chosen(): PageChoice {
		return this.view.document.pages.chosen;
	}

	protected override choose(choice: Partial<PageChoice>): void {
		choosePages(this.view, 'page', choice);
	}

	protected override fields(): Field[] {
		return [
			...super.fields(),
			this.oneOf('~Header', ['None', 'Name of the document'], 'header'),
			this.oneOf('~Footer', ['None', 'Page number'], 'footer'),
		];
	}
}

/** Of the sheet that the person looks at. */
export class SheetPageDialog extends PageFields<SheetView> {
	protected override readonly name = 'PageFormatDialog';

	/**
	 * This follows the view: after a change to another sheet, it reads the pages of that one.
	 */
	protected override get chosen(): PageChoice {
		return this.view.sheet.pages.chosen;
	}

	protected override choose(choice: Partial<PageChoice>): void {
		chooseOfSheet(this.view, choice);
	}

	protected override fields(): Field[] {
		// Keys that are whole numbers are listed in ascending order, however they are written
		// here. As places are stored as values, those of Fit have to count up from 0 without a
		// gap.
		const names = { [Fit.none]: 'None', [Fit.columns]: 'Columns', [Fit.all]: 'Columns and rows' };
		return [...super.fields(), this.oneOf('~Fit on one page', Object.values(names), 'fit')];
	}
}
