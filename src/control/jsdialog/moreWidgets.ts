/** All other widgets, loaded with the first window that has one of them. */

import { addWidgets } from './builder/widgetTable';
import { treeWidgets } from './tree/treeView';

addWidgets(treeWidgets);
