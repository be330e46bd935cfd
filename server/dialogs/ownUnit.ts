/** In which unit a person's dialogs have lengths: that of the rulers and the status bar. */

import { hasInches } from '../../src/protocol/lengths';
import type { View } from '../View';

export const HUNDREDTHS_PER_INCH = 2540;
export const TWIPS_PER_INCH = 1440;

/** `perInch` says in what the document has the length. */
export function ownUnit({ language }: View, perInch: number) {
	const [unit, size] = hasInches(language) ? (['inch', perInch] as const) : (['cm', perInch / 2.54] as const);
	return {
		unit,
		toShown: (length: number) => Math.round((length / size) * 100) / 100,
		fromShown: (shown: number) => shown * size,
	};
}
