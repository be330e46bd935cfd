/**
 * The calendar of a date field. It is loaded when it first opens. The keys are those of calendars everywhere, and
 * none of them reaches the document.
 */

import type { CalendarDate } from 'cally';
import { interfaceLanguage } from '../../../app/LocaleService';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';

type Calendar = InstanceType<typeof CalendarDate>;

const calendarKeys = new Set([
	...['ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown', 'PageUp', 'PageDown', 'Home', 'End'],
	...['Enter', ' ', 'Escape', 'Tab'],
]);

export class DatePicker {
	readonly element = document.createElement('div');
	private calendar?: Calendar;
	/** What the calendar opens at, and what its day goes to. */
	private date?: string;
	private take: (date: string) => void = () => {};
	/** The button that opens it. */
	private marker?: HTMLElement;

	constructor() {
		const { element } = this;
		element.id = 'datepicker';
		element.role = 'dialog';
		element.ariaLabel = _('Choose a date');
		element.hidden = true;
		element.addEventListener('keydown', this.onDatePickerKeyDown, { capture: true });
		// The calendar has used them by now.
		element.addEventListener('keydown', (event) => {
			if (!event.altKey && calendarKeys.has(event.key)) event.stopPropagation();
		});
		// Who presses elsewhere is done with it.
		const onPress = ({ target }: Event) => {
			const isElsewhere = ![element, this.marker].some((part) => part?.contains(target as Node));
			if (this.isVisible && isElsewhere) this.hide();
		};
		document.addEventListener('pointerdown', onPress, { signal: app.map.signal });
	}

	get isVisible(): boolean {
		return !this.element.hidden;
	}

	/** For a control with this date ("2024-02-29"), or with none yet. The calendar starts hidden. */
	prepare(date: string | undefined, take: (date: string) => void): void {
		this.hide();
		this.calendar?.remove();
		this.calendar = undefined;
		this.date = date;
		this.take = take;
	}

	/** Opens beside the marker. */
	async open(marker: HTMLElement): Promise<void> {
		this.marker = marker;
		marker.style.setProperty('anchor-name', '--date-field');
		await import('cally');
		// The caret has left the field meanwhile.
		if (!marker.isConnected) return;
		const calendar = this.build();
		this.element.hidden = false;
		await focusDay(calendar, calendar.value || calendar.today);
	}

	/** The focus goes to the document first, so that it isn't lost. */
	hide(): void {
		if (this.element.contains(document.activeElement)) app.map.focus();
		this.element.hidden = true;
	}

	private build(): Calendar {
		const calendar = document.createElement('calendar-date') as Calendar;
		const locale = Intl.DateTimeFormat.supportedLocalesOf(interfaceLanguage())[0] ?? 'en';
		calendar.setAttribute('locale', locale);
		calendar.dir = directionOf(locale);
		calendar.setAttribute('first-day-of-week', String(firstDayOf(locale)));
		calendar.today = writeDate(new Date());
		calendar.value = this.date ?? '';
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
		calendar.addEventListener('change', () => {
			const { value } = calendar;
			this.hide();
			if (value) this.take(value);
		});
		this.calendar = calendar;
		this.element.replaceChildren(calendar);
		return calendar;
	}

	private readonly onDatePickerKeyDown = (event: KeyboardEvent): void => {
		const { key, altKey } = event;
		if (altKey) {
			// Chords with Alt are the application's. Arrows among them would move the calendar, or the browser.
			if (calendarKeys.has(key)) {
				event.preventDefault();
				event.stopPropagation();
			}
		} else if (key === 'Escape' || key === 'Tab') {
			event.preventDefault();
			event.stopPropagation();
			this.hide();
		} else if (key === 'Home' || key === 'End') {
			event.preventDefault();
			event.stopPropagation();
			this.goToEndOfMonth(key === 'End');
		}
	};

	private goToEndOfMonth(last: boolean): void {
		const calendar = this.calendar!;
		const [year, month] = (calendar.focusedDate || calendar.value || calendar.today).split('-').map(Number);
		calendar.focusedDate = writeDate(last ? new Date(year, month, 0) : new Date(year, month - 1, 1));
		void focusDay(calendar, calendar.focusedDate);
	}
}

/** The month hears from the calendar which day is the one, and draws it some time after. */
async function focusDay(calendar: Calendar, date: string): Promise<void> {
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

function directionOf(locale: string): string {
	return (new Intl.Locale(locale) as LocaleInfo).getTextInfo?.().direction ?? 'ltr';
}

/** 1 is Monday, and 7 is Sunday. */
function firstDayOf(locale: string): number {
	return (new Intl.Locale(locale) as LocaleInfo).getWeekInfo?.().firstDay ?? 1;
}
