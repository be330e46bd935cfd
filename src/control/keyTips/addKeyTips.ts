/** For pages with a keyboard. Each of the two knows when its bars are there. */

import { app } from '../../core/app';
import { CompactViewAccessibility } from './CompactViewAccessibility';
import { NotebookbarAccessibility } from './NotebookbarAccessibility';

export function addKeyTips(): void {
	app.UI.notebookbarAccessibility = new NotebookbarAccessibility('accessibilityInputElement');
	app.UI.compactViewAccessibility = new CompactViewAccessibility('compactViewInputElement');
}
