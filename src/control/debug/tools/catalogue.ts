/** All tools of the debug panel, as far as they are of use in the open document. */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import type { DebugManager } from '../DebugManager';
import type { Catalogue } from '../panel/tool';
import { automationTools } from './automationTools';
import { displayTools } from './displayTools';
import { functionTools, hasSecondViews } from './functionTools';
import { loggingTools } from './loggingTools';
import type { Situation } from './situation';

export function catalogue(debug: DebugManager): Catalogue {
	const { _docType: type } = app.map._docLayer;
	const situation: Situation = {
		isText: type === 'text',
		isSheet: type === 'spreadsheet',
		hasObjects: type === 'presentation' || type === 'drawing',
		isFromTiles: !RenderManager.drawsFromPrimitives(),
	};
	const middle: Catalogue = [
		['Logging', loggingTools(debug, situation)],
		['Functionality', functionTools(debug, situation)],
	];
	// What only sheets and desktop apps have stands first.
	if (situation.isSheet || hasSecondViews()) middle.reverse();
	return [
		['Display', displayTools(debug, situation)],
		...middle,
		['Automated User', automationTools(situation)],
	];
}
