/**
 * The calendar of a date field. It is loaded when it first opens. The keys are those of calendars everywhere, and
 * none of them reaches the document.
 */

import { createCalendar, focusDay } from '../../../app/interface/calendar';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';

const calendarKeys = new Set([
	...['ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown', 'PageUp', 'PageDown', 'Home', 'End'],
	...['Enter', ' ', 'Escape', 'Tab'],
]);

export class DatePicker {
	readonly element = document.createElement('div');
	/** What the calendar opens at, and what its day goes to. */
	private date?: string;
	private take: (date: string) => void = () => {};
	/** The button that opens it. */
	private marker?: HTMLElement;

	constructor() {
		const { element } = this;
		element.id = 'datepicker';
		element.className = 'floating';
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
		this.element.replaceChildren();
		this.date = date;
		this.take = take;
	}

	/** Opens beside the marker. */
	async open(marker: HTMLElement): Promise<void> {
		this.marker = marker;
		marker.style.setProperty('anchor-name', '--date-field');
		const calendar = await createCalendar(this.date, (date) => {
			this.hide();
			this.take(date);
		});
		// The caret has left the field meanwhile.
		if (!marker.isConnected) return;
		this.element.replaceChildren(calendar);
		this.element.hidden = false;
		await focusDay(calendar, calendar.value || calendar.today);
	}

	/** The focus goes to the document first, so that it isn't lost. */
	hide(): void {
		if (this.element.contains(document.activeElement)) app.map.focus();
		this.element.hidden = true;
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
		}
	};
}
