/** How long something lasts, as the server writes it. */

const units: Record<string, number> = { h: 3600, min: 60, s: 1, ms: 0.001 };
/**
 * Minutes and seconds take two digits below 60, so "1:5:00" and "00:90" don't match. A sign
 * doesn't either: parseTiming cuts it off first.
 */
const FORMS = /^(?:(?:(\d+):)?([0-5]\d):([0-5]\d(?:\.\d+)?)|(\d+(?:\.\d+)?)(h|min|s|ms)?)$/;

/** "1:02:03.5", "02:03" or "250ms", in seconds. Nothing for what is no such text. */
export function parseClockValue(text: string): number | undefined {
	if (text === '') return 0;
	const found = FORMS.exec(text);
	if (!found) return undefined;
	const [, hours = '0', minutes, seconds, count, unit = 's'] = found;
	// The count is still text here, so "0" is truthy and "0s" takes this branch.
	const value = count
		? Number(count) * units[unit]
		: (Number(hours) * 60 + Number(minutes)) * 60 + Number(seconds);
	return Math.round(value * 1000) / 1000;
}

export class Duration {
	private readonly text: string;
	private readonly seconds?: number;

	constructor(text = '') {
		this.text = text.replaceAll(' ', '');
		// An empty text would parse as 0, and a duration that isn't set would then pass for a
		// value.
		this.seconds = this.text ? parseClockValue(this.text) : undefined;
	}

	isSet(): boolean {
		return this.text !== '';
	}

	isIndefinite(): boolean {
		return this.text === 'indefinite';
	}

	isValue(): boolean {
		return this.seconds !== undefined;
	}

	/** Seconds. */
	getValue(): number {
		// Also 0 for "indefinite" and for what can't be read; isValue tells these from a real 0.
		return this.seconds ?? 0;
	}
}
