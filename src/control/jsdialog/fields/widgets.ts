/** Fields to write in, and to choose from long lists. */

import { multilineEditWidgets } from './multilineEdit';
import { spinFieldWidgets } from './spinField';

export const fieldWidgets = [...spinFieldWidgets, ...multilineEditWidgets];
