/** The widgets that the page begins with: enough for notices, questions and simple menus. */

import { basicWidgets } from './basic/basicWidgets';
import { buttonWidgets } from './buttons/pushButton';
import { dropdownWidgets } from './dropdown/comboboxEntry';
import { containerWidgets } from './layout/containers';

export const firstWidgets = [...containerWidgets, ...basicWidgets, ...buttonWidgets, ...dropdownWidgets];
