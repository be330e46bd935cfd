/** What the rulers of a text show and change. All lengths are hundredths of a millimetre. */

import { excerpt, isPossible, jsonForm, MessageError, type MessageForm } from './forms';

const HUNDREDTHS_PER_INCH = 2540;
const TWIPS_PER_INCH = 1440;

export function toTwips(hundredthsOfMillimetres: number): number {
	return Math.round((hundredthsOfMillimetres * TWIPS_PER_INCH) / HUNDREDTHS_PER_INCH);
}

export function fromTwips(twips: number): number {
	return Math.round((twips * HUNDREDTHS_PER_INCH) / TWIPS_PER_INCH);
}

/** Across the page. */
export interface HorizontalRuler {
	pageWidth: number;
	/** The margins. */
	left: number;
	right: number;
}

/** Down the page. */
export interface VerticalRuler {
	pageHeight: number;
	upper: number;
	lower: number;
}

/** How far in from the margins the paragraph at the caret stands: the state of ".vyx:LeftRightParaMargin". */
export interface ParagraphIndents {
	left: number;
	right: number;
	/** From the left indent; less than 0 hangs out. */
	firstLine: number;
}

export const horizontalRuler = lengthsForm<HorizontalRuler>('hrulerupdate:', 'pageWidth', 'left', 'right');
export const verticalRuler = lengthsForm<VerticalRuler>('vrulerupdate:', 'pageHeight', 'upper', 'lower');

/** ← The tab stops of the paragraph at the caret, from its left indent. */
export const tabStopList: MessageForm<{ tabStops: number[] }> = {
	...jsonForm<{ tabStops: number[] }>('tabstoplistupdate:'),
	read(line) {
		const tabStops = jsonForm<{ tabStops?: unknown } | null>(this.prefix).read(line)?.tabStops;
		if (!Array.isArray(tabStops) || !tabStops.every(isPossible)) {
			throw new MessageError(`Not tab stops: ${excerpt(line)}`);
		}
		return { tabStops };
	},
};

function lengthsForm<Fields extends object>(prefix: string, ...names: (keyof Fields)[]): MessageForm<Fields> {
	const form = jsonForm<Fields>(prefix);
	return {
		...form,
		read(line) {
			const lengths = form.read(line);
			if (names.every((name) => isPossible(lengths?.[name]))) return lengths;
			throw new MessageError(`Lengths are missing: ${excerpt(line)}`);
		},
	};
}
