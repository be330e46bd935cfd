/** Fields to write in, and to choose from long lists. */

import { calendarWidgets } from './calendar';
import { comboboxWidgets } from './combobox';
import { multilineEditWidgets } from './multilineEdit';
import { spinFieldWidgets } from './spinField';

export const fieldWidgets = [
	...calendarWidgets,
	...comboboxWidgets,
	...spinFieldWidgets,
	...multilineEditWidgets,
];
