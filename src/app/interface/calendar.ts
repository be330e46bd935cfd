/**
 * A month of days to choose from, in the language of the user interface: for date fields in texts, and in dialogs.
 * What it is made of is loaded with the first one.
 */

import type { CalendarDate } from 'cally';
import { _ } from '../../core/translate';
import { interfaceLanguage } from '../LocaleService';
import { loadPart } from '../loadPart';
import './calendar.css';

export type Calendar = InstanceType<typeof CalendarDate>;

/** Opens at the date ("2024-02-29"), or at today. */
export async function createCalendar(
	date: string | undefined,
	take: (date: string) => void,
): Promise<Calendar> {
	await loadPart(() => import('cally'));
	const calendar = document.createElement('calendar-date') as Calendar;
	const locale = localeOfPage();
	calendar.setAttribute('locale', locale);
	calendar.dir = directionOf(locale);
	calendar.setAttribute('first-day-of-week', String(firstDayOf(locale)));
	calendar.today = writeDate(new Date());
	calendar.value = date ?? '';
	const heading = document.createElement('calendar-heading');
	heading.slot = 'heading';
	heading.setAttribute('month', 'long');
	heading.setAttribute('year', 'numeric');
	calendar.append(
		heading,
		createArrow('previous', _('Previous month')),
		createArrow('next', _('Next month')),
		document.createElement('calendar-month'),
	);
	calendar.addEventListener('change', () => calendar.value && take(calendar.value));
	calendar.addEventListener('keydown', onEndKey, { capture: true });
	return calendar;
}

/** Home and End go to the first and the last day of the month. */
function onEndKey(event: KeyboardEvent): void {
	const { key, altKey } = event;
	if (altKey || (key !== 'Home' && key !== 'End')) return;
	event.preventDefault();
	event.stopPropagation();
	const calendar = event.currentTarget as Calendar;
	const [year, month] = (calendar.focusedDate || calendar.value || calendar.today).split('-').map(Number);
	calendar.focusedDate = writeDate(key === 'End' ? new Date(year, month, 0) : new Date(year, month - 1, 1));
	void focusDay(calendar, calendar.focusedDate);
}

/** The month hears from the calendar which day is the one, and draws it some time after. */
export async function focusDay(calendar: Calendar, date: string): Promise<void> {
	const day = String(Number(date.slice(-2)));
	const month = calendar.querySelector('calendar-month')!;
	const isDrawn = () => month.shadowRoot?.querySelector('[tabindex="0"]')?.textContent.trim() === day;
	for (let frames = 0; frames < 20 && !isDrawn(); frames++) await new Promise(requestAnimationFrame);
	calendar.focus({ preventScroll: true });
}

/** As the wire has it, "2024-02-29". */
export function writeDate(date: Date): string {
	const digits = (value: number, count: number) => String(value).padStart(count, '0');
	return [digits(date.getFullYear(), 4), digits(date.getMonth() + 1, 2), digits(date.getDate(), 2)].join('-');
}

function createArrow(slot: 'previous' | 'next', label: string): HTMLElement {
	const arrow = document.createElement('span');
	arrow.slot = slot;
	arrow.className = 'calendar-arrow';
	arrow.role = 'img';
	arrow.ariaLabel = label;
	return arrow;
}

interface LocaleInfo {
	getTextInfo?(): { direction?: 'ltr' | 'rtl' };
	getWeekInfo?(): { firstDay: number };
}

/** The page's language may be no language at all: its address can ask for anything, and some systems have none. */
function localeOfPage(): string {
	try {
		return Intl.DateTimeFormat.supportedLocalesOf(interfaceLanguage())[0] ?? 'en';
	} catch {
		return 'en';
	}
}

function directionOf(locale: string): string {
	return (new Intl.Locale(locale) as LocaleInfo).getTextInfo?.().direction ?? 'ltr';
}

/** 1 is Monday, and 7 is Sunday. */
function firstDayOf(locale: string): number {
	return (new Intl.Locale(locale) as LocaleInfo).getWeekInfo?.().firstDay ?? 1;
}
