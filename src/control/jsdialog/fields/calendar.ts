/** A month of which one day is chosen. Then the calendar is done: the engine describes it again when it is needed. */

import { createCalendar } from '../../../app/interface/calendar';
import { app } from '../../../core/app';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { widget } from '../builder/widgetTable';
import { moveFocusFromDisabledElement } from '../focus/focusables';
import './calendar.css';

interface CalendarJSON extends WidgetJSON {
	year?: number | string;
	/** From 1 on. */
	month?: number | string;
	day?: number | string;
}

export function calendar(parent: HTMLElement, data: CalendarJSON, builder: JSDialogBuilder): boolean {
	const { year, month, day } = data;
	const element = builder._createIdentifiable('div', `${builder.options.cssClass} ui-calendar`, parent, data);
	// Pads with zeros on the left, so 7 with a count of 2 gives 07.
	const digits = (value: unknown, count: number) => String(value).padStart(count, '0');
	// Year 2024, month 3 and day 5 give 2024-03-05. When one of the three is missing, empty or
	// zero, the calendar starts without a chosen day.
	const date = year && month && day ? `${digits(year, 4)}-${digits(month, 2)}-${digits(day, 2)}` : undefined;
	createCalendar(date, (chosen) => {
		const [chosenYear, chosenMonth, chosenDay] = chosen.split('-');
		// The callback takes the month first: 2024-03-05 leaves here as 03/05/2024.
		const text = `${chosenMonth}/${chosenDay}/${chosenYear}`;
		builder.callback('calendar', 'selectdate', element, text, builder);
		// Asked before the children go, because a removed element loses the focus and the answer
		// would then be no.
		const hadFocus = element.contains(document.activeElement);
		element.replaceChildren();
		if (hadFocus) moveFocusFromDisabledElement(element);
	}).then(
		(shown) => element.append(shown),
		(failure) => app.console.error('The calendar could not be loaded:', failure),
	);
	// Returned before the calendar has loaded; until then the element stands empty in its place.
	return false;
}

export const calendarWidgets = [widget('calendar', calendar)];
