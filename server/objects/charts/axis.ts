/** The numbers beside a chart: few and round ones, as people write them. */

export interface Axis {
	least: number;
	most: number;
	/** From the lowest to the highest, which are its ends. */
	marks: readonly { value: number; text: string }[];
}

/** Steps between closer numbers would be none. */
const SMALLEST = 1e-100;

/** Zero is always on it. */
export function axisFor(values: readonly (number | null)[], mostSteps: number): Axis {
	const reached = values.map(Number);
	const [low, high] = [Math.min(0, ...reached), Math.max(0, ...reached)];
	const span = high - low < SMALLEST ? 1 : high - low;
	const step = roundStep(span / Math.max(1, mostSteps));
	// What is left of a loan may come to a trillionth below nothing.
	const first = Math.floor(low / step + 1e-9);
	const last = Math.ceil((low + span) / step - 1e-9);
	const write = writerFor(step, Math.max(-first, last) * step);
	const marks = Array.from({ length: last - first + 1 }, (_, i) => {
		const value = (first + i) * step;
		return { value, text: write(value) };
	});
	return { least: first * step, most: last * step, marks };
}

/** 1, 2 or 5 with noughts. */
function roundStep(least: number): number {
	const power = 10 ** Math.floor(Math.log10(least));
	return ([1, 2, 5].find((digit) => digit * power >= least * 0.999) ?? 10) * power;
}

function writerFor(step: number, largest: number): (value: number) => string {
	if (largest >= 1e15 || step < 1e-6)
		return (value) => (value ? value.toExponential(1).replace('e+', 'e') : '0');
	const [unit, sign] = largest >= 1e9 ? [1e9, 'B'] : largest >= 1e6 ? [1e6, 'M'] : [1, ''];
	const digits = Math.max(0, Math.min(9, -Math.floor(Math.log10(step / unit) + 1e-9)));
	const format = new Intl.NumberFormat('en', {
		minimumFractionDigits: digits,
		maximumFractionDigits: digits,
	});
	return (value) => (value ? format.format(value / unit) + sign : '0');
}
