/** Makes the rulers. Loaded with them. */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { HorizontalRuler } from './HorizontalRuler';
import type { ToldLengths } from './Ruler';
import { VerticalRuler } from './VerticalRuler';

/**
 * `Rulers.show` looks for the horizontal ruler again after loading, so calls that overlap make one
 * pair. Both rulers share `told`.
 */
export function makeRulers(map: DocumentView, told: ToldLengths): void {
	app.UI.horizontalRuler = new HorizontalRuler(map, told);
	app.UI.verticalRuler = new VerticalRuler(map, told);
}
