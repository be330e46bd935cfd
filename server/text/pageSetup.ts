/**
 * The pages that people choose for a text or a sheet: paper, orientation and margins. Each choice belongs to an edit and counts
 * until that is undone, as changes of the text do; the latest one holds.
 */

import { Paper } from '../../src/protocol/papers';
import { toTwips } from '../../src/protocol/rulers';
import type { Page } from '../layout/pages';
import { argumentIn } from '../messages/arguments';
import type { Edit } from '../undo/edits';
import type { TextDocument } from './TextDocument';
import type { TextView } from './TextView';
import { breakPage } from './writing/editing';

/** Margins are hundredths of a millimetre, as the client sends them. */
export interface PageChoice {
	/** Its number among the engine's formats. */
	paper: number;
	/** 1 or 0. */
	landscape: number;
	left: number;
	right: number;
	upper: number;
	lower: number;
	/** 1 or 0. */
	header: number;
	footer: number;
	/** How much of a sheet goes onto one page (`Fit`). */
	fit?: number;
}

const INCH = 2540;
export const usualPages: PageChoice = {
	paper: Paper.PAPER_LETTER,
	landscape: 0,
	left: INCH,
	right: INCH,
	upper: INCH,
	lower: INCH,
	header: 0,
	footer: 0,
};

/** Millimetres across and down. */
// biome-ignore format: papers that belong together
const papers = new Map<number, [width: number, height: number]>([
	[Paper.PAPER_A6, [105, 148]], [Paper.PAPER_A5, [148, 210]], [Paper.PAPER_A4, [210, 297]], [Paper.PAPER_A3, [297, 420]],
	[Paper.PAPER_B6_ISO, [125, 176]], [Paper.PAPER_B5_ISO, [176, 250]], [Paper.PAPER_B4_ISO, [250, 353]],
	[Paper.PAPER_LETTER, [215.9, 279.4]], [Paper.PAPER_LEGAL, [215.9, 355.6]],
	[Paper.PAPER_FANFOLD_LEGAL_DE, [215.9, 330.2]], [Paper.PAPER_TABLOID, [279.4, 431.8]],
	[Paper.PAPER_B6_JIS, [128, 182]], [Paper.PAPER_B5_JIS, [182, 257]], [Paper.PAPER_B4_JIS, [257, 364]],
	[Paper.PAPER_KAI16, [184, 260]], [Paper.PAPER_KAI32, [130, 184]], [Paper.PAPER_KAI32BIG, [140, 203]],
	[Paper.PAPER_ENV_DL, [110, 220]], [Paper.PAPER_ENV_C6, [114, 162]], [Paper.PAPER_ENV_C65, [114, 229]],
	[Paper.PAPER_ENV_C5, [162, 229]], [Paper.PAPER_ENV_C4, [229, 324]], [Paper.PAPER_ENV_PERSONAL, [92.1, 165.1]],
	[Paper.PAPER_ENV_MONARCH, [98.4, 190.5]], [Paper.PAPER_ENV_9, [98.4, 225.4]], [Paper.PAPER_ENV_10, [104.8, 241.3]],
	[Paper.PAPER_ENV_11, [114.3, 263.5]], [Paper.PAPER_ENV_12, [120.7, 279.4]], [Paper.PAPER_POSTCARD_JP, [100, 148]],
]);

/** Twips that stay for the text, however wide the margins are. */
const LEAST_ROOM = 1440;

/** All pages have the same. */
export const PAGE_STYLE = 'Default Page Style';

export class PageSetup {
	private readonly changes: { edit: Edit; choice: Partial<PageChoice> }[] = [];

	constructor(private readonly opened = usualPages) {}

	choose(edit: Edit, choice: Partial<PageChoice>): void {
		this.changes.push({ edit, choice });
	}

	get chosen(): PageChoice {
		const counting = this.changes.filter(({ edit }) => !edit.undone);
		return Object.assign({}, this.opened, ...counting.map(({ choice }) => choice));
	}

	/** What isn't as it was when it was opened. */
	get changed(): Partial<PageChoice> {
		const { opened } = this;
		const members = Object.entries(this.chosen);
		return Object.fromEntries(members.filter(([name, value]) => opened[name as keyof PageChoice] !== value));
	}

	isChangedBy(edit: Edit): boolean {
		return this.changes.some((change) => change.edit === edit);
	}

	get page(): Page {
		const { paper, landscape, left, right, upper, lower, header, footer } = this.chosen;
		const size = (papers.get(paper) ?? papers.get(usualPages.paper)!).map((length) => toTwips(length * 100));
		const [width, height] = landscape ? size.reverse() : size;
		const [textLeft, textRight] = roomBetween(toTwips(left), toTwips(right), width);
		const [top, bottom] = roomBetween(toTwips(upper), toTwips(lower), height);
		const text = { left: textLeft, right: textRight, top, bottom };
		return { width, height, text, hasHeader: header === 1, hasFooter: footer === 1 };
	}

