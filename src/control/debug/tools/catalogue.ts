/** All tools of the debug panel, as far as they are of use in the open document. */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import type { DebugManager } from '../DebugManager';
import type { Catalogue } from '../panel/tool';
import { automationTools } from './automationTools';
import { displayTools } from './displayTools';
import { functionTools } from './functionTools';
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
	return [
		['Display', displayTools(debug, situation)],
		['Functionality', functionTools(debug, situation)],
		['Logging', loggingTools(debug, situation)],
		['Automated User', automationTools(situation)],
	];
}
