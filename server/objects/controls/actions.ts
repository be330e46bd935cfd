/** What becomes of a control when somebody does something with it. What it doesn't take leaves it as it is. */

import type { ControlFields } from '../fields';

/**
 * Gives just the fields that change. Undefined means that the control doesn't take the value,
 * while a field that is there but undefined is one to empty.
 */
type Act = (control: ControlFields, value: string) => ControlFields | undefined;

/**
 * Looked up by the name of the action. A "state" other than "1" is 0, and a "value" that is no
 * number counts as 0 before it is brought within the limits.
 */
export const actions = new Map<string, Act>([
	// There are no scripts here that a button could run.
	['press', () => undefined],
	['state', (_, value) => ({ state: Number(value === '1') })],
	['check', () => ({ state: 1 })],
	['text', (control, value) => (value ? write(control, value) : emptied(control))],
	['time', (control, value) => timeOf(control, value)],
	['date', (_, value) => dateOf(value)],
	['spin', spin],
	['select', select],
	['value', (control, value) => ({ value: within(control, Math.round(Number(value) || 0)) })],
	['image', () => ({ file: undefined })],
]);

function write(control: ControlFields, text: string): ControlFields | undefined {
	switch (control.kind) {
		case 'numericField':
		case 'currencyField': {
			const number = numberIn(text);
			return number === undefined ? undefined : numbered(control, number);
		}
		case 'dateField': {
			// The month comes first: "2/9/2024" becomes "2024-02-09". Other text goes on as it is,
			// and dateOf takes it just if it already has that form.
			const [, month, day, year] = /^(\d{1,2})\D(\d{1,2})\D(\d{4})$/.exec(text.trim()) ?? [];
			return dateOf(year ? `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}` : text.trim());
		}
		case 'timeField':
			return timeOf(control, text);
		default:
			return { text };
	}
}

/**
 * Names time and date only where they were set, so a plain text field gets nothing but its text.
 */
function emptied({ time, date }: ControlFields): ControlFields {
	return { text: '', ...(time && { time: undefined }), ...(date && { date: undefined }) };
}

function numberIn(text: string): number | undefined {
	// Drops signs such as "€" and turns the first comma into a point: "1,5" is 1.5. "-" and
	// "1,000,000" give NaN and are refused.
	const number = Number(text.replace(/[^\d,.-]/g, '').replace(',', '.'));
	// Blank text is checked for by itself, because Number('') is 0.
	return text.trim() && Number.isFinite(number) ? number : undefined;
}

function numbered(control: ControlFields, number: number): ControlFields {
	const value = within(control, number);
	return { text: control.kind === 'currencyField' ? `$${value.toFixed(2)}` : String(value) };
}

/**
 * Without a `min` of its own a control stops at 0, so negative numbers need one.
 */
function within({ min = 0, max = Number.MAX_SAFE_INTEGER }: ControlFields, value: number): number {
	return Math.min(max, Math.max(min, value));
}

function dateOf(date: string): ControlFields | undefined {
	// Read as UTC, since toISOString writes UTC; with local time the day could differ from the one
	// given.
	const at = /^\d{4}-\d\d-\d\d$/.test(date) ? new Date(`${date}T00:00Z`) : undefined;
	// The 31st of a shorter month is none.
	if (!at || Number.isNaN(at.getTime()) || at.toISOString().slice(0, 10) !== date) return undefined;
	const [year, month, day] = date.split('-');
	return { date, text: `${month}/${day}/${year}` };
}

/**
 * "9:05" becomes the time "09:05:00" and the text "09:05"; the text has seconds only where the
 * control shows them. Hours above 23 are for durations.
 */
function timeOf({ seconds, duration }: ControlFields, text: string): ControlFields | undefined {
	const [, hours, minutes, rest = '00'] = /^(\d{1,4}):(\d\d)(?::(\d\d))?$/.exec(text.trim()) ?? [];
	if (!hours || Number(minutes) > 59 || Number(rest) > 59) return undefined;
	if (!duration && Number(hours) > 23) return undefined;
	const time = `${hours.padStart(2, '0')}:${minutes}:${rest}`;
	return { time, text: seconds ? time : time.slice(0, -3) };
}

/**
 * Anything but "up" counts down. A date field without a date starts from today in UTC.
 */
function spin(control: ControlFields, direction: string): ControlFields | undefined {
	const steps = direction === 'up' ? 1 : -1;
	const { kind, step = 1, text = '', date, time } = control;
	if (kind === 'dateField') {
		const day = new Date(`${date ?? new Date().toISOString().slice(0, 10)}T00:00Z`);
		day.setUTCDate(day.getUTCDate() + steps);
		return dateOf(day.toISOString().slice(0, 10));
	}
	if (kind === 'timeField') {
		// Seconds are left behind: one up from "09:05:30" is "09:06:00".
		const [hours, minutes] = (time ?? '00:00').split(':').map(Number);
		// Stops at 0:00. One up from 23:59 is "24:00", which timeOf refuses unless it is a
		// duration.
		const all = Math.max(0, hours * 60 + minutes + steps);
		return timeOf(control, `${Math.floor(all / 60)}:${String(all % 60).padStart(2, '0')}`);
	}
	const number = numberIn(text || '0');
	return number === undefined ? undefined : numbered(control, number + steps * step);
}

function select({ items = [], multiSelection }: ControlFields, value: string): ControlFields | undefined {
	// An empty value selects nothing. Otherwise one index without an item refuses the whole
	// choice, as do two where one is allowed.
	const selected = value ? value.split(',').map(Number) : [];
	const areThere = selected.every((index) => items[index] !== undefined);
	return areThere && (multiSelection || selected.length < 2) ? { selected } : undefined;
}