	/** As the buttons and menus for pages show them. */
	get states(): Record<string, string | object> {
		const { paper, landscape, left, right, upper, lower, header, footer } = this.chosen;
		return {
			'.vyx:AttributePageSize': String(paper),
			'.vyx:Orientation': landscape ? 'isLandscape' : 'isPortrait',
			'.vyx:PageLRMargin': JSON.stringify({ left, right }),
			'.vyx:PageULMargin': JSON.stringify({ upper, lower }),
			'.vyx:InsertPageHeader': { [PAGE_STYLE]: header === 1 },
			'.vyx:InsertPageFooter': { [PAGE_STYLE]: footer === 1 },
		};
	}

	/** The line before a stored text; none for the pages that every text begins with. */
	write(): string {
		const { chosen } = this;
		const members = Object.entries(chosen).map(([name, value]) => ` ${name}=${value}`);
		return JSON.stringify(chosen) === JSON.stringify(usualPages) ? '' : `<page${members.join('')}>\n`;
	}
}

function roomBetween(before: number, after: number, length: number): [start: number, end: number] {
	const scale = Math.min(1, (length - LEAST_ROOM) / (before + after || 1));
	return [Math.round(before * scale), Math.round(length - after * scale)];
}

/** Takes the line of the pages off a stored text. */
export function readPageSetup(file: string): { setup: PageSetup; text: string } {
	const [line, members] = /^<page((?: \w+=\d+)+)>\n/.exec(file) ?? ['', ''];
	const stored = Array.from(members.matchAll(/(\w+)=(\d+)/g), ([, name, value]) => [name, Number(value)]);
	return {
		setup: new PageSetup({ ...usualPages, ...Object.fromEntries(stored) }),
		text: file.slice(line.length),
	};
}

export type PageView = TextView & { document: TextDocument };
type PageCommand = [name: string, run: (view: PageView, args?: unknown) => unknown];

export const pageCommands: PageCommand[] = [
	['.vyx:InsertPagebreak', breakPage],
	['.vyx:InsertPageHeader', (view, args) => turnOn(view, 'header', args)],
	['.vyx:InsertPageFooter', (view, args) => turnOn(view, 'footer', args)],
	// It has the number.
	['.vyx:PageNumberWizard', (view) => choosePages(view, 'footer', { footer: 1 })],
	[
		'.vyx:Orientation',
		(view, args) =>
			choosePages(view, 'orientation', { landscape: Number(argumentIn(args, 'isLandscape') === 'true') }),
	],
	// The client sends one behind the other, and they are undone together.
	[
		'.vyx:PageLRMargin',
		(view, args) => {
			const [left, right] = lengthsIn(args, 'Page.Left', 'Page.Right');
			return choosePages(view, 'margins', { left, right });
		},
	],
	[
		'.vyx:PageULMargin',
		(view, args) => {
			const [upper, lower] = lengthsIn(args, 'Page.Upper', 'Page.Lower');
			return choosePages(view, 'margins', { upper, lower }, true);
		},
	],
];

/** False for one that nobody here knows the size of. */
export function choosePaper(view: PageView, args: unknown): boolean {
	const paper = paperIn(args);
	return paper !== undefined && choosePages(view, 'paper', { paper });
}

export function paperIn(args: unknown): number | undefined {
	const paper = Number(argumentIn(args, 'PaperFormat'));
	return papers.has(paper) ? paper : undefined;
}

export function isPageChoice(choice: Partial<PageChoice>): boolean {
	return Object.values(choice).every((value) => Number.isSafeInteger(value) && value >= 0);
}

/** Without a wish it is the other way round than before. */
function turnOn(view: PageView, edge: 'header' | 'footer', args: unknown): boolean {
	const wish = argumentIn(args, 'On');
	const isOn = wish === undefined ? !view.document.pages.chosen[edge] : String(wish) === 'true';
	return choosePages(view, edge, { [edge]: Number(isOn) });
}

export function choosePages(
	view: PageView,
	kind: string,
	choice: Partial<PageChoice>,
	continues = false,
): boolean {
	if (!isPageChoice(choice)) return false;
	if (!continues) view.history.close();
	view.document.choosePages(view.history.edit(kind), choice);
	return true;
}

export function lengthsIn(args: unknown, ...names: string[]): number[] {
	return names.map((name) => Math.round(Number(argumentIn(args, name))));
}
