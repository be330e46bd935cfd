/** Dates in cells are texts such as "2024-05-17", and times "17:15". Formulas count with both as numbers of days. */

export const DAY = 86_400_000;
/** Days are counted from here. */
export const FIRST_DAY = Date.UTC(1899, 11, 30);

const ISO_DATE = /^\d{4}-\d\d-\d\d$/;
/** As files of others may have them. */
const DOTTED_DATE = /^(\d{1,2})\.(\d{1,2})\.(\d{4})$/;

/** The day that a text names. */
export function dayOf(text: string): number | undefined {
	const last = text.charCodeAt(text.length - 1);
	// Most texts are none.
	if (text.length > 10 || text.length < 8 || !(last >= 48 && last <= 57)) return undefined;
	const [, day, month, year] = DOTTED_DATE.exec(text) ?? [];
	const date = year ? [year, month.padStart(2, '0'), day.padStart(2, '0')].join('-') : text;
	if (!ISO_DATE.test(date)) return undefined;
	const time = Date.parse(date);
	// The 31st of February would be one in March.
	return writeDay((time - FIRST_DAY) / DAY) === date ? (time - FIRST_DAY) / DAY : undefined;
}

export const dateOf = (day: number): Date => new Date(FIRST_DAY + day * DAY);

/** A month after the 31st of January is the end of February. */
export function monthsLater(day: number, months: number): number {
	const date = dateOf(day);
	const [year, month] = [date.getUTCFullYear(), date.getUTCMonth() + months];
	const longest = new Date(Date.UTC(year, month + 1, 0)).getUTCDate();
	return (Date.UTC(year, month, Math.min(date.getUTCDate(), longest)) - FIRST_DAY) / DAY;
}

export function writeDay(day: number): string | undefined {
	const time = FIRST_DAY + Math.floor(day) * DAY;
	const text = Math.abs(time) < 8.64e15 ? new Date(time).toISOString().slice(0, 10) : '';
	return ISO_DATE.test(text) ? text : undefined;
}

// --- Times

/** Of a day. */
export const SECONDS = 86_400;

const TIME = /^(\d{1,4}):([0-5]\d)(?::([0-5]\d))?(?: ?([ap])m)?$/i;

/** "17:15" or "5:15 PM", as a part of a day. */
export function timeOf(text: string): number | undefined {
	// Most texts are none.
	if (text.charCodeAt(text.length - 3) !== 58 && !'mM'.includes(text.charAt(text.length - 1)))
		return undefined;
	const [, hours, minutes, seconds = 0, half] = TIME.exec(text) ?? [];
	if (!hours || (half && !(Number(hours) >= 1 && Number(hours) <= 12))) return undefined;
	const hour = half ? (Number(hours) % 12) + (/p/i.test(half) ? 12 : 0) : Number(hours);
	return ((hour * 60 + Number(minutes)) * 60 + Number(seconds)) / SECONDS;
}

/** Of the day that a number lies in: "17:15", with the seconds if there are any. */
export function writeTime(days: number): string {
	const seconds = Math.round((days - Math.floor(days)) * SECONDS) % SECONDS;
	return new Date(seconds * 1000).toISOString().slice(11, 19).replace(/:00$/, '');
}

/** "5:15 PM", of "17:15". */
export function inHalfDays(time: string): string {
	const hour = Number(time.slice(0, 2));
	return `${hour % 12 || 12}${time.slice(2)} ${hour < 12 ? 'AM' : 'PM'}`;
}

/** How long something takes: "9:30", or "27:30" for more than a day. */
export function writeLength(days: number): string {
	const seconds = Math.round(Math.abs(days) * SECONDS);
	const sign = days < 0 && seconds ? '-' : '';
	return sign + Math.floor(seconds / 3600) + writeTime(seconds / SECONDS).slice(2);
}
